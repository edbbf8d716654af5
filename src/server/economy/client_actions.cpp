// Takes the actions of players who had no connection to the server. Each action is checked as if the player
// asked for it now, and counts only once.
#include "metagame/api/records/settings.h"
#include "platform/foundation/api/records/client_action_routes.h"
#include "platform/foundation/log.h"
#include "rules/board/api/common_exception.h"
#include "server/core/call.h"
#include "server/core/content.h"
#include "server/economy/quests.h"
#include "server/economy/store.h"
#include "server/economy/trade.h"

namespace Lexaro::Server {

// Follows the rules of AdjustInventory: players may give things up, but they get what they ask for only on a
// server that is set up for development.
static Ref<Response> ApplyTransaction(Call& call, const TransactionClientAction& action) {
    const bool mayCredit = Settings::InventoryAdjustMayCredit();
    Trade trade(call);
    for (auto& line : action.Adjustments) {
        if (line->Quantity > 0 && !mayCredit) return Response::Failure(Errors::General::Unauthorized);
        if (line->Quantity > 0) {
            trade.Give(line->CommodityKey, line->Quantity);
        } else if (line->Quantity < 0) {
            // The smallest int has no positive counterpart.
            trade.Take(line->CommodityKey, -std::max<int>(line->Quantity, -Inventory::MaxCount));
        }
    }
    return trade.ToResponse();
}

static Ref<Response> RunAction(Call& call, const Ref<ClientAction>& action) {
    if (auto purchase = action.As<InternalPurchaseAction>()) {
        return BuyWithoutServer(call, purchase->StoreListingName, purchase->Id);
    }
    if (auto quest = action.As<CompleteQuestClientAction>()) {
        return CollectQuest(call, quest->Key, std::nullopt);
    }
    if (auto quest = action.As<ClaimQuestMilestoneClientAction>()) {
        return CollectQuest(call, quest->Key, ParseNumber<int>(quest->MilestoneKey).value_or(0));
    }
    if (auto transaction = action.As<TransactionClientAction>()) return ApplyTransaction(call, *transaction);
    return Response::Failure(Errors::General::EntityNotFound);
}

static Ref<Error> RunActionOnce(Call& call, const Ref<ClientAction>& action) {
    const bool isDone =
        !call.database
             .Run("SELECT 1 FROM client_actions WHERE user = ? AND id = ?", {call.userId, action->Id})
             .empty();
    if (isDone) return nullptr;
    Database::Transaction transaction(call.database);
    try {
        if (auto answer = RunAction(call, action); !answer->IsSuccess) return answer->Error;
    } catch (const CommonException& refused) {
        return refused.Error ? refused.Error : Ref<Error>(Errors::General::InternalServerError);
    } catch (const IoError&) {
        throw;  // the client sends all actions again
    } catch (const std::exception& failure) {
        // The client drops this action, and the next ones can follow.
        Log::Error(failure, {{"client_action", action->Id}});
        return Errors::General::InternalServerError;
    }
    call.database.Run("INSERT INTO client_actions VALUES (?, ?)", {call.userId, action->Id});
    transaction.Commit();
    return nullptr;
}

static Ref<Response> ReceiveActions(Call& call) {
    static constexpr size_t MaxActions = 100;  // clients send 20
    auto answer = Make<ClientActionsResponse>();
    const auto request = call.Body<ClientActionsRequest>();
    for (auto& action : request->ClientActions | std::views::take(MaxActions)) {
        if (!action) continue;
        auto refusal = RunActionOnce(call, action);
        if (!refusal) {
            answer->Processed.push_back(action->Id);
            continue;
        }
        answer->Failed.push_back(action->Id);
        auto& detail = *answer->FailedDetails.emplace_back(Make<FailedClientActionInfo>());
        detail.Id = action->Id;
        detail.ErrorCode = refusal->ErrorCode;
        detail.Message = refusal->Message;
    }
    return Response::Success<ClientActionsResponse>(answer);
}

Routes ClientActionRoutes() {
    return {{Api::SendClientActions, ReceiveActions}};
}

}

/*
 * Turns the actions in a server answer from JSON into records and passes them to listeners.
 * HandleActions goes through the list in order; Deserialize picks the records for action and
 * result by the action's type, and the outcome goes out through OnAction. For types outside the
 * switch, no signal is raised.
 */
#include "metagame/liveops/dynamic_actions.h"

#include "base/json.h"
#include "metagame/api/records/reward_inbox.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/log.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

template <class Action, class Result>
static DynamicActionResultDto ReadResult(const SerializedDynamicActionResult& action) {
    return {FromJson<Action>(action.ActionData),
        action.ResultData.Empty() ? Value() : Value(FromJson<Result>(action.ResultData))};
}

std::optional<DynamicActionResultDto> Deserialize(const SerializedDynamicActionResult& action) {
    using enum DynamicActionType;
    // ActionData is read twice, here for its Type and then as the derived record. Without a base
    // record, the type counts as UNKNOWN.
    auto base = FromJson<DynamicActionBaseDto>(action.ActionData);
    switch (base ? base->Type : UNKNOWN) {
        case CREDIT_INVENTORY:
            return ReadResult<CreditInventoryDynamicActionDto, InventoryTransactionResponse>(action);
        case REWARD_INBOX:
            return ReadResult<RewardInboxDynamicActionDto, LexaroRewardInboxEntryModel>(action);
        case CHALLENGE_ASSIGN: return ReadResult<ChallengeAssignDynamicActionDto, std::vector<Text>>(action);
        case AUTO_INVITE:
            return DynamicActionResultDto{FromJson<ClientCreateGameUpdateDto>(action.ActionData), {}};
        default: return std::nullopt;
    }
}

void DynamicActionService::HandleActions(const Ref<SerializedDynamicActionsDto>& actions) {
    if (!actions) return;
    for (auto& action : actions->Data) {
        // The try is inside the loop, so one unreadable action doesn't stop those after it.
        try {
            if (auto result = Deserialize(*action)) OnAction.Raise(*result);
        } catch (const std::exception& failure) {
            Log::Error(failure);
        }
    }
}

}

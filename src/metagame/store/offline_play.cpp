#include "metagame/store/offline_play.h"

#include "app/popups/api/error_popups.h"
#include "base/strings.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/records/economy_routes.h"
#include "metagame/api/records/progress_routes.h"
#include "metagame/store/store_listing_service.h"
#include "platform/foundation/api/records/client_actions.h"
#include "platform/foundation/api/records/store.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/domain_events.h"
#include "platform/network/client_action_log.h"
#include "platform/network/offline_responses.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

Ref<InternalPurchaseAction> FromStoreListing(const StoreListingSkuDto& listing) {
    auto purchase = Make<InternalPurchaseAction>();
    purchase->StoreListingName = listing.Name;
    purchase->IapSku = listing.IapSku;
    purchase->PurchaseLimitPerCustomer = listing.PurchaseLimitPerCustomer;
    purchase->PurchaseLimitReset = listing.PurchaseLimitReset;
    purchase->PurchaseLimitResetFixed = listing.PurchaseLimitResetFixed;
    purchase->Debits = listing.Debit;
    purchase->Credits = listing.Credit;
    purchase->ExtraCredits = listing.ExtraCredit;
    purchase->Signature = listing.Signature;
    return purchase;
}

namespace {

using Lines = std::vector<Ref<LineItemAdjustmentDto>>;

// Chests, card packs and charms need the server, which draws their contents and gives them their ids.
bool CanGrantOffline(const Text& commodityKey) {
    const HarbixRewardModel goods(commodityKey, 1);
    return !goods.IsChest() && !goods.IsCardPack() && !goods.IsCharm();
}

void AddLine(Lines& lines, const Text& commodityKey, int quantity) {
    auto& line = *lines.emplace_back(Make<LineItemAdjustmentDto>());
    line.CommodityKey = commodityKey;
    line.Quantity = quantity;
}

// ---- Purchases ----

// Answers a purchase. If `isFromServer`, the answer is complete already. Returns false if the purchase has to
// wait for the server.
bool AnswerPurchase(
    const NetworkRequest& networkRequest, ResponseOf<PurchaseResponse>& answer, bool isFromServer) {
    if (isFromServer) return true;
    const auto request = networkRequest.Request.As<HarbixPurchaseRequest>();
    const auto listing = Service<StoreListingService>()->FindListing(request->StoreListingName);
    if (!listing || !listing->Debit || !listing->Credit) return false;
    const bool canGrantAll = std::ranges::all_of(
        listing->Credit->Adjustments, CanGrantOffline, [](auto& line) { return line->CommodityKey; });
    if (!canGrantAll) return false;

    auto receipt = Make<InventoryTransactionResponse>();
    receipt->Inventory = Make<InventoryResponse>();
    receipt->Adjustments = Make<InventoryAdjustmentDto>();
    // Adds the quantity to what the player owns. Returns false if the player doesn't have enough.
    auto adjustInventory = [&](const Text& key, int quantity) {
        auto& owned = receipt->Inventory->OwnedItems[key];
        if (!owned) {
            owned = Make<UserInventoryLineItemDto>();
            owned->Count = Service<ILexaroProfileService>()->GetInventory(key);
        }
        owned->Count += quantity;
        AddLine(receipt->Adjustments->Adjustments, key, quantity);
        return owned->Count >= 0;
    };
    for (auto& line : listing->Debit->Adjustments) {
        if (!adjustInventory(line->CommodityKey, -line->Quantity)) return false;
    }
    for (auto& line : listing->Credit->Adjustments) adjustInventory(line->CommodityKey, line->Quantity);
    answer.Data = Make<PurchaseResponse>();
    answer.Data->TransactionResponse = receipt;
    answer.Data->PurchasedStoreListing = listing;

    auto purchase = FromStoreListing(*listing);
    // The request may have reached the server after all. By this id, the server recognises the purchase.
    purchase->Id = request->TransactionId;
    Service<ClientActionLog>()->Record(purchase);
    return true;
}

// ---- Quests ----

// The quests as the server has last listed them, without the prizes that were collected since.
struct KnownQuests {
    Ref<ChallengesGetResponse> response;  // null until the server has listed them

    // Returns the prizes of the milestones up to `maxMilestone` and, if `isWholeQuest`, those of the quest
    // itself. Returns nothing if only the server can grant them. The prizes then count as collected.
    std::optional<Lines> CollectPrizes(const Text& id, std::optional<int> maxMilestone, bool isWholeQuest) {
        if (!response) return std::nullopt;
        auto found = std::ranges::find(response->Challenges, id, [](auto& quest) { return quest->Id; });
        if (found == response->Challenges.end()) return std::nullopt;
        auto& quest = **found;
        if (quest.RedeemedDate || (isWholeQuest && !quest.IsComplete())) return std::nullopt;

        const int reached = std::min(int(quest.Progress), maxMilestone.value_or(int(quest.Progress)));
        std::vector<Ref<Prize>> prizes;
        for (auto& milestone : quest.Milestones) {
            if (milestone->Milestone > quest.AcknowledgedProgress && milestone->Milestone <= reached) {
                std::ranges::copy(milestone->Rewards, std::back_inserter(prizes));
            }
        }
        if (isWholeQuest) std::ranges::copy(quest.Rewards, std::back_inserter(prizes));
        if (!std::ranges::all_of(prizes, CanGrantOffline, &Prize::CommodityKey)) return std::nullopt;

        quest.AcknowledgedProgress = std::max<double>(quest.AcknowledgedProgress, reached);
        if (isWholeQuest) response->Challenges.erase(found);
        Lines lines;
        for (auto& prize : prizes) AddLine(lines, prize->CommodityKey, prize->Quantity);
        return lines;
    }
};

template <class Grant>
void SetPrizes(ResponseOf<Grant>& answer, const Text& id, const Lines& lines) {
    answer.Data = Make<Grant>();
    if (lines.empty()) return;
    auto& grant =
        *answer.Data->ChallengeInventoryAdjustments.emplace_back(Make<ChallengeInventoryAdjustmentsDto>());
    grant.ChallengeId = id;
    grant.Adjustments = Make<InventoryAdjustmentDto>();
    grant.Adjustments->Adjustments = lines;
}

void InstallOfflineQuests(OfflineResponses& offline) {
    auto quests = std::make_shared<KnownQuests>();
    offline.InstallDecorator(
        Api::ListChallenges, [quests](auto&, ResponseOf<ChallengesGetResponse>& answer, bool isFromServer) {
            if (isFromServer) {
                quests->response = DeepCopy(answer.Data);
            } else {
                answer.Data = DeepCopy(quests->response);
            }
            return answer.Data != nullptr;
        });
    auto acknowledge = [quests](const NetworkRequest& networkRequest,
                           ResponseOf<ChallengeAcknowledgedResponse>& answer, bool isFromServer) {
        if (isFromServer) return true;
        const auto path = Split(networkRequest.Endpoint, "/");  // such as "challenges/acknowledge/7-20000/3"
        const Text& id = path[2];
        const auto maxMilestone = path.size() > 3 ? ParseNumber<int>(path[3]) : std::nullopt;
        auto prizes = quests->CollectPrizes(id, maxMilestone, /*isWholeQuest=*/false);
        if (!prizes) return false;
        auto action = Make<ClaimQuestMilestoneClientAction>();
        action->Key = id;
        action->MilestoneKey = Concat(maxMilestone.value_or(std::numeric_limits<int>::max()));
        Service<ClientActionLog>()->Record(action);
        SetPrizes(answer, id, *prizes);
        return true;
    };
    offline.InstallDecorator(Api::AcknowledgeChallenge, acknowledge);
    offline.InstallDecorator(Api::AcknowledgeChallengeUpTo, acknowledge);
    offline.InstallDecorator(Api::DismissChallenge,
        [quests](const NetworkRequest& networkRequest, ResponseOf<ChallengeDismissResponse>& answer,
            bool isFromServer) {
            if (isFromServer) return true;
            const Text id = Split(networkRequest.Endpoint, "/")[1];  // of "challenges/7-20000"
            auto prizes = quests->CollectPrizes(id, /*maxMilestone=*/std::nullopt, /*isWholeQuest=*/true);
            if (!prizes) return false;
            auto action = Make<CompleteQuestClientAction>();
            action->Key = id;
            Service<ClientActionLog>()->Record(action);
            SetPrizes(answer, id, *prizes);
            return true;
        });
}

// ---- Actions that the server refuses ----

struct OfflineRefusals : Object {
    Connection connection = DomainEvents::RegisterDomainEventHandler<FailedClientActionsDomainEvent>(
        [](auto&) { UndoRefusedActions(); });
    static void UndoRefusedActions();
};

// Loads again what the refused actions had changed on this device, and tells the player.
void OfflineRefusals::UndoRefusedActions() {
    // Refreshed at once, because the player may be in a match and pay for boosts from the inventory.
    Service<ILexaroProfileService>()->RefreshInventory();
    DomainEvents::Raise(ChallengesAssignedDomainEvent());
    Service<StoreListingService>()->Expire();
    auto notice = Make<MessagePopupContent::Config>();
    notice->localizedMessage = "OFFLINE_REFUSED"_text;
    Service<IPopupsService>()->OpenPopup(notice);
}

}

void InstallOfflinePlay(Answer<> done) {
    done();
    auto offline = CommonServiceFactory::GetServiceIfExists<OfflineResponses>();
    if (!offline) return;
    offline->InstallDecorator(Api::BuyWithCurrency, AnswerPurchase);
    InstallOfflineQuests(*offline);
    CommonServiceFactory::Register<OfflineRefusals>(Make<OfflineRefusals>());
}

}

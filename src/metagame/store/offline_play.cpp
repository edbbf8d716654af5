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

// Chests, card packs and charms aren't plain: the server draws their contents and gives them their ids.
bool IsPlain(const Text& commodityKey) {
    const HarbixRewardModel goods(commodityKey, 1);
    return !goods.IsChest() && !goods.IsCardPack() && !goods.IsCharm();
}

void AddLine(Lines& lines, const Text& commodityKey, int quantity) {
    auto& line = *lines.emplace_back(Make<LineItemAdjustmentDto>());
    line.CommodityKey = commodityKey;
    line.Quantity = quantity;
}

// ---- Purchases ----

// Answers a purchase. If `live`, the server has answered it already. Returns false if the purchase has to
// wait for the server.
bool Buy(const NetworkRequest& asked, ResponseOf<PurchaseResponse>& answer, bool live) {
    if (live) return true;
    const auto request = asked.Request.As<HarbixPurchaseRequest>();
    const auto listing = Service<StoreListingService>()->FindListing(request->StoreListingName);
    if (!listing || !listing->Debit || !listing->Credit) return false;
    const bool isPlain = std::ranges::all_of(
        listing->Credit->Adjustments, IsPlain, [](auto& line) { return line->CommodityKey; });
    if (!isPlain) return false;

    auto receipt = Make<InventoryTransactionResponse>();
    receipt->Inventory = Make<InventoryResponse>();
    receipt->Adjustments = Make<InventoryAdjustmentDto>();
    // Adds the quantity to what the player owns. Returns false if the player doesn't have enough.
    auto settle = [&](const Text& key, int quantity) {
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
        if (!settle(line->CommodityKey, -line->Quantity)) return false;
    }
    for (auto& line : listing->Credit->Adjustments) settle(line->CommodityKey, line->Quantity);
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
    Ref<ChallengesGetResponse> list;

    // Returns the prizes of the milestones up to `upTo` and, if `whole`, those of the quest itself. Returns
    // nothing if only the server can grant them. The prizes then count as collected.
    std::optional<Lines> Collect(const Text& id, std::optional<int> upTo, bool whole) {
        if (!list) return std::nullopt;
        auto found = std::ranges::find(list->Challenges, id, [](auto& quest) { return quest->Id; });
        if (found == list->Challenges.end()) return std::nullopt;
        auto& quest = **found;
        if (quest.RedeemedDate || (whole && !quest.IsComplete())) return std::nullopt;

        const int seen = std::min(int(quest.Progress), upTo.value_or(int(quest.Progress)));
        std::vector<Ref<Prize>> prizes;
        for (auto& milestone : quest.Milestones) {
            if (milestone->Milestone > quest.AcknowledgedProgress && milestone->Milestone <= seen) {
                std::ranges::copy(milestone->Rewards, std::back_inserter(prizes));
            }
        }
        if (whole) std::ranges::copy(quest.Rewards, std::back_inserter(prizes));
        if (!std::ranges::all_of(prizes, IsPlain, &Prize::CommodityKey)) return std::nullopt;

        quest.AcknowledgedProgress = std::max<double>(quest.AcknowledgedProgress, seen);
        if (whole) list->Challenges.erase(found);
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

void InstallQuests(OfflineResponses& offline) {
    auto known = std::make_shared<KnownQuests>();
    offline.Install(
        Api::ListChallenges, [known](auto&, ResponseOf<ChallengesGetResponse>& answer, bool live) {
            if (live) {
                known->list = DeepCopy(answer.Data);
            } else {
                answer.Data = DeepCopy(known->list);
            }
            return answer.Data != nullptr;
        });
    auto acknowledge = [known](const NetworkRequest& asked, ResponseOf<ChallengeAcknowledgedResponse>& answer,
                           bool live) {
        if (live) return true;
        const auto path = Split(asked.Endpoint, "/");  // such as "challenges/acknowledge/7-20000/3"
        const auto upTo = path.size() > 3 ? ParseNumber<int>(path[3]) : std::nullopt;
        auto prizes = known->Collect(path[2], upTo, /*whole=*/false);
        if (!prizes) return false;
        auto action = Make<ClaimQuestMilestoneClientAction>();
        action->Key = path[2];
        action->MilestoneKey = Concat(upTo.value_or(std::numeric_limits<int>::max()));
        Service<ClientActionLog>()->Record(action);
        SetPrizes(answer, path[2], *prizes);
        return true;
    };
    offline.Install(Api::AcknowledgeChallenge, acknowledge);
    offline.Install(Api::AcknowledgeChallengeUpTo, acknowledge);
    offline.Install(Api::DismissChallenge,
        [known](const NetworkRequest& asked, ResponseOf<ChallengeDismissResponse>& answer, bool live) {
            if (live) return true;
            const Text id = Split(asked.Endpoint, "/")[1];
            auto prizes = known->Collect(id, /*upTo=*/std::nullopt, /*whole=*/true);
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
    Connection heard =
        DomainEvents::RegisterDomainEventHandler<FailedClientActionsDomainEvent>([](auto&) { TakeBack(); });
    static void TakeBack();
};

void OfflineRefusals::TakeBack() {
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
    offline->Install(Api::BuyWithCurrency, Buy);
    InstallQuests(*offline);
    CommonServiceFactory::Register<OfflineRefusals>(Make<OfflineRefusals>());
}

}

#include "metagame/prize_boxes/prize_box_service.h"

#include "app/lobby/api/lobby_events.h"
#include "app/popups/api/error_popups.h"
#include "base/awaited.h"
#include "framework/assets/api/asset_service.h"
#include "framework/shell/api/loading_screen_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/teardown_events.h"
#include "metagame/api/commodity_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/records/vanity.h"
#include "metagame/api/reward_service.h"
#include "metagame/prize_boxes/disclosure.h"
#include "metagame/prize_boxes/prize_box_popup.h"
#include "platform/network/network_request_factory.h"
#include "platform/network/network_service.h"
#include "platform/services/inventory_service.h"
#include "sdk/analytics/api/records/client_events.h"

namespace Lexaro {

namespace {

constexpr double TIMEOUT = 15;

struct PrizeBoxClaimEvent final : AnalyticsEvent {
    Text CommodityKey, StyleId;

    Text GetAnalyticsEventName() const override { return "prizebox_claim"; }
    Value::Map ToEventSpec() const override { return {{"commodity_key", CommodityKey}, {"style_id", StyleId}}; }
    bool TrackMarketing() const override { return true; }
    std::vector<Text> GetEventIndices() const override { return {GetAnalyticsEventName(), CommodityKey}; }
};

// The player waits behind the loading screen, and not for ever. Without an answer, `data` stays as it is.
template <class R>
Routine Fetch(Text route, Ref<R>* data) {
    Awaited<Ref<ResponseOf<R>>> answer;
    Service<NetworkService>()->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest<R>(NetworkRequestConfig::Get(route), answer.Taker()));
    Service<ILoadingScreenService>()->StartLoading(data, nullptr, LoadingScreenType::SERVER);
    co_await Until([answer] { return answer.Ready(); }, TIMEOUT);
    Service<ILoadingScreenService>()->StopLoading(data);
    if (answer.Ready()) *data = answer.Result()->Data;
    else Log::Warn("PrizeBoxService Timeout!");
}

PrizeBoxTiers TierOf(const Text& styleId) {
    for (auto tier : EnumValues<PrizeBoxTiers>()) {
        if (styleId.View().starts_with(EnumName(tier).View())) return tier;
    }
    return PrizeBoxTiers::Tier_0;
}

// A style that this client has no pictures of looks like its tier's default.
Routine HydrateChest(Ref<PrizeBoxModel> model, Text styleId) {
    model->Tier = TierOf(styleId);
    if (model->Tier == PrizeBoxTiers::Tier_0) co_return;
    model->Archive = Concat("prizebox/", styleId, ".ab");
    Awaited<bool> exists;
    Connection asking = Service<IAssetService>()->CheckIfAssetExistsInBundle({"Body", model->Archive}, exists.Taker());
    if (co_await exists) co_return;
    Log::Warn("PrizeBoxService.Invalid Manifest", {{"style_id", styleId}});
    model->Archive = Concat("prizebox/", EnumName(model->Tier), "_DEFAULT.ab");
}

}

// ---- What is in it ----

void PrizeBoxModel::Add(const Text& commodityKey, int quantity, PrizeBoxItemTiers tier) {
    if (quantity <= 0) return;
    if (!Service<IHarbixCommodityService>()->CheckCommodityKey(commodityKey)) return Log::Warn("Failed GetCommodity", {{"reward_item_id", commodityKey}});
    auto same = std::ranges::find(Rewards, commodityKey, [](auto& reward) { return reward.RewardModel->CommodityKey; });
    if (same == Rewards.end() || !same->RewardModel->IsCurrency()) return Rewards.push_back({Make<HarbixRewardModel>(commodityKey, quantity), tier});
    same->RewardModel->Quantity += quantity;
    same->RewardTier = std::max(same->RewardTier, tier);
}

void PrizeBoxModel::SortRewards() {
    std::ranges::stable_sort(Rewards, {}, [](auto& reward) { return std::pair(reward.RewardTier, -reward.RewardModel->Quantity); });
}

// ---- Showing ----

void PrizeBoxService::Init() {
    _connections.Clear();
    _connections += DomainEvents::RegisterDomainEventHandler<TeardownStartEvent>([this](auto&) { _routines.StopAll(); });
    _connections += DomainEvents::RegisterDomainEventHandler<LexaroProfileEvent>([this](auto&) {
        if (const int pip = GetLobbyPipCount(); std::exchange(_pip, pip) != pip) LobbyFooterCounterChangeEvent::Raise(FooterTab::STORE, pip);
    });
    Service<IHomeLobbyService>()->SetPipCounter(TopLevelRoute::GEM_STORE, Weak(this));
}

void PrizeBoxService::Show(const Text& place, std::vector<Ref<HarbixRewardModel>> rewards, Answer<HarbixResponse<>> callback) {
    if (rewards.empty()) return callback(HarbixDataState::SUCCESS);
    if (_showing.Running()) return callback(HarbixDataState::ERROR);
    _showing = _routines.Start(ShowAll(place, std::move(rewards), std::move(callback)));
}

Routine PrizeBoxService::ShowAll(Text place, std::vector<Ref<HarbixRewardModel>> rewards, Answer<HarbixResponse<>> callback) {
    LogInfo().WithDimension("place", place).Message("Show");
    _interrupted = false;
    auto loose = Make<PrizeBoxModel>();
    LocalInventoryEvent credits;
    for (auto& reward : rewards) {
        if (reward->IsChest()) continue;
        loose->Add(reward->CommodityKey, reward->Quantity);
        credits.Credits.push_back(reward->ToPurchaseCommodityModel());
    }
    co_await Present(loose, credits);

    for (auto& box : rewards) {
        if (_interrupted || !box->IsChest() || box->PrizeBoxId.Empty()) continue;
        auto model = Make<PrizeBoxModel>();
        LocalInventoryEvent change;
        co_await Claim(box, model, &change);
        co_await Present(model, change);
    }
    // Not everybody who grants a box counts it on this device, and one may have been opened before.
    if (std::ranges::any_of(rewards, [](auto& reward) { return reward->IsChest(); })) Service<ILexaroProfileService>()->RefreshInventory();
    _showing = {};  // who is answered may show more
    callback(_interrupted ? HarbixDataState::ERROR : HarbixDataState::SUCCESS);
}

Routine PrizeBoxService::Claim(Ref<HarbixRewardModel> box, Ref<PrizeBoxModel> model, LocalInventoryEvent* change) {
    Ref<ClaimPrizeboxDto> claimed;
    co_await Fetch(Text("prizebox/claim/v2/" + box->PrizeBoxId), &claimed);
    if (!claimed) {
        Log().WithDimension("commodity_key", box->CommodityKey).Warn("Prizebox Show Error");
        _interrupted = true;
        co_return TellFailure();
    }
    PrizeBoxClaimEvent event;
    event.CommodityKey = model->CommodityKey = box->CommodityKey;
    event.StyleId = box->StyleId;
    AnalyticsModule().Publish(event);

    for (auto& content : claimed->Contents) {
        using enum PrizeBoxItemTiers;
        model->Add(content->CommodityKey, content->Quantity, content->Tag == "Epic" ? TIER_3 : content->Tag == "Rare" ? TIER_2 : NONE);
        if (!claimed->Claimed) change->Credits.push_back({content->CommodityKey, content->Quantity});
    }
    if (!claimed->Claimed && Service<ILexaroProfileService>()->GetInventory(box->CommodityKey) > 0) change->Debits.push_back({box->CommodityKey, 1});
    co_await HydrateChest(model, box->StyleId);
}

// It is the player's whatever becomes of the popup; the counters wait until it has been shown.
Routine PrizeBoxService::Present(Ref<PrizeBoxModel> model, LocalInventoryEvent change) {
    if (model->Rewards.empty() && change.Credits.empty() && change.Debits.empty()) co_return;
    Service<IRewardService>()->SetLockState(true);
    Connection headerLock([] {
        if (auto rewards = CommonServiceFactory::GetServiceIfExists<IRewardService>()) rewards->SetLockState(false);
    });
    DomainEvents::Raise(change);
    if (model->Rewards.empty()) co_return;

    model->SortRewards();
    Awaited<bool> seen;
    Service<IPopupsService>()->OpenPopup(Make<PrizeBoxPopup::Config>(model, seen.Taker()), true, nullptr, true);
    _interrupted = !co_await seen;
}

void PrizeBoxService::TellFailure() {
    auto config = Make<MessagePopupContent::Config>();
    config->localizedMessage = {"PRIZEBOX_FAILED", "The chest can’t be opened just now. It waits for you in the store."};
    Service<IPopupsService>()->OpenPopup(config);
}

void PrizeBoxService::ShowDisclosure(const Ref<HarbixRewardModel>& box) {
    Service<IPopupsService>()->OpenPopup(Make<LootBoxDisclosurePopupContent::Config>(box));
}

// ---- Those that wait ----

std::vector<Ref<HarbixRewardModel>> PrizeBoxService::Unopened() {
    std::vector<Ref<HarbixRewardModel>> boxes;
    const auto inventory = Service<InventoryService>()->Inventory();
    if (!inventory) return boxes;
    for (auto& [key, item] : inventory->InventoryItems) {
        if (auto owned = Make<HarbixRewardModel>(key, item->Quantity); owned->IsChest() && owned->Quantity > 0) boxes.push_back(owned);
    }
    std::ranges::stable_sort(boxes, {}, [](auto& box) { return box->StyleId; });
    return boxes;
}

int PrizeBoxService::GetLobbyPipCount() const {
    int count = 0;
    for (auto& box : Unopened()) count += box->Quantity;
    return count;
}

void PrizeBoxService::OpenOne(const Text& commodityKey) {
    if (!_finding.Running() && !_showing.Running()) _finding = _routines.Start(FindAndShow(commodityKey));
}

Routine PrizeBoxService::FindAndShow(Text commodityKey) {
    Ref<PrizeBoxesResponse> unclaimed;
    co_await Fetch(Text("prizebox/unclaimed"), &unclaimed);
    if (!unclaimed) co_return TellFailure();
    auto found = std::ranges::find(unclaimed->PrizeBoxes, commodityKey, [](auto& box) { return box->PrizeBoxTypeId; });
    if (found == unclaimed->PrizeBoxes.end()) Service<ILexaroProfileService>()->RefreshInventory();
    else Show(PrizeBoxPlace::INVENTORY, HarbixRewardModel::Parse(commodityKey, 1, {(*found)->Id}), nullptr);
}

}

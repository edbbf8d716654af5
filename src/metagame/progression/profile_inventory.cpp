// What the player owns: the last inventory from the server, with the changes made on this device since.
#include "app/popups/api/interruptions.h"
#include "base/strings.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/commodity_service.h"
#include "metagame/api/metagame_object_service.h"
#include "metagame/api/metagame_objects.h"
#include "metagame/api/prize_box_service.h"
#include "metagame/api/records/costs.h"
#include "metagame/api/records/economy_routes.h"
#include "metagame/api/records/inventory.h"
#include "metagame/collections/requests.h"
#include "metagame/progression/profile_service.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/network/harbix_network_request_factory.h"
#include "platform/services/inventory_service.h"
#include "rules/board/api/constants/commodity_keys.h"

namespace Lexaro {

// ---- Inventories from the server ----

void LexaroProfileService::LoadInventory(Answer<bool> done) {
    const auto savedInventory = _inventory->Inventory();
    const bool hasSavedCounts = savedInventory && !savedInventory->InventoryItems.Empty();
    if (!hasSavedCounts || !_metagame->LoadUserInventoryCache()) {
        return FetchInventory(NetworkRequestPriority::High, std::move(done));
    }
    done(true);
    FetchInventory(NetworkRequestPriority::Low, nullptr);
}

void LexaroProfileService::FetchInventory(NetworkRequestPriority priority, Answer<bool> done) {
    auto onAnswer = [self = Weak(this), priority, changes = _inventoryChangeCount, done = std::move(done)](
                        const Ref<ResponseOf<LexaroInventoryResponse>>& answer) mutable {
        if (!self || !self->_hasInit || !answer->IsSuccess) return done(false);
        if (!answer->Data) {
            self->Log().Error("ProfileInventoryService - OnNetworkLoad NULL");
            return done(false);
        }
        self->_fetches.Start(self->ApplyFetched(answer->Data, changes, priority, std::move(done)));
    };
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::GetFullInventory().At(priority), std::move(onAnswer));
}

Routine LexaroProfileService::ApplyFetched(Ref<LexaroInventoryResponse> inventory, int changesBefore,
    NetworkRequestPriority priority, Answer<bool> done) {
    // Another request, such as one that opens a card pack, may have been answered together with this one.
    // The inventory then contains the new cards, but the routine that adds them only runs in the next frame.
    co_await NextFrame();
    co_await EndOfFrame();
    // If something has changed on this device since the request, the inventory may not contain it yet.
    if (_inventoryChangeCount != changesBefore) co_return FetchInventory(priority, std::move(done));
    ApplyInventory(*inventory);
    done(true);
}

// The counts on this device are only an estimate: an inventory from the server may already contain a change
// that is then added here once more. So after changes, this routine waits until no match or popup is open
// and no request is under way, and fetches the inventory again. Code that grants or takes something needn't
// do that, unless an open screen must show the exact count.
Routine LexaroProfileService::KeepInventoryUpToDate() {
    static constexpr double PauseSeconds = 1;
    static constexpr double LongPauseSeconds = 60;  // after an answer without an inventory
    auto isQuiet = [] { return IsAllQuiet() && Service<NetworkService>()->IsIdle(); };
    auto isOutdated = [this] {
        return _latestServerState != _loadedServerState || _inventoryChangeCount != _loadedChangeCount;
    };
    for (;;) {
        co_await Until(isOutdated);
        // An answer may lead to further requests some frames later, so it must stay quiet for a while.
        for (double quietSince = Frame::Now(); Frame::Now() - quietSince < PauseSeconds;
            co_await NextFrame()) {
            if (!isQuiet()) quietSince = Frame::Now();
        }
        if (!isOutdated()) continue;  // another inventory has arrived meanwhile
        const int changes = _inventoryChangeCount;
        const int64_t stateBefore = _latestServerState;
        const auto answer = co_await SendRequest(Api::GetFullInventory());
        co_await EndOfFrame();  // other routines may add changes in this frame, as in ApplyFetched
        if (!answer->Data) co_await Seconds(LongPauseSeconds);
        if (!answer->Data || changes != _inventoryChangeCount || !isQuiet()) continue;
        ApplyInventory(*answer->Data);
        _loadedChangeCount = changes;
        // If no answer has named a newer state meanwhile, the inventory is up to date. Its state may still be
        // a lower number than before, after a restart of the server.
        if (_latestServerState == stateBefore) _latestServerState = _loadedServerState;
    }
}

void LexaroProfileService::ApplyInventory(const LexaroInventoryResponse& response) {
    auto inventory = Make<Inventory>();
    auto addItem = [&](const Text& key, int count, DateTime modified, std::optional<DateTime> recharge) {
        auto item = inventory->InventoryItems[key] = Make<InventoryItem>();
        item->CommodityKey = key;
        item->Quantity = count;
        item->ModifiedDate = modified;
        item->RechargeStartTime = recharge;
    };
    for (auto& [key, line] : response.OwnedItems) {
        addItem(key, line->Count, line->Modified, line->RechargeDate);
    }
    for (auto& object : response.UserMetagameObjects) {
        addItem(object->Key, object->Amount, DateTime::UtcNow(), std::nullopt);
    }
    _metagame->LoadUserInventory(*_self, response.UserMetagameObjects);
    _loadedServerState = response.State;
    // forceUpdate: the inventory counts even if the clock has been set back since the last one.
    _inventory->UpdateEntireInventoryLocally(inventory, /*requestTime=*/std::nullopt, /*forceUpdate=*/true);
    OnInventoryChanged();
}

// ---- Counts ----

int LexaroProfileService::GetInventory(const Text& commodityKey) const {
    return _hasInit ? _inventory->GetBalance(commodityKey) : 0;
}

void LexaroProfileService::CopyCurrencies() {
    _self->Coins = GetInventory(CommodityKeys::Coins);
    _self->Tickets = GetInventory(CommodityKeys::Tickets);
    _self->Trophies = GetInventory(CommodityKeys::LEXARO_TROPHIES);
    const int gems = GetInventory(CommodityKeys::Gems);
    const int xp = GetInventory(CommodityKeys::XP);
    const int gemsBefore = std::exchange(_self->Gems, gems);
    if (gemsBefore != gems) _self->RaiseChange();
    if (xp != _self->Xp) EditOwnProfile([&](ProfileDTO& dto) { dto.Xp = xp; });
}

void LexaroProfileService::OnInventoryChanged() {
    CopyCurrencies();
    LexaroProfileEvent::Raise(_self);
}

bool LexaroProfileService::CreditInventory(const Text& commodityKey, int count) {
    ++_inventoryChangeCount;
    const bool isAdjusted = _hasInit && !_inventory->AdjustInventoryLocally(commodityKey, count);
    if (isAdjusted) OnInventoryChanged();
    return isAdjusted;
}

bool LexaroProfileService::DebitInventory(const Text& commodityKey, int count) {
    return count >= 0 && CreditInventory(commodityKey, -count);
}

// ---- Changes ----

void LexaroProfileService::ApplyChange(const LocalInventoryEvent& change) {
    ++_inventoryChangeCount;
    bool hasNoAds = false, hasProgression = false;
    std::vector<Text> changedObjects;
    for (auto& line : change.Credits) {
        _inventory->AdjustInventoryLocally(line.CommodityKey, line.Quantity);
        if (auto commodity = _commodities->GetCommodity(line.CommodityKey)) {
            hasNoAds |= commodity->CategoryKey == CommodityKeys::CategoryKeys::NoAds;
            hasProgression |= commodity->CategoryKey == CommodityKeys::CategoryKeys::Progressions;
        }
        if (auto object = _self->MetagameInventory->TryGetMetagameObject(line.CommodityKey)) {
            object->Amount += line.Quantity;
            changedObjects.push_back(line.CommodityKey);
        }
    }
    for (auto& line : change.Debits) _inventory->AdjustInventoryLocally(line.CommodityKey, -line.Quantity);
    OnInventoryChanged();

    // The profile says until when adverts are off.
    if (hasNoAds) RefreshSelf();
    if (hasProgression || !changedObjects.empty()) {
        _metagame->SaveUserInventoryCache();
        _metagame->Eval(changedObjects);
    }
}

PurchaseCommodityModel LexaroProfileService::MakeCommodityLine(const Text& commodityKey, int quantity) const {
    auto commodity = _commodities->GetCommodity(commodityKey, true);
    return {commodityKey, quantity, commodity ? commodity->CategoryKey : nullptr};
}

void LexaroProfileService::ProcessInventoryTransactionResponse(
    const Ref<InventoryTransactionResponse>& response) {
    if (!response || !response->Adjustments) return;
    LocalInventoryEvent change;
    for (auto& line : response->Adjustments->Adjustments) {
        if (line->Quantity == 0) continue;
        auto& lines = line->Quantity > 0 ? change.Credits : change.Debits;
        lines.push_back(MakeCommodityLine(line->CommodityKey, std::abs(line->Quantity)));
    }
    DomainEvents::Raise(change);
}

void LexaroProfileService::OnRewardsGranted(const RewardsGrantedDomainEvent& granted) {
    LocalInventoryEvent change;
    for (auto& reward : granted.GrantedRewards) {
        change.Credits.push_back(MakeCommodityLine(reward->CommodityKey, reward->Quantity));
    }
    DomainEvents::Raise(change);

    const bool hasNoBoxes = std::ranges::all_of(
        granted.GrantedRewards, [](auto& reward) { return reward->CommodityInstanceIds.empty(); });
    if (hasNoBoxes) return;
    std::vector<Ref<HarbixRewardModel>> boxes;
    for (auto& reward : granted.GrantedRewards) {
        const Text tags = reward->Metadata.Get("Tags");
        auto ids = tags.Empty() ? reward->CommodityInstanceIds : Split(tags, ",");
        if (!ids.empty()) {
            std::ranges::copy(HarbixRewardModel::Parse(reward->CommodityKey, reward->Quantity, ids),
                std::back_inserter(boxes));
        }
    }
    Service<IPrizeBoxService>()->Show(PrizeBoxPlace::REWARDS_GRANTED, boxes, nullptr);
}

}

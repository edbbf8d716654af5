#include "platform/services/inventory_service.h"

#include "platform/foundation/api/records/commodities.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/date_periods.h"
#include "platform/foundation/domain_events.h"
#include "platform/foundation/errors.h"
#include "platform/network/network_service.h"

namespace Kindrel {

// Returns null if the commodity is unknown. Without the option UseSuperFresh, all of them are.
static Ref<CommodityDto> FindCommodity(const Text& key) {
    return CommonServiceFactory::ServiceRegistered<ICommodityService>()
        ? Service<ICommodityService>()->GetCommodity(key)
        : nullptr;
}

// Only such a commodity has values in all three fields.
static bool HasRecharges(const Ref<CommodityDto>& commodity) {
    return commodity && commodity->Cap && commodity->RechargeAmount && commodity->RechargeTime;
}

const CacheKey InventoryService::InventoryKey("Inventory", 1);

InventoryService::InventoryService()
    : _tickerConnection(Clock::Instance()->SecondTicker.Connect([this] { GrantRecharges(); })) {}

int InventoryService::GetBalance(const Text& commodityKey) const {
    auto inventory = Inventory();
    auto item = inventory ? inventory->InventoryItems.Get(commodityKey) : nullptr;
    return item ? item->Quantity : 0;
}

OrderedMap<Text, int> InventoryService::GetOwnedCommodities() const {
    OrderedMap<Text, int> owned;
    if (auto inventory = Inventory()) {
        for (auto& [key, item] : inventory->InventoryItems) owned.Set(key, item->Quantity);
    }
    return owned;
}

std::optional<int> InventoryService::GetCap(const Text& commodityKey) const {
    auto commodity = FindCommodity(commodityKey);
    return commodity ? commodity->Cap : std::nullopt;
}

std::optional<DateTime> InventoryService::GetNextRecharge(const Text& commodityKey) const {
    auto commodity = FindCommodity(commodityKey);
    auto inventory = Inventory();
    auto item = inventory ? inventory->InventoryItems.Get(commodityKey) : nullptr;
    if (!item || !item->RechargeStartTime || !HasRecharges(commodity)) return std::nullopt;
    const int64_t periods =
        GetInterval(Clock::Instance()->ServerTime(), *item->RechargeStartTime, *commodity->RechargeTime);
    if (item->Quantity + periods * *commodity->RechargeAmount >= *commodity->Cap) return std::nullopt;
    return *item->RechargeStartTime + TimeSpan((periods + 1) * commodity->RechargeTime->Ticks());
}

// ---- Updates from the server ----

void InventoryService::UpdateEntireInventoryLocally(
    Ref<::Kindrel::Inventory> inventory, std::optional<DateTime> requestTime, bool forceUpdate) {
    DateTime time = requestTime.value_or(Clock::Instance()->ServerTime());
    if (!inventory || (time < _lastChangeTime && !forceUpdate)) return;
    _lastChangeTime = time;
    std::vector<InventoryItemUpdatedEvent> changes;
    for (auto& [commodityKey, item] : inventory->InventoryItems) {
        int previousQuantity = GetBalance(commodityKey);
        if (item->Quantity != previousQuantity) changes.push_back({item, previousQuantity, true});
    }
    _cache->Set(InventoryKey, inventory);
    for (auto& change : changes) DomainEvents::Raise(change);
    DomainEvents::Raise(InventoryUpdatedEvent());
}

// ---- Changes on this device ----

Ref<Error> InventoryService::AdjustInventoryLocally(const Text& commodityKey, int quantity) {
    if (quantity == 0) return nullptr;
    auto inventory = Inventory() ? Inventory() : Make<::Kindrel::Inventory>();
    auto item = inventory->InventoryItems.Get(commodityKey);
    if (!item) {
        item = Make<InventoryItem>();
        item->CommodityKey = commodityKey;
        inventory->InventoryItems.Set(commodityKey, item);
    }
    int previousQuantity = item->Quantity;
    int64_t balance = int64_t(previousQuantity) + quantity;
    if (balance < 0) return Errors::Economy::InsufficientFunds;

    auto commodity = FindCommodity(commodityKey);
    constexpr int Unlimited = std::numeric_limits<int>::max();
    int cap = commodity ? commodity->Cap.value_or(Unlimited) : Unlimited;
    bool isRechargeable = commodity && commodity->RechargeAmount.value_or(0) > 0;
    // The item was full until now, so the time to the next recharge begins.
    if (isRechargeable && quantity < 0 && previousQuantity >= cap) {
        item->RechargeStartTime = Clock::Instance()->ServerTime();
    }
    item->Quantity = int(std::min<int64_t>(balance, cap));

    _lastChangeTime = Clock::Instance()->ServerTime();
    _cache->Set(InventoryKey, inventory);
    DomainEvents::Raise(InventoryUpdatedEvent());
    DomainEvents::Raise(InventoryItemUpdatedEvent{item, previousQuantity, false});
    DomainEvents::Raise(
        LocalInventoryItemUpdatedEvent{commodityKey, quantity, previousQuantity, item->Quantity});
    return nullptr;
}

// ---- Recharges ----

// The server grants the recharges. Without a connection, this device does.
void InventoryService::GrantRecharges() {
    auto inventory = Inventory();
    if (!inventory || _network->HasNetworkConnectivity()) return;
    DateTime now = Clock::Instance()->ServerTime();
    // Iterates over a copy, because AdjustInventoryLocally raises events, and their handlers may add items.
    for (auto& [commodityKey, item] : OrderedMap(inventory->InventoryItems)) {
        auto commodity = FindCommodity(commodityKey);
        if (!item->RechargeStartTime || !HasRecharges(commodity)) continue;
        int64_t periods = GetInterval(now, *item->RechargeStartTime, *commodity->RechargeTime);
        int64_t missing = int64_t(*commodity->Cap) - item->Quantity;
        if (periods < 1 || missing < 1) continue;
        item->RechargeStartTime =
            *item->RechargeStartTime + TimeSpan(periods * commodity->RechargeTime->Ticks());
        AdjustInventoryLocally(commodityKey, int(std::min(missing, periods * *commodity->RechargeAmount)));
    }
}

}

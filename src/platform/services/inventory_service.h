// The player's possessions, as far as this device knows them. They are saved on this device, and replaced by
// what the server sends.
#pragma once
#include "base/signal.h"
#include "platform/foundation/api/records/errors_and_events.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/services/api/commodity_service.h"
#include "platform/services/api/records/client_storage.h"
#include "platform/services/disk_based_cache.h"

namespace Kindrel {

class NetworkService;

// The quantity of an item has changed.
struct InventoryItemUpdatedEvent {
    Ref<::Kindrel::InventoryItem> InventoryItem;
    int PreviousQuantity = 0;
    bool EntireInventoryUpdated = false;  // true if the server has sent the whole inventory
};
// The player has gained or spent something. The server may not know it yet.
struct LocalInventoryItemUpdatedEvent {
    Text CommodityKey;
    int64_t Quantity = 0;  // to be added, without regard to the cap
    int64_t OldBalance = 0, NewBalance = 0;
};
struct InventoryUpdatedEvent {};

class InventoryService : public Tracked {
public:
    InventoryService();

    // Null as long as no inventory is known.
    Ref<::Kindrel::Inventory> Inventory() const {
        return _cache->Get<Ref<::Kindrel::Inventory>>(InventoryKey);
    }
    bool IsAvailable() const { return Inventory() != nullptr; }
    int GetBalance(const Text& commodityKey) const;
    bool CanAfford(const Text& commodityKey, int quantity) const {
        return GetBalance(commodityKey) >= quantity;
    }
    OrderedMap<Text, int> GetOwnedCommodities() const;
    std::optional<int> GetCap(const Text& commodityKey) const;
    // Returns nullopt if the item doesn't recharge, or is full.
    std::optional<DateTime> GetNextRecharge(const Text& commodityKey) const;

    // Ignores an inventory that was requested before the latest change, unless forced.
    void UpdateEntireInventoryLocally(Ref<::Kindrel::Inventory> inventory,
        std::optional<DateTime> requestTime = std::nullopt, bool forceUpdate = false);
    // Adds the quantity, up to the commodity's cap, or removes it if it is negative. Returns an error if the
    // player has too little, otherwise null.
    Ref<Error> AdjustInventoryLocally(const Text& commodityKey, int quantity);

private:
    void GrantRecharges();

    static const CacheKey InventoryKey;
    DateTime _lastChangeTime;
    Connection _tickerConnection;
    Service<DiskBasedCache> _cache;
    Service<NetworkService> _network;
};

}

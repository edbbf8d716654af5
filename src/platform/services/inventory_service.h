// What the player owns, as far as this device knows. It is kept there; the server's word replaces it.
#pragma once
#include "base/signal.h"
#include "platform/foundation/api/records/errors_and_events.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/services/api/commodity_service.h"
#include "platform/services/api/records/client_storage.h"
#include "platform/services/disk_based_cache.h"

namespace Kindrel {

class NetworkService;

// An item has another quantity than before.
struct InventoryItemUpdatedEvent {
    Ref<::Kindrel::InventoryItem> InventoryItem;
    int PreviousQuantity = 0;
    bool EntireInventoryUpdated = false;  // by the server's word
};
struct LocalInventoryItemUpdatedEvent {  // by the player
    Text CommodityKey;
    int64_t Quantity = 0;  // what was to be added
    int64_t OldBalance = 0, NewBalance = 0;
};
struct InventoryUpdatedEvent {};

class InventoryService : public Tracked {
public:
    InventoryService();

    // null before any has come
    Ref<::Kindrel::Inventory> Inventory() const { return _cache->Get<Ref<::Kindrel::Inventory>>(key); }
    bool IsAvailable() const { return Inventory() != nullptr; }
    int GetBalance(const Text& commodityKey) const;
    bool CanAfford(const Text& commodityKey, int quantity) const {
        return GetBalance(commodityKey) >= quantity;
    }
    OrderedMap<Text, int> GetOwnedCommodities() const;
    std::optional<int> GetCap(const Text& commodityKey) const;
    std::optional<DateTime> GetNextRecharge(const Text& commodityKey) const;  // none when it will be full

    // Dropped when something newer than the request is there already, unless forced.
    void UpdateEntireInventoryLocally(Ref<::Kindrel::Inventory> inventory,
        std::optional<DateTime> requestTime = std::nullopt, bool forceUpdate = false);
    // Adds, or takes away what is there; null when it went well. No more than the commodity's cap.
    Ref<Error> AdjustInventoryLocally(const Text& commodityKey, int quantity);

private:
    void GrantRecharges();

    static const CacheKey key;
    DateTime _lastRequestTime;
    Connection _everySecond;
    Service<DiskBasedCache> _cache;
    Service<NetworkService> _network;
};

}

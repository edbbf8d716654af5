// Remembers what the player's games on this device have used up before the server knows it. In the meantime,
// Deduct subtracts it from the inventory that the server has sent.
#pragma once
#include "platform/foundation/api/records/inventory.h"
#include "platform/services/api/records/client_storage.h"
#include "platform/services/disk_based_cache.h"
#include "spare/records/commodities.h"

namespace Kindrel {

class CommodityDeductions {
public:
    void Add(const Text& gameId, const Text& commodityKey, int quantity) {
        Change([&](auto& games) { games[gameId][commodityKey] += quantity; });
    }
    // Called when the server has subtracted it, too.
    void Remove(const Text& gameId) {
        Change([&](auto& games) { games.Remove(gameId); });
    }
    void Deduct(Inventory& inventory) const {
        const auto kept = _cache->Get<Ref<LocalGameCommodityDeductions>>(Key());
        if (!kept) return;
        for (auto& [game, deductions] : kept->CommodityDeductions) {
            for (auto& [key, quantity] : deductions) {
                if (auto item = inventory.InventoryItems.Get(key)) item->Quantity -= quantity;
            }
        }
    }

private:
    static CacheKey Key() { return {"LocalGameCommodityDeductions", 0}; }
    void Change(auto change) {
        auto kept = _cache->Get<Ref<LocalGameCommodityDeductions>>(Key());
        if (!kept) kept = Make<LocalGameCommodityDeductions>();
        change(kept->CommodityDeductions);
        _cache->Set(Key(), kept);
    }
    Service<DiskBasedCache> _cache;
};

}

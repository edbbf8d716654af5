// The client's answers to what the game rules ask about players. The client only knows its own player's
// inventory and statistics. For other players, debits and credits succeed without any effect.
#pragma once
#include "metagame/api/commodity_model.h"
#include "metagame/api/metagame_objects.h"
#include "metagame/api/profile_service.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/play/api/player_services.h"
#include "social/api/records/profile.h"
#include "social/api/records/statistics.h"

namespace Lexaro {

// Three adapters answer the rules' questions about inventory, statistics and metagame objects from
// the profile service's data on the own player. Where a method uses the user ID, it compares it
// with the ID of Self() and gives a neutral answer for anyone else. The commodity count and the
// object queries don't use an ID, so they describe the own player whoever is asked about.
class UserInventoryService final : public ICommonInventoryService {
public:
    int CommodityCount(int, const Text& key) override { return _profile->GetInventory(key); }
    bool DebitCommodity(int userId, const Text& key, int count, const LedgerEntry&) override {
        // The order matters: for another player the || ends at the ID check, so their debit never
        // reaches the own player's inventory.
        return !IsSelf(userId) || _profile->DebitInventory(key, count);
    }
    bool CreditCommodity(int userId, const Text& key, int count, const LedgerEntry&) override {
        return !IsSelf(userId) || _profile->CreditInventory(key, count);
    }
    Text GetEquippedItem(int userId, std::string_view category) override {
        auto item = IsSelf(userId) ? _profile->Self()->GetEquipped(category) : nullptr;
        // Null covers both another player and a category for which the profile gives no item.
        return item ? item->CommodityKey : nullptr;
    }

private:
    bool IsSelf(int userId) const { return userId == _profile->Self()->UserId; }

    Service<ILexaroProfileService> _profile;
};

class LexaroPlayerStatsService final : public IPlayerStatsService {
public:
    int64_t GetStat(int userId, const Text& key) override {
        auto self = Service<ILexaroProfileService>()->Self();
        return userId == self->UserId ? self->Stats->UserStats.Get(key) : 0;
    }
};

class CommonMetagameObjectService final : public ICommonMetagameObjectService {
public:
    Ref<MetagameObjectDto> GetObjectByKey(const Text& key) override {
        auto object = OwnObjects()->Get(key);
        // A key without an own object gives null, so callers must check the result.
        return object ? object->Dto : nullptr;
    }
    std::vector<Ref<MetagameObjectDto>> GetObjectsByType(int, MetagameObjectType type) override {
        std::vector<Ref<MetagameObjectDto>> records;
        for (auto& object : OwnObjects()->Get(type)) records.push_back(object->Dto);
        return records;
    }

private:
    static Ref<MetagameObjectInventory> OwnObjects() {
        return Service<ILexaroProfileService>()->Self()->MetagameInventory;
    }
};

}

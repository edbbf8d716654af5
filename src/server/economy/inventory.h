// The commodities that players own.
#pragma once
#include "rules/play/api/player_services.h"
#include "server/core/database.h"

namespace Kindrel {
struct InventoryResponse;
}

namespace Lexaro::Server {

// A number that changes with the player's possessions, and with each start of the server. As long as it stays
// the same, so do the possessions.
int64_t PurseState(int userId);

class Inventory : public ICommonInventoryService {
public:
    static constexpr int MaxCount = std::numeric_limits<int>::max();  // of one commodity
    static constexpr int MaxPacksAtOnce = 100;  // for prize boxes and card packs of one kind

    explicit Inventory(Database& database) : _database(database) {}

    OrderedMap<Text, int> CommoditiesOf(int userId) const;
    Ref<InventoryResponse> RefillAndList(int userId);  // refills the player's hearts first
    int CommodityCount(int userId, const Text& key) override;
    // Returns false if the player has too few.
    bool DebitCommodity(int userId, const Text& key, int count, const LedgerEntry& entry) override;
    bool CreditCommodity(int userId, const Text& key, int count, const LedgerEntry& entry) override;
    Text GetEquippedItem(int userId, std::string_view category) override;
    // Adds to the player's possessions, or takes from them if `count` is negative. Returns the ids of new
    // prize boxes or card packs.
    std::vector<Text> Add(int userId, const Text& key, int count);

private:
    Database& _database;
};

}

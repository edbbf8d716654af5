// What players have.
#pragma once
#include "rules/play/api/player_services.h"
#include "server/core/database.h"

namespace Kindrel {
struct InventoryResponse;
}

namespace Lexaro::Server {

// Another number after each change of what he has, and after each start of the server: two that are equal, the same purse.
int64_t PurseState(int userId);

class Inventory : public ICommonInventoryService {
public:
    static constexpr int Most = std::numeric_limits<int>::max();  // of anything

    explicit Inventory(Database& database) : _database(database) {}

    OrderedMap<Text, int> Everything(int userId) const;
    Ref<InventoryResponse> Listed(int userId) const;
    int CommodityCount(int userId, const Text& key) override;
    // false without enough
    bool DebitCommodity(int userId, const Text& key, int count, const LedgerEntry& entry) override;
    bool CreditCommodity(int userId, const Text& key, int count, const LedgerEntry& entry) override;
    Text GetEquippedItem(int userId, std::string_view category) override;
    std::vector<Text> Add(int userId, const Text& key, int count);  // of prize boxes and card packs, the ids

private:
    Database& _database;
};

}

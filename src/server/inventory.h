// What players have.
#pragma once
#include "rules/play/api/player_services.h"
#include "server/database.h"

namespace Lexaro::Server {

class Inventory : public ICommonInventoryService {
public:
    explicit Inventory(Database& database) : _database(database) {}

    OrderedMap<Text, int> Everything(int userId) const;
    int CommodityCount(int userId, const Text& key) override;
    bool DebitCommodity(int userId, const Text& key, int count, const LedgerEntry& entry) override;  // false without enough
    bool CreditCommodity(int userId, const Text& key, int count, const LedgerEntry& entry) override;
    // Unlike the two methods above, this takes no ledger entry and returns nothing, so callers
    // can't learn from it whether anything was added.
    void Add(int userId, const Text& key, int count);

private:
    // Not owned: the database must outlive this object.
    Database& _database;
};

}

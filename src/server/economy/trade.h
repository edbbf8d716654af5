// Gives a player commodities and takes them away, and remembers the changes for the answer.
//
//   Trade trade(call);
//   trade.Take("Gems", 5);  // throws CommonException if the player has too few
//   answer->Rewards.push_back(trade.Give("Coins", 100));
#pragma once
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/errors.h"
#include "server/core/call.h"
#include "server/economy/inventory.h"

namespace Lexaro::Server {

template <class Line = LineItemAdjustmentDto>
Ref<Line> LineOf(const Text& commodityKey, int quantity) {
    auto line = Make<Line>();
    line->CommodityKey = commodityKey;
    line->Quantity = quantity;
    return line;
}

class Trade {
public:
    explicit Trade(Call& call) : Trade(call.database, call.userId) {}
    Trade(Database& database, int userId) : _userId(userId), _inventory(database) {}

    int CountOf(const Text& key) { return _inventory.CommodityCount(_userId, key); }

    // Gives the player a commodity, and returns a line for the answer, in the type that the answer needs. The
    // line has the ids of new prize boxes and card packs.
    template <class Line = GrantedLineItemAdjustmentDto>
    Ref<Line> Give(const Text& key, int quantity) {
        auto line = LineOf<Line>(key, quantity);
        auto ids = Grant(key, quantity);
        if constexpr (requires { line->Tags; }) line->Tags = ids;
        if constexpr (requires { line->CommodityInstanceIds; }) line->CommodityInstanceIds = ids;
        return line;
    }

    bool TryTake(const Text& key, int quantity);  // false if the player has too few
    void Take(const Text& key, int quantity, const ErrorRow& error = Errors::Economy::InsufficientFunds);

    // ---- All changes so far ----
    Ref<InventoryTransactionResponse> Receipt() const;
    Ref<Response> ToResponse() const;

private:
    std::vector<Text> Grant(const Text& key, int quantity);

    const int _userId;
    Inventory _inventory;
    const Ref<InventoryAdjustmentDto> _changes = Make<InventoryAdjustmentDto>();
};

}

/*
 * Changes the player's inventory first and then notes the change in _changes, with a negative
 * quantity for what was taken. A debit that fails therefore leaves no line behind. Receipt and
 * ToResponse wrap the collected lines for the answer.
 */
#include "server/economy/trade.h"

#include "metagame/api/records/inventory.h"
#include "rules/board/api/common_exception.h"
#include "rules/board/api/constants/commodity_keys.h"

namespace Lexaro::Server {

std::vector<Text> Trade::Grant(const Text& key, int quantity) {
    auto ids = _inventory.Add(_userId, key, quantity);
    _changes->Adjustments.push_back(LineOf(key, quantity));
    // Without this check, commodities that have no ids would get an empty list in the answer.
    if (!ids.empty()) std::ranges::copy(ids, std::back_inserter(_changes->CommodityInstanceIds[key]));
    return ids;
}

bool Trade::TryTake(const Text& key, int quantity) {
    // The player pays for something with a video ad by watching it, which has already happened.
    if (key == CommodityKeys::VideoAd) return true;
    // A video ad never gets here, so it has no line among the adjustments.
    if (!_inventory.DebitCommodity(_userId, key, quantity, {})) return false;
    _changes->Adjustments.push_back(LineOf(key, -quantity));
    return true;
}

void Trade::Take(const Text& key, int quantity, const ErrorRow& error) {
    if (!TryTake(key, quantity)) throw CommonException(error);
}

Ref<InventoryTransactionResponse> Trade::Receipt() const {
    auto receipt = Make<InventoryTransactionResponse>();
    receipt->Adjustments = _changes;
    receipt->ExtraData = Make<InventoryExtraData>();
    return receipt;
}

Ref<Response> Trade::ToResponse() const {
    return Response::Success<InventoryTransactionResponse>(Receipt());
}

}

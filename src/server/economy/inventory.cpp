/*
 * Stores how many of each commodity a player owns, and answers requests to list or adjust them.
 * Credits and debits both end in Inventory::Add, which writes the count, moves the player's purse
 * counter, and makes the card packs or prize boxes that belong to a key. Debits check the count
 * first, since Add itself sets no lower limit. Listings refill the hearts before they read the
 * table, and the full one adds the counter, by which a client can tell whether its copy is still
 * current.
 */
#include "server/economy/inventory.h"

#include "metagame/api/records/economy_routes.h"
#include "metagame/api/records/inventory.h"
#include "metagame/api/records/settings.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/users.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "server/core/call.h"
#include "server/core/content.h"
#include "server/economy/adverts.h"
#include "server/economy/charms.h"
#include "server/economy/collections.h"
#include "server/economy/metagame.h"
#include "server/economy/prize_boxes.h"
#include "server/modes/adventures.h"
#include "server/modes/masters.h"
#include "server/players/accounts.h"

namespace Lexaro::Server {

// The counter behind PurseState.
static int64_t& PurseCounterOf(int userId) {
    // Starting from the time keeps the numbers of a new run apart from those that clients remember
    // from the last one.
    static const int64_t start = DateTime::UtcNow().Ticks();
    // A request that is undone counts, too. Then a client merely asks for its inventory once too often.
    static std::map<int, int64_t> states;
    // Leaves an existing counter alone. The reference stays valid when other players are added, as
    // a std::map doesn't move its elements.
    return states.try_emplace(userId, start).first->second;
}

int64_t PurseState(int userId) {
    return PurseCounterOf(userId);
}

OrderedMap<Text, int> Inventory::CommoditiesOf(int userId) const {
    OrderedMap<Text, int> owned;
    for (auto& row : _database.Run("SELECT key, count FROM possessions WHERE user = ?", {userId})) {
        owned.Set(row[0].As<Text>(), row[1].To<int>());
    }
    return owned;
}

int Inventory::CommodityCount(int userId, const Text& key) {
    auto rows = _database.Run("SELECT count FROM possessions WHERE user = ? AND key = ?", {userId, key});
    return rows.empty() ? 0 : rows[0][0].To<int>();
}

std::vector<Text> Inventory::Add(int userId, const Text& key, int count) {
    // Charms end here: they get no row in possessions and return no ids.
    if (GrantCharms(_database, userId, key, count)) return {};
    GrantNoAds(_database, userId, key, count);
    ++PurseCounterOf(userId);
    // SQLite adds in 64 bits, so the sum can't overflow before it is capped: 2147483647 + 5
    // becomes 2147483647 again. A count that falls to 0 keeps its row, and listings show it.
    _database.Run(
        "INSERT INTO possessions VALUES (?, ?, ?) ON CONFLICT DO UPDATE SET count = min(ifnull(count, 0) + excluded.count, ?)",
        {userId, InventoryKeyOf(key), count, MaxCount});
    // Debits come through here as well, so both functions must cope with a negative count.
    return IsCardPack(key) ? MakeCardPacks(_database, userId, key, count)
                           : MakePrizeBoxes(_database, userId, key, count);
}

bool Inventory::DebitCommodity(int userId, const Text& key, int count, const LedgerEntry&) {
    // A negative count would turn into a gift, as Add gets it with the sign reversed: -5 would add
    // 5. A count of 0 succeeds.
    if (count < 0 || CommodityCount(userId, key) < count) return false;
    Add(userId, key, -count);
    return true;
}

bool Inventory::CreditCommodity(int userId, const Text& key, int count, const LedgerEntry&) {
    Add(userId, key, count);
    return true;
}

Text Inventory::GetEquippedItem(int userId, std::string_view category) {
    const auto profile = FindProfile(_database, userId);
    return profile && profile->VanityItems ? profile->VanityItems->Items.Get(category) : nullptr;
}

// ---- Requests ----

Ref<InventoryResponse> Inventory::RefillAndList(int userId) {
    RefillHearts(_database, userId);
    auto list = Make<InventoryResponse>();
    for (auto& [key, count] : CommoditiesOf(userId)) {
        auto line = Make<UserInventoryLineItemDto>();
        line->Count = count;
        // The time of this listing, not of the last change to the count.
        line->Modified = Now();
        list->OwnedItems.Add(key, line);
    }
    return list;
}

template <class R>
static Ref<Response> GetInventory(Call& call) {
    auto list = Make<R>();
    list->OwnedItems = Inventory(call.database).RefillAndList(call.userId)->OwnedItems;
    if constexpr (std::same_as<R, LexaroInventoryResponse>) {
        list->UserMetagameObjects = MetagameObjectsOf(call.database, call.userId);
        // Read after the refill, so that possessions added by it are already counted. An earlier
        // number would make the client ask again for nothing.
        list->State = PurseState(call.userId);
    }
    return Response::Success<R>(list);
}

// Players may give things up. They get what they ask for only on a server that is set up for development.
static Ref<Response> AdjustInventory(Call& call) {
    auto request = call.Body<CommodityCreditRequest>();
    if (request->Quantity > 0 && !Settings::InventoryAdjustMayCredit()) {
        return Response::Failure(Errors::General::Unauthorized);
    }
    Inventory inventory(call.database);
    // A Quantity of -2147483648 is taken as a debit of 2147483647, while the answer repeats the
    // number that was asked for.
    if (request->Quantity < 0) {
        // The smallest int has no positive counterpart.
        const int count = -std::max(request->Quantity, -Inventory::MaxCount);
        const bool isTaken = inventory.DebitCommodity(call.userId, request->CommodityKey, count, {});
        if (!isTaken) return Response::Failure(Errors::Economy::InsufficientFunds);
    }
    // A Quantity of 0 passes both branches, changes nothing and is answered with the current list.
    if (request->Quantity > 0) inventory.Add(call.userId, request->CommodityKey, request->Quantity);

    auto line = Make<LineItemAdjustmentDto>();
    line->CommodityKey = request->CommodityKey;
    line->Quantity = request->Quantity;
    auto answer = Make<InventoryTransactionResponse>();
    answer->Inventory = inventory.RefillAndList(call.userId);
    answer->Adjustments = Make<InventoryAdjustmentDto>();
    answer->Adjustments->Adjustments.push_back(line);
    return Response::Success<InventoryTransactionResponse>(answer);
}

Routes InventoryRoutes() {
    return {
        {Api::GetInventory, GetInventory<InventoryResponse>},
        {Api::GetFullInventory, GetInventory<LexaroInventoryResponse>},
        {Api::AdjustInventory, AdjustInventory},
    };
}

}

/*
 * Lists the objects of an event that runs in rounds, finds the currency of the current round, and
 * pays it out from prize boxes. All of this rests on `masters.json`, whose calendar numbers the
 * rounds; each round picks one of the file's currencies. A generic key stands for the currency of
 * the current round until `InventoryKeyOf` replaces it with the real one. When an event is over, a
 * route sends tiles that were earned but not collected to the player's inbox.
 */
#include "server/modes/masters.h"

#include "metagame/api/records/commodities.h"
#include "metagame/api/records/inventory.h"
#include "metagame/api/records/reward_inbox.h"
#include "metagame/api/records/vanity.h"
#include "modes/api/records/arena_routes.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/prize_boxes.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/random.h"
#include "rules/board/api/constants/commodity_keys.h"
#include "server/core/content.h"
#include "server/economy/inventory.h"
#include "server/economy/metagame.h"
#include "server/economy/trade.h"
#include "server/modes/calendar.h"
#include "server/social/inbox.h"

namespace Lexaro::Server {

namespace {

struct Masters : Record {
    // The type is qualified because the member has the same name.
    Ref<Server::Calendar> Calendar;
    // By the key of the prize box: the least and the greatest amount of currency in it. A box
    // without an entry holds none.
    OrderedMap<Text, Ref<PrizeBoxLootDto>> Boxes;
    std::vector<Ref<MetagameObjectDto>> Currencies, Objects;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

RECORD(Masters, Calendar = 1, Boxes = 2, Currencies = 3, Objects = 4);

void PrepareMasters(Masters& file) {
    CheckCalendar(file);
    // `MastersObjects` lists as many rounds as there are currencies, beginning with the previous
    // one. With two, the next round would be missing.
    if (file.Currencies.size() < 3) {
        throw FormatError("Currencies: clients need the last, the current and the next");
    }
    // Tiles and sets stay active for good. Only the currencies follow the dates of the rounds.
    for (auto& object : file.Objects) {
        object->Active = true;
        object->DateEnd = DateTime::Max();
    }
    TakeTurns("masters", *file.Calendar, file.Currencies, &MetagameObjectDto::Key);
}

const Content<Masters> mastersFile{"masters.json", PrepareMasters};

}

std::vector<Ref<MetagameObjectDto>> MastersObjects() {
    auto objects = mastersFile->Objects;
    // Rounds are numbered from 0, and the first has no predecessor. With four currencies, round 7
    // gives the rounds 6 to 9, and round 0 gives 0 to 3.
    const int previous = std::max(mastersFile->Calendar->Current().Number - 1, 0);
    for (int number = previous; number < previous + std::ssize(mastersFile->Currencies); ++number) {
        const Round round = mastersFile->Calendar->RoundNumbered(number);
        // Each round gets a copy, because the dates set below must not end up in the content that
        // all requests share.
        auto& currency =
            *objects.emplace_back(Make<MetagameObjectDto>(*round.PickFrom(mastersFile->Currencies)));
        currency.Active = true;
        currency.DateStart = round.Start;
        currency.DateEnd = round.End;
    }
    return objects;
}

Text InventoryKeyOf(const Text& commodityKey) {
    // The result changes with the round. Code that needs the currency of an earlier round must
    // have kept the key from that time.
    return commodityKey == CommodityKeys::LexaroMastersCurrency
        ? mastersFile->Calendar->Current().PickFrom(mastersFile->Currencies)->Key
        : commodityKey;
}

// ---- In chests ----

void DiscloseMastersCurrency(const Text& boxKey, PrizeBoxMetadata& box) {
    const auto range = mastersFile->Boxes.Get(boxKey);
    if (!range) return;
    // The entry is copied for the same reason: the key and the chance are set only in the
    // description.
    auto& line = *box.Loot.emplace_back(Make<PrizeBoxLootDto>(*range));
    line.CommodityKey = CommodityKeys::LexaroMastersCurrency;
    // The chance is 100 percent because `GiveMastersCurrency` draws only the amount, not whether
    // there is one.
    line.SetChance(Decimal::FromDouble(100));
}

Ref<PrizeBoxContentDto> GiveMastersCurrency(Call& call, const Text& boxKey, const Text& currency) {
    const auto range = mastersFile->Boxes.Get(boxKey);
    if (!range) return nullptr;
    if (IsLocked(call.database, call.userId, "Lock.LexaroMasters")) return nullptr;
    // `Next` leaves out its upper bound, hence the 1: with a range of 5 to 8, it draws 5, 6, 7 or
    // 8.
    const int quantity = ThreadSafeRandom::Random().Next(range->Min, range->Max + 1);
    return Trade(call).Give<PrizeBoxContentDto>(
        currency.Empty() ? InventoryKeyOf(CommodityKeys::LexaroMastersCurrency) : currency, quantity);
}

// ---- After an event ----

// Tiles that the player has earned but not collected go to the inbox. The player keeps the currency for the
// next time that this set is on.
static Ref<Response> PostUncollectedTiles(Call& call) {
    const auto collectionIds = call.Body<AutoExchangeRequest>()->UpgradeableCollectionIds;
    for (auto& tile : mastersFile->Objects) {
        // A request names sets, and tiles belong to them through `ParentId`. An empty list posts
        // nothing.
        const bool isRequested = tile->MetagameObjectType == MetagameObjectType::UpgradeableTile &&
            std::ranges::count(collectionIds, tile->ParentId);
        if (!isRequested) continue;
        const bool isEarned = UpdateObjectState(call.database, call.userId, *tile)->Status ==
            MetagameObjectStatus::PENDING_COMPLETION;
        if (!isEarned) continue;
        // The id depends only on the tile, so a repeated request finds the entry that is still
        // waiting and doesn't post the tile twice.
        const Text id = Concat("masters-", tile->Id);
        if (WaitsInInbox(call.database, call.userId, id)) continue;
        // An earlier entry has expired. It must go, because the inbox takes each id only once.
        call.database.Run("DELETE FROM inbox WHERE user = ? AND id = ?", {call.userId, id});
        auto entry = InboxEntry(id, "MASTERS_INBOX_TITLE", "UnclaimedLexaroMastersTiles");
        entry.Rewards = {LineOf(tile->Key, 1)};
        PostToInbox(call.database, call.userId, entry);
    }
    return Response::Success();
}

Routes MastersRoutes() {
    return {{Api::ExchangeMastersTiles, PostUncollectedTiles}};
}

}

/*
 * Grants prize boxes, lists them for the inbox, and draws their contents when they are opened. A
 * row in prize_boxes follows a box through its life: MakePrizeBoxes inserts it without contents,
 * and OpenBox later stores the packed answer there, so null contents mean unopened. LootOf
 * supplies the tables both for the draws and for the odds that players see. DrawLoot loads and
 * saves the player's loot state around each draw. A video offer is kept in the contents of the
 * opened box until ClaimVideoPrize uses it up.
 */
#include "server/economy/prize_boxes.h"

#include "base/guid.h"
#include "base/json.h"
#include "base/numbers.h"
#include "metagame/api/records/commodities.h"
#include "metagame/api/records/costs.h"
#include "metagame/api/records/economy_routes.h"
#include "metagame/api/records/metagame_metadata.h"
#include "metagame/api/records/progression.h"
#include "metagame/api/records/reward_inbox.h"
#include "metagame/api/records/vanity.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/api/records/inventory.h"
#include "modes/api/records/leagues.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/game_day.h"
#include "rules/board/api/constants/commodity_keys.h"
#include "rules/play/api/records/game.h"
#include "rules/play/stats_events.h"
#include "sdk/ads/api/records/ads.h"
#include "server/core/content.h"
#include "server/economy/collections.h"
#include "server/economy/loot.h"
#include "server/economy/metagame.h"
#include "server/economy/trade.h"
#include "server/games/opponents.h"
#include "server/modes/leagues.h"
#include "server/modes/masters.h"
#include "server/social/inbox.h"

namespace Lexaro::Server {

namespace {

// The box for winning a match. The winner gets it with a score of LeastScore or more.
struct WinPrize : Record {
    Text Box;
    int LeastScore = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct BoxRules : Record {
    Ref<WinPrize> ForAWin;
    Text ForAVideo;  // the key of a box
    // With 0, no videos are offered, because the count in OfferVideo starts at 1.
    int VideosADay = 0;
    // The loot of each box, by the commodity key of the box.
    OrderedMap<Text, Ref<LootItem>> Boxes;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

RECORD(WinPrize, Box = 1, LeastScore = 2);
RECORD(BoxRules, ForAWin = 1, ForAVideo = 2, Boxes = 3, VideosADay = 4);

// Rejects rules that later code couldn't work with: AwardPrizeBox uses ForAWin without a null
// check. GetPossibleLoot also throws here if the tree of a box has no end.
void CheckBoxes(BoxRules& rules) {
    if (!rules.ForAWin) throw FormatError("it needs ForAWin, the box for winning a match");
    for (auto& [key, box] : rules.Boxes) {
        if (GetPossibleLoot(box).empty()) throw FormatError(Concat("Boxes.", key, ": it is always empty"));
    }
}

const Content<BoxRules> boxRules{"prize_boxes.json", CheckBoxes};

}

static Ref<LootItem> LootOf(const Text& commodityKey) {
    // The result can be null for a key that has no box, which OpenBox checks.
    auto loot = boxRules->Boxes.Get(commodityKey);
    if (AreCollectionsOn()) return loot;
    // The loaded rules are shared by all calls, so the entries are removed from a copy.
    loot = DeepCopy(loot);
    if (auto table = loot.As<MultiItemLootTable>()) {
        // Without albums, players can't open card packs, so boxes hold none.
        std::erase_if(table->Entries,
            [](auto& entry) { return IsCardPack(GetPossibleLoot(entry->Item).at(0).CommodityKey); });
    }
    return loot;
}

void DiscloseOdds(CommodityDto& commodity) {
    auto box = commodity.MetaData.As<PrizeBoxMetadata>();
    if (!box) return;
    for (auto& possible : GetPossibleLoot(LootOf(commodity.Key))) {
        auto& line = *box->Loot.emplace_back(Make<PrizeBoxLootDto>());
        line.CommodityKey = possible.CommodityKey;
        line.Min = possible.Min;
        line.Max = possible.Max;
        line.SetChance(Decimal::FromDouble(RoundEven(possible.Chance * 100, 2)));
    }
    DiscloseMastersCurrency(commodity.Key, *box);
}

// ---- Getting boxes ----

std::vector<Text> MakePrizeBoxes(Database& database, int userId, const Text& commodityKey, int count) {
    // Returns the ids of the new boxes. Other commodities give an empty list, so callers needn't
    // sort them out first. The limit is checked before anything is inserted.
    std::vector<Text> ids;
    if (!commodityKey.View().starts_with("PrizeBox.")) return ids;
    if (count > Inventory::MaxPacksAtOnce) throw InvalidArgument("Nobody gets so many prize boxes at once");
    while (std::ssize(ids) < count) {
        // The new id is added to ids within the arguments, which is what brings the loop to its
        // end. The key of the current medals is stored too, because OpenBox passes it on however
        // much later the box is opened.
        database.Run("INSERT INTO prize_boxes (id, user, key, granted, medals) VALUES (?, ?, ?, ?, ?)",
            {ids.emplace_back(Guid::New().ToString()), userId, commodityKey, Now().Ticks(),
                InventoryKeyOf(CommodityKeys::LexaroMastersCurrency)});
    }
    return ids;
}

namespace {

struct UnopenedBox {
    Text id, key;
    std::optional<DateTime> granted;  // empty for boxes from before this was stored
    Text medals;
};

// The player's unopened boxes, as they are divided among the entries of the inbox.
std::vector<std::vector<UnopenedBox>> GroupUnopenedBoxes(Database& database, int userId) {
    // Goes through the boxes from oldest to newest, so the division stays the same until a box is
    // added or opened. The id of an entry's first box serves as the id of the entry.
    std::vector<std::vector<UnopenedBox>> entries;
    OrderedMap<Text, int> lastCounts;  // the boxes in the last entry
    for (auto& row :
        database.Run(
            "SELECT id, key, granted, medals FROM prize_boxes WHERE user = ? AND contents IS NULL ORDER BY rowid",
            {userId})) {
        UnopenedBox box{row[0].As<Text>(), row[1].As<Text>(), {}, row[3].ToText()};
        if (!row[2].None()) box.granted = DateTime(row[2].To<int64_t>(), DateTimeKind::Utc);
        // The box is counted before the test, which thus asks whether the last entry could still
        // hold it. If not, a new entry starts with a count of just this box.
        ++lastCounts[box.key];
        if (entries.empty() || !FitInOneEntry(lastCounts)) {
            entries.emplace_back();
            lastCounts = {{box.key, 1}};
        }
        entries.back().push_back(std::move(box));
    }
    return entries;
}

}

std::vector<Ref<LexaroRewardInboxEntryModel>> UnopenedBoxes(Database& database, int userId) {
    std::vector<Ref<LexaroRewardInboxEntryModel>> entries;
    for (auto& boxes : GroupUnopenedBoxes(database, userId)) {
        const Text title = boxes.size() > 1 ? "INBOX_CHESTS" : "INBOX_CHEST";
        auto& entry = *entries.emplace_back(
            Make<LexaroRewardInboxEntryModel>(InboxEntry(boxes[0].id, title, "UnclaimedPrizeBoxes")));
        OrderedMap<Text, int> counts;
        for (auto& box : boxes) ++counts[box.key];
        for (auto& [key, count] : counts) entry.Rewards.push_back(LineOf(key, count));
        // The boxes are in the order of their rows, so the last is the newest. Without a stored
        // date, the entry gets neither a date nor metadata.
        const auto& newest = boxes.back();
        if (!newest.granted) continue;
        entry.Created = *newest.granted;
        // An entry can only name one kind of medals for all its boxes. If they hold medals of
        // several events, it names none.
        const bool isMixed =
            std::ranges::any_of(boxes, [&](auto& box) { return box.medals != newest.medals; });
        entry.Metadata = ToJson(Value::Map{
            {"GrantDate", entry.Created}, {"RunningEventAtGrantDate", isMixed ? Text() : newest.medals}});
    }
    return entries;
}

// Divides the boxes again in the same way as UnopenedBoxes, to find the entry that starts with
// this id. The result is empty if no entry does, for example because that box has been opened
// since. Each box gets a line of its own, which carries its id.
std::vector<Ref<GrantedRewardDto>> BoxesOfEntry(Database& database, int userId, const Text& id) {
    std::vector<Ref<GrantedRewardDto>> lines;
    for (auto& boxes : GroupUnopenedBoxes(database, userId)) {
        if (boxes[0].id != id) continue;
        for (auto& box : boxes) {
            lines.emplace_back(LineOf<GrantedRewardDto>(box.key, 1))->CommodityInstanceIds = {box.id};
        }
    }
    return lines;
}

// Three unopened boxes with 17 as the highest row give "3-17", and none give "0-0". Both numbers
// matter: if one box is opened and another granted, the count is unchanged but the highest row
// isn't.
Text VersionOfUnopenedBoxes(Database& database, int userId) {
    const auto row = database.Run(
        "SELECT count(*), ifnull(max(rowid), 0) FROM prize_boxes WHERE user = ? AND contents IS NULL",
        {userId})[0];
    return Concat(row[0].To<int>(), "-", row[1].To<int64_t>());
}

// The client isn't told the box's id. So the box waits until the player opens it in the inbox.
void AwardPrizeBox(Call& call, const GameDetailDto& game) {
    const int winner = TurnBasedGameEndEvent::WinnerOf(game);
    // Only a finished game with a winner counts, and none that an opponent known to FindOpponent
    // has won.
    if (!game.IsGameOver() || winner <= 0 || FindOpponent(winner)) return;
    const WinPrize& prize = *boxRules->ForAWin;
    auto scoredEnough = [&](auto& player) {
        return player->UserId == winner && player->Score >= prize.LeastScore;
    };
    if (std::ranges::none_of(game.Players, scoredEnough)) return;
    // RETURNING yields a row only if the game was inserted, so an empty result means that it has
    // paid its box before. This comes after the other checks, so games that earn no box aren't
    // recorded.
    const bool isAwarded =
        call.database.Run("INSERT OR IGNORE INTO awarded_games VALUES (?) RETURNING id", {game.GameId})
            .empty();
    if (isAwarded) return;

    RewardsGrantedDomainEvent granted;
    Trade(call.database, winner).Give(prize.Box, 1);
    granted.GrantedRewards = {LineOf<GrantedRewardDto>(prize.Box, 1)};
    call.push.Send(winner, granted);
}

// Marks the boxes among the prizes, so that LeagueBonus finds them when they are opened. Other
// prizes are skipped, and marking a box twice changes nothing.
void AddLeagueBonus(Database& database, const std::vector<Ref<GrantedRewardDto>>& prizes) {
    for (auto& line : prizes) {
        if (!line->CommodityKey.View().starts_with("PrizeBox.")) continue;
        for (auto& id : line->CommodityInstanceIds) {
            database.Run("INSERT OR IGNORE INTO league_boxes VALUES (?)", {id});
        }
    }
}

// The player's current league. It counts when a box is opened, not when it was won.
static Ref<LexaroLeagueTierDto> LeagueOf(Call& call) {
    LeagueTiers leagues(call.database);
    // A tier that isn't in the list gives an empty record and not null, because OpenBox uses the
    // result without a check.
    return leagues.GetAllTiers().Get(leagues.GetCurrentTier(call.userId)->Tier, Make<LexaroLeagueTierDto>());
}

// The result is used as a factor: 0.5 adds 20 to 40 XP. It is 0 for boxes that AddLeagueBonus
// hasn't marked, and if the value is missing or isn't a number.
static double LeagueBonus(Call& call, const LexaroLeagueTierDto& league, const Text& boxId) {
    if (call.database.Run("SELECT 1 FROM league_boxes WHERE id = ?", {boxId}).empty()) return 0;
    return ParseNumber<double>(league.Metadata.Get("BonusXpPercent")).value_or(0);
}

// ---- Opening boxes ----

static Ref<Response> ListUnclaimed(Call& call) {
    auto answer = Make<PrizeBoxesResponse>();
    // A box without a stored date is listed with 0 ticks, the earliest date there is.
    for (auto& row : call.database.Run(
             "SELECT id, key, ifnull(granted, 0) FROM prize_boxes WHERE user = ? AND contents IS NULL",
             {call.userId})) {
        auto& box = *answer->PrizeBoxes.emplace_back(Make<PrizeBoxDto>());
        box.Id = row[0].As<Text>();
        box.PrizeBoxTypeId = row[1].As<Text>();
        box.Date = DateTime(row[2].To<int64_t>(), DateTimeKind::Utc);
    }
    return Response::Success<PrizeBoxesResponse>(answer);
}

// The player's possessions, as loot tables need them to find what is missing. If a card takes several copies
// to complete, only the last one counts.
static OrderedMap<Text, int> CompletedPossessions(Call& call) {
    auto possessions = Inventory(call.database).CommoditiesOf(call.userId);
    for (auto& [key, count] : possessions) {
        const auto object = key.View().starts_with("Card.") ? FindMetagameObject(key) : nullptr;
        if (auto card = object ? object->Metadata.As<CardMetadata>() : nullptr) {
            // The loot tables treat a count of 0 or less as missing. If a card takes 3 copies,
            // owning 2 gives 0 and it can still be drawn, while owning 3 gives 1. The lower bound
            // keeps an AmountToComplete of 0 from raising the count.
            count -= std::max(card->AmountToComplete - 1, 0);
        }
    }
    return possessions;
}

// The rolls change the state through the context, so it is saved only after them. Possessions are
// read anew for each draw, so a second draw takes account of what was given after the first.
static std::vector<Ref<CommodityLoot>> DrawLoot(Call& call, const Ref<LootItem>& table) {
    const auto state = UnpackStoredOrNew<LootGeneratorStateDto>(
        call.database.Run("SELECT state FROM loot_states WHERE user = ?", {call.userId}));
    LootGenerationContext context{ThreadSafeRandom::Random(), *state, CompletedPossessions(call)};
    auto loot = GenerateLoot(table, context);
    call.database.Run("REPLACE INTO loot_states VALUES (?, ?)", {call.userId, Pack(*state)});
    return loot;
}

// Offers another box for watching a video. A player gets only a few of these offers a day.
static void OfferVideo(Call& call, ClaimPrizeboxDto& box) {
    // The first offer of a day inserts a row with 1, and later ones raise it. With VideosADay at
    // 3, the third offer is still made and the fourth isn't.
    const auto offerCount =
        call.database
            .Run(
                "INSERT INTO box_videos VALUES (?, ?, 1) ON CONFLICT DO UPDATE SET count = count + 1 RETURNING count",
                {call.userId, DayNumber()})[0][0]
            .To<int>();
    if (offerCount > boxRules->VideosADay) return;
    // A RewardedAdId marks an open offer. ClaimVideoPrize looks for it, and clears it.
    box.RewardedAdId = box.Id;
    auto& extraBox = *box.RewardedAdRewards.emplace_back(Make<RewardModel>());
    extraBox.CommodityKey = boxRules->ForAVideo;
    extraBox.Quantity = 1;
}

// If the box was opened before, this returns the same contents, marked as Claimed. Returns null if
// the player has no such box.
static Ref<ClaimPrizeboxDto> OpenBox(Call& call, const Text& id) {
    const auto rows = call.database.Run(
        "SELECT key, contents, medals, ifnull(granted, 0) FROM prize_boxes WHERE id = ? AND user = ?",
        {id, call.userId});
    if (rows.empty()) return nullptr;
    if (!rows[0][1].None()) {
        auto openedBox = Unpack<ClaimPrizeboxDto>(rows[0][1].As<Bytes>());
        openedBox->Claimed = true;
        return openedBox;
    }
    auto box = Make<ClaimPrizeboxDto>();
    box->Id = id;
    box->PrizeBoxTypeId = rows[0][0].As<Text>();
    box->Date = DateTime(rows[0][3].To<int64_t>(), DateTimeKind::Utc);
    const auto table = LootOf(box->PrizeBoxTypeId);
    // Checked before anything is taken or given, so a box without a table stays unopened.
    if (!table) return nullptr;

    Trade trade(call);
    trade.TryTake(box->PrizeBoxTypeId, 1);
    const auto league = LeagueOf(call);
    const double bonus = LeagueBonus(call, *league, box->Id);
    for (auto& loot : DrawLoot(call, table)) {
        // Only XP gets the league's bonus. With a bonus of 0.1, 30 XP become 33.
        const int bonusStars =
            loot->CommodityKey == CommodityKeys::XP ? RoundToInt(loot->Quantity * bonus) : 0;
        auto content = trade.Give<PrizeBoxContentDto>(loot->CommodityKey, loot->Quantity + bonusStars);
        content->Tag = loot->Metadata.Get("Rarity");
        box->Contents.push_back(content);
    }
    // Each box also yields loot from the chest of the player's league, tagged so that it can be
    // told apart.
    for (auto& loot : DrawLoot(call, LootOf(league->LeagueCardChest))) {
        box->Contents.push_back(trade.Give<PrizeBoxContentDto>(loot->CommodityKey, loot->Quantity));
        box->Contents.back()->Tags = {"LeagueCard"};
    }
    OfferVideo(call, *box);
    if (auto medals = GiveMastersCurrency(call, box->PrizeBoxTypeId, rows[0][2].ToText())) {
        box->Contents.push_back(medals);
    }
    // Marks the box as opened, and fixes what later calls return for it. It has to follow the
    // video offer and the medals, or the stored answer would lack them.
    call.database.Run("UPDATE prize_boxes SET contents = ? WHERE id = ?", {Pack(*box), box->Id});
    return box;
}

static Ref<Response> ClaimBox(Call& call) {
    const auto box = OpenBox(call, call.pathArguments[0]);
    return box ? Response::Success<ClaimPrizeboxDto>(box)
               : Response::Failure(Errors::General::EntityNotFound);
}

// Opens those of the boxes that the player has.
static Ref<Response> ClaimBoxes(Call& call) {
    static constexpr size_t MaxBoxes = 1000;
    const auto request = call.Body<ClaimPrizeBoxesRequest>();
    std::vector<Ref<PrizeBoxDto>> boxes;
    // Ids beyond the limit are ignored without an error, as are those of boxes that the player
    // doesn't have. An id that occurs twice yields the stored box the second time.
    for (auto& id : request->PrizeBoxIds | std::views::take(MaxBoxes)) {
        // This answer only has the fields of PrizeBoxDto, and not the contents.
        if (auto box = OpenBox(call, id)) boxes.push_back(Make<PrizeBoxDto>(*box));
    }
    return Response::Success<std::vector<Ref<PrizeBoxDto>>>(boxes);
}

// Gives the player the extra prize for a video, once for each opened box that came with such an offer.
static Ref<Response> ClaimVideoPrize(Call& call) {
    const auto rows =
        call.database.Run("SELECT contents FROM prize_boxes WHERE id = ? AND user = ? AND contents NOTNULL",
            {call.pathArguments[0], call.userId});
    const auto box = rows.empty() ? nullptr : Unpack<ClaimPrizeboxDto>(rows[0][0].As<Bytes>());
    // The id is empty if the box came without an offer, and also if the offer has been claimed.
    if (!box || box->RewardedAdId.Empty()) return Response::Failure(Errors::General::EntityNotFound);
    box->RewardedAdId = nullptr;
    // The offer is removed from the stored box before the prize is drawn, so a repeated request
    // finds nothing to claim.
    call.database.Run("UPDATE prize_boxes SET contents = ? WHERE id = ?", {Pack(*box), box->Id});

    auto answer = Make<RewardedAdResponse>();
    // Taken from the stored offer, so the player gets the box that was promised even if ForAVideo
    // has changed since.
    const Text extraBox = box->RewardedAdRewards.at(0)->CommodityKey;
    // The loot is given at once. No row in prize_boxes is made for the extra box, so it never
    // shows up as unopened.
    for (auto& loot : DrawLoot(call, LootOf(extraBox))) {
        answer->Rewards.push_back(Trade(call).Give<GrantedRewardDto>(loot->CommodityKey, loot->Quantity));
    }
    if (auto medals = GiveMastersCurrency(call, extraBox)) {
        answer->Rewards.push_back(LineOf<GrantedRewardDto>(medals->CommodityKey, medals->Quantity));
    }
    return Response::Success<RewardedAdResponse>(answer);
}

Routes PrizeBoxRoutes() {
    return {
        {Api::ListPrizeBoxes, ListUnclaimed},
        {Api::ClaimPrizeBox, ClaimBox},
        {Api::ClaimPrizeBoxes, ClaimBoxes},
        {Api::ClaimPrizeBoxVideo, ClaimVideoPrize},
    };
}

}

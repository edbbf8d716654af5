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

struct WinPrize : Record {
    Text Box;
    int LeastScore = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct BoxRules : Record {
    Ref<WinPrize> ForAWin;
    Text ForAVideo;  // a box
    int VideosADay = 0;
    OrderedMap<Text, Ref<LootItem>> Boxes;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

RECORD(WinPrize, Box = 1, LeastScore = 2);
RECORD(BoxRules, ForAWin = 1, ForAVideo = 2, Boxes = 3, VideosADay = 4);

const Content<BoxRules> boxRules{"prize_boxes.json"};

}

static Ref<LootItem> LootOf(const Text& commodityKey) {
    auto loot = boxRules->Boxes.Get(commodityKey);
    if (AreCollectionsOn()) return loot;
    loot = DeepCopy(loot);
    if (auto all = loot.As<MultiItemLootTable>()) {  // nobody could open a pack
        std::erase_if(all->Entries,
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

// ---- Getting one ----

std::vector<Text> MakePrizeBoxes(Database& database, int userId, const Text& commodityKey, int count) {
    std::vector<Text> ids;
    if (!commodityKey.View().starts_with("PrizeBox.")) return ids;
    if (count > 100) throw InvalidArgument("Nobody gets so many prize boxes at once");
    while (std::ssize(ids) < count) {
        database.Run("INSERT INTO prize_boxes (id, user, key, granted, medals) VALUES (?, ?, ?, ?, ?)",
            {ids.emplace_back(Guid::New().ToString()), userId, commodityKey,
                Clock::Instance()->ServerTime().Ticks(), CreditedKey(CommodityKeys::LexaroMastersCurrency)});
    }
    return ids;
}

namespace {

struct Unopened {
    Text id, key;
    std::optional<DateTime> granted;  // none: from before this was noted
    Text medals;
};

std::vector<std::vector<Unopened>> Entries(Database& database, int userId) {
    std::vector<std::vector<Unopened>> entries;
    OrderedMap<Text, int> last;  // what lies in the last of them
    for (auto& row :
        database.Run(
            "SELECT id, key, granted, medals FROM prize_boxes WHERE user = ? AND contents IS NULL ORDER BY rowid",
            {userId})) {
        Unopened box{row[0].As<Text>(), row[1].As<Text>(), {}, row[3].ToText()};
        if (!row[2].None()) box.granted = DateTime(row[2].To<int64_t>(), DateTimeKind::Utc);
        ++last[box.key];
        if (entries.empty() || !FitsAnEntry(last)) {
            entries.emplace_back();
            last = {{box.key, 1}};
        }
        entries.back().push_back(std::move(box));
    }
    return entries;
}

}

std::vector<Ref<LexaroRewardInboxEntryModel>> UnopenedBoxes(Database& database, int userId) {
    std::vector<Ref<LexaroRewardInboxEntryModel>> all;
    for (auto& boxes : Entries(database, userId)) {
        const Text title = boxes.size() > 1 ? "INBOX_CHESTS" : "INBOX_CHEST";
        auto& entry = *all.emplace_back(
            Make<LexaroRewardInboxEntryModel>(InboxEntry(boxes[0].id, title, "UnclaimedPrizeBoxes")));
        OrderedMap<Text, int> counts;
        for (auto& box : boxes) ++counts[box.key];
        for (auto& [key, count] : counts) entry.Rewards.push_back(LineOf(key, count));
        const auto& newest = boxes.back();
        if (!newest.granted) continue;
        entry.Created = *newest.granted;
        // It says of all its boxes alike which event's medals they hold: of a mixture, that they hold none.
        const bool isMixed =
            std::ranges::any_of(boxes, [&](auto& box) { return box.medals != newest.medals; });
        entry.Metadata = ToJson(Value::Map{
            {"GrantDate", entry.Created}, {"RunningEventAtGrantDate", isMixed ? Text() : newest.medals}});
    }
    return all;
}

std::vector<Ref<GrantedRewardDto>> BoxesOfEntry(Database& database, int userId, const Text& id) {
    std::vector<Ref<GrantedRewardDto>> lines;
    for (auto& boxes : Entries(database, userId)) {
        if (boxes[0].id != id) continue;
        for (auto& box : boxes) {
            lines.emplace_back(LineOf<GrantedRewardDto>(box.key, 1))->CommodityInstanceIds = {box.id};
        }
    }
    return lines;
}

Text VersionOfUnopenedBoxes(Database& database, int userId) {
    const auto row = database.Run(
        "SELECT count(*), ifnull(max(rowid), 0) FROM prize_boxes WHERE user = ? AND contents IS NULL",
        {userId})[0];
    return Concat(row[0].To<int>(), "-", row[1].To<int64_t>());
}

// Its id is not told: it waits until the player comes for it.
void AwardPrizeBox(Call& call, const GameDetailDto& game) {
    const int winner = TurnBasedGameEndEvent::WinnerOf(game);
    if (!game.IsGameOver() || winner <= 0 || FindOpponent(winner)) return;
    const WinPrize& prize = *boxRules->ForAWin;
    auto scoredEnough = [&](auto& player) {
        return player->UserId == winner && player->Score >= prize.LeastScore;
    };
    if (std::ranges::none_of(game.Players, scoredEnough)) return;
    if (call.database.Run("INSERT OR IGNORE INTO awarded_games VALUES (?) RETURNING id", {game.GameId})
            .empty()) {
        return;
    }

    RewardsGrantedDomainEvent granted;
    Trade(call.database, winner).Give(prize.Box, 1);
    granted.GrantedRewards = {LineOf<GrantedRewardDto>(prize.Box, 1)};
    call.push.Send(winner, granted);
}

void AddLeagueBonus(Database& database, const std::vector<Ref<GrantedRewardDto>>& won) {
    for (auto& line : won) {
        if (!line->CommodityKey.View().starts_with("PrizeBox.")) continue;
        for (auto& id : line->CommodityInstanceIds) {
            database.Run("INSERT OR IGNORE INTO league_boxes VALUES (?)", {id});
        }
    }
}

// The league that he is in when he opens it.
static Ref<LexaroLeagueTierDto> LeagueOf(Call& call) {
    LeagueTiers leagues(call.database);
    return leagues.GetAllTiers().Get(leagues.GetCurrentTier(call.userId)->Tier, Make<LexaroLeagueTierDto>());
}

static double LeagueBonus(Call& call, const LexaroLeagueTierDto& league, const Text& boxId) {
    if (call.database.Run("SELECT 1 FROM league_boxes WHERE id = ?", {boxId}).empty()) return 0;
    return ParseNumber<double>(league.Metadata.Get("BonusXpPercent")).value_or(0);
}

// ---- Opening it ----

static Ref<Response> ListUnclaimed(Call& call) {
    auto answer = Make<PrizeBoxesResponse>();
    for (auto& row : call.database.Run(
             "SELECT id, key FROM prize_boxes WHERE user = ? AND contents IS NULL", {call.userId})) {
        auto& box = *answer->PrizeBoxes.emplace_back(Make<PrizeBoxDto>());
        box.Id = row[0].As<Text>();
        box.PrizeBoxTypeId = row[1].As<Text>();
    }
    return Response::Success<PrizeBoxesResponse>(answer);
}

// Tables ask what he has none of. Of a card that takes several copies to complete, only the last one counts.
static OrderedMap<Text, int> WhatIsComplete(Call& call) {
    auto all = Inventory(call.database).Everything(call.userId);
    for (auto& [key, count] : all) {
        const auto object = key.View().starts_with("Card.") ? FindMetagameObject(key) : nullptr;
        if (auto card = object ? object->Metadata.As<CardMetadata>() : nullptr) {
            count -= std::max(card->AmountToComplete - 1, 0);
        }
    }
    return all;
}

static std::vector<Ref<CommodityLoot>> Draw(Call& call, const Ref<LootItem>& table) {
    const auto state = KeptOrNew<LootGeneratorStateDto>(
        call.database.Run("SELECT state FROM loot_states WHERE user = ?", {call.userId}));
    LootGenerationContext context{ThreadSafeRandom::Random(), *state, WhatIsComplete(call)};
    auto loot = GenerateLoot(table, context);
    call.database.Run("REPLACE INTO loot_states VALUES (?, ?)", {call.userId, Pack(*state)});
    return loot;
}

// One more box for a video, but not after each.
static void OfferVideo(Call& call, ClaimPrizeboxDto& box) {
    const int64_t day = Clock::Instance()->ServerTime().Ticks() / TimeSpan::PerDay;
    const auto offered =
        call.database
            .Run(
                "INSERT INTO box_videos VALUES (?, ?, 1) ON CONFLICT DO UPDATE SET count = count + 1 RETURNING count",
                {call.userId, day})[0][0]
            .To<int>();
    if (offered > boxRules->VideosADay) return;
    box.RewardedAdId = box.Id;
    auto& extra = *box.RewardedAdRewards.emplace_back(Make<RewardModel>());
    extra.CommodityKey = boxRules->ForAVideo;
    extra.Quantity = 1;
}

// Who asks again is told what it held, and that it is Claimed. Null: he has no such box.
static Ref<ClaimPrizeboxDto> OpenBox(Call& call, const Text& id) {
    const auto rows = call.database.Run(
        "SELECT key, contents, medals FROM prize_boxes WHERE id = ? AND user = ?", {id, call.userId});
    if (rows.empty()) return nullptr;
    if (!rows[0][1].None()) {
        auto before = Unpack<ClaimPrizeboxDto>(rows[0][1].As<Bytes>());
        before->Claimed = true;
        return before;
    }
    auto box = Make<ClaimPrizeboxDto>();
    box->Id = id;
    box->PrizeBoxTypeId = rows[0][0].As<Text>();
    const auto table = LootOf(box->PrizeBoxTypeId);
    if (!table) return nullptr;

    Trade trade(call);
    trade.TryTake(box->PrizeBoxTypeId, 1);
    const auto league = LeagueOf(call);
    const double bonus = LeagueBonus(call, *league, box->Id);
    for (auto& loot : Draw(call, table)) {
        const int more = loot->CommodityKey == CommodityKeys::XP ? RoundToInt(loot->Quantity * bonus) : 0;
        auto content = trade.Give<PrizeBoxContentDto>(loot->CommodityKey, loot->Quantity + more);
        content->Tag = loot->Metadata.Get("Rarity");
        box->Contents.push_back(content);
    }
    for (auto& loot : Draw(call, LootOf(league->LeagueCardChest))) {
        box->Contents.push_back(trade.Give<PrizeBoxContentDto>(loot->CommodityKey, loot->Quantity));
        box->Contents.back()->Tags = {"LeagueCard"};
    }
    OfferVideo(call, *box);
    if (auto medals = GiveMastersCurrency(call, box->PrizeBoxTypeId, rows[0][2].ToText())) {
        box->Contents.push_back(medals);
    }
    call.database.Run("UPDATE prize_boxes SET contents = ? WHERE id = ?", {Pack(*box), box->Id});
    return box;
}

static Ref<Response> Claim(Call& call) {
    const auto box = OpenBox(call, call.names[0]);
    return box ? Response::Success<ClaimPrizeboxDto>(box)
               : Response::Failure(Errors::General::EntityNotFound);
}

// Those that he has.
static Ref<Response> ClaimSeveral(Call& call) {
    const auto request = call.Body<ClaimPrizeBoxesRequest>();
    std::vector<Ref<PrizeBoxDto>> boxes;
    for (auto& id : request->PrizeBoxIds) {
        // no more than that travels in this list
        if (auto box = OpenBox(call, id)) boxes.push_back(Make<PrizeBoxDto>(*box));
    }
    return Response::Success<std::vector<Ref<PrizeBoxDto>>>(boxes);
}

// Once for each box that he has opened.
static Ref<Response> ClaimVideo(Call& call) {
    const auto rows =
        call.database.Run("SELECT contents FROM prize_boxes WHERE id = ? AND user = ? AND contents NOTNULL",
            {call.names[0], call.userId});
    const auto box = rows.empty() ? nullptr : Unpack<ClaimPrizeboxDto>(rows[0][0].As<Bytes>());
    if (!box || box->RewardedAdId.Empty()) return Response::Failure(Errors::General::EntityNotFound);
    box->RewardedAdId = nullptr;
    call.database.Run("UPDATE prize_boxes SET contents = ? WHERE id = ?", {Pack(*box), box->Id});

    auto answer = Make<RewardedAdResponse>();
    const Text extra = box->RewardedAdRewards.at(0)->CommodityKey;
    for (auto& loot : Draw(call, LootOf(extra))) {
        answer->Rewards.push_back(Trade(call).Give<GrantedRewardDto>(loot->CommodityKey, loot->Quantity));
    }
    if (auto medals = GiveMastersCurrency(call, extra)) {
        answer->Rewards.push_back(LineOf<GrantedRewardDto>(medals->CommodityKey, medals->Quantity));
    }
    return Response::Success<RewardedAdResponse>(answer);
}

Routes PrizeBoxRoutes() {
    return {
        {Api::ListPrizeBoxes, ListUnclaimed},
        {Api::ClaimPrizeBox, Claim},
        {Api::ClaimPrizeBoxes, ClaimSeveral},
        {Api::ClaimPrizeBoxVideo, ClaimVideo},
    };
}

}

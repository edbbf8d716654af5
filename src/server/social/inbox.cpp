#include "server/social/inbox.h"

#include "metagame/api/records/inbox_routes.h"
#include "metagame/api/records/reward_inbox.h"
#include "platform/foundation/api/records/community_events.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "rules/board/mode_rules.h"
#include "rules/play/api/records/game.h"
#include "server/core/content.h"
#include "server/core/world_clock.h"
#include "server/economy/charms.h"
#include "server/economy/collections.h"
#include "server/economy/metagame.h"
#include "server/economy/prize_boxes.h"
#include "server/economy/quests.h"
#include "server/economy/trade.h"
#include "server/modes/arenas.h"
#include "server/modes/calendar.h"
#include "server/modes/daily_puzzle.h"
#include "server/players/accounts.h"
#include "social/api/records/settings.h"

namespace Lexaro::Server {

namespace {

using Entry = LexaroRewardInboxEntryModel;

struct InboxRules : Record {
    int KeptForDays = 0;
    std::vector<Ref<Entry>> Gifts;
    int TicketsADay = 0, TicketsFromLevel = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

RECORD(InboxRules, KeptForDays = 1, Gifts = 2, TicketsADay = 3, TicketsFromLevel = 4);

const Content<InboxRules> inboxRules{"inbox.json"};

Text KindOf(const Entry& entry) {
    return entry.ItemType ? entry.ItemType->InternalValue : nullptr;
}

// Packs never do: they were his before.
bool HasExpired(const Entry& entry) {
    return KindOf(entry) != "UnclaimedCardPacks" && *entry.Expiration <= Clock::Instance()->ServerTime();
}

// ---- What lies together ----

using Heap = std::vector<Ref<Entry>>;

// None for what tells of somebody or of a result: that stands alone. So do cards among other prizes: until albums open to a
// player, he isn't shown them.
Text TitleOfSeveral(const Entry& entry) {
    static constexpr std::pair<std::string_view, const char*> titles[] = {
        {"ChallengeCompleted", "INBOX_PRIZES"},
        {"ChallengeMilestoneCompleted", "INBOX_PRIZES"},
        {"DailyPointsChest", "INBOX_PRIZES"},
        {"UnclaimedPrizeBoxes", "INBOX_PRIZES"},
        {"MatchOfTheDayIncentive", "INBOX_MATCHES"},
        {"GameRoomMatchOfTheDay", "INBOX_MATCHES"},
        {"Ladder", "INBOX_MATCHES"},
        {"Adventure", "INBOX_MATCHES"},
        {"Showdown", "INBOX_MATCHES"},
        {"UnclaimedCardPacks", "COLLECTIONS_PACKS"},
        {"DailyPuzzleCalendar", "PUZZLE_INBOX"},
    };
    const Text kind = KindOf(entry);
    if (kind != "UnclaimedCardPacks" && std::ranges::any_of(entry.Rewards, [](auto& line) {
            return line->CommodityKey.View().starts_with("CardPack.");
        })) {
        return nullptr;
    }
    const auto found = std::ranges::find(titles, kind.View(), [](auto& row) { return row.first; });
    return found == std::end(titles) ? nullptr : found->second;
}

OrderedMap<Text, int> PrizesIn(const Heap& heap) {
    OrderedMap<Text, int> prizes;
    for (auto& entry : heap) {
        for (auto& line : entry->Rewards) prizes[line->CommodityKey] += line->Quantity;
    }
    return prizes;
}

bool TakesMore(const Heap& heap, const Ref<Entry>& entry) {
    const Text title = TitleOfSeveral(*entry);
    if (title.Empty() || TitleOfSeveral(*heap.back()) != title ||
        KindOf(*heap.back()) == "UnclaimedPrizeBoxes") {
        return false;
    }
    auto prizes = PrizesIn(heap);
    for (auto& [key, quantity] : PrizesIn({entry})) prizes[key] += quantity;
    return FitsAnEntry(prizes);
}

// All that waits for the player, as he sees it: what is claimed together is one entry.
std::vector<Heap> Waiting(Database& database, int userId) {
    std::vector<Heap> heaps;
    std::vector<size_t> open;  // which of them may take more: of thousands most stand alone
    auto add = [&](Ref<Entry> entry) {
        if (!TitleOfSeveral(*entry).Empty()) {
            const auto heap =
                std::ranges::find_if(open, [&](size_t i) { return TakesMore(heaps[i], entry); });
            if (heap != open.end()) return heaps[*heap].push_back(std::move(entry));
            open.push_back(heaps.size());
        }
        heaps.emplace_back().push_back(std::move(entry));
    };
    for (auto& row :
        database.Run("SELECT entry FROM inbox WHERE user = ? AND NOT claimed ORDER BY number", {userId})) {
        const auto entry = UnpackKept<Entry>(row[0]);
        if (!entry || HasExpired(*entry)) continue;
        // clients leave out what they don't know
        for (auto& line : entry->Rewards) line->CommodityKey = KeyOfToday(line->CommodityKey);
        add(entry);
    }
    for (auto& chests : UnopenedBoxes(database, userId)) add(chests);  // a few each
    return heaps;
}

Ref<Entry> AsOne(const Heap& heap) {
    if (heap.size() == 1) return heap[0];
    const auto all = DeepCopy(heap[0]);
    const bool isMixed = std::ranges::any_of(heap, [&](auto& entry) { return entry->Title != all->Title; });
    if (isMixed || KindOf(*all) == "UnclaimedCardPacks") {  // else it is the same quest's, of several days
        all->Title = TitleOfSeveral(*all);
        all->StyleId = nullptr;
    }
    // which would name one room for all
    if (KindOf(*all) == "GameRoomMatchOfTheDay") all->ItemType = nullptr;
    all->Metadata = heap.back()->Metadata;  // the chests', if there are any
    all->Rewards.clear();
    for (auto& [key, quantity] : PrizesIn(heap)) all->Rewards.push_back(LineOf(key, quantity));
    return all;
}

}

LexaroRewardInboxEntryModel InboxEntry(Text rewardId, Text title, Text kind) {
    LexaroRewardInboxEntryModel entry;
    entry.RewardId = std::move(rewardId);
    entry.Title = std::move(title);
    entry.ItemType = Make<RewardInboxItemTypeV2>();
    entry.ItemType->InternalValue = std::move(kind);
    return entry;
}

void PostToInbox(Database& database, int userId, Entry entry) {
    const auto clock = Clock::Instance().As<WorldClock>();
    entry.Created = Clock::Instance()->ServerTime();
    // By a date of months ago it would be over before he has seen it: so it never ends.
    entry.Expiration =
        !clock || clock->IsSure() ? entry.Created.AddDays(inboxRules->KeptForDays) : DateTime::Max();
    database.Run("INSERT OR IGNORE INTO inbox (user, id, entry) VALUES (?, ?, ?)",
        {userId, entry.RewardId, Pack(entry)});
}

void PostToInbox(Database& database, int userId, const Entry& entry, const OrderedMap<Text, int>& prizes) {
    std::vector<OrderedMap<Text, int>> parts(1);
    for (auto& [key, quantity] : prizes) {
        auto more = parts.back();
        more[key] = quantity;
        if (FitsAnEntry(more) || parts.back().Empty()) {
            parts.back() = more;
        } else {
            parts.push_back({{key, quantity}});
        }
    }
    for (int number = 0; auto& part : parts) {
        auto next = entry;
        if (++number > 1) next.RewardId = Concat(entry.RewardId, '-', number);
        for (auto& [key, quantity] : part) next.Rewards.push_back(LineOf(key, quantity));
        PostToInbox(database, userId, std::move(next));
    }
}

bool WithdrawFromInbox(Database& database, int userId, const Text& rewardId) {
    return !database
                .Run("UPDATE inbox SET claimed = 1 WHERE user = ? AND id = ? AND NOT claimed RETURNING id",
                    {userId, rewardId})
                .empty();
}

void MoveLetters(Database& database, DateTime since, TimeSpan by) {
    for (int64_t number = std::numeric_limits<int64_t>::max();;) {
        const auto next = database.Run(
            "SELECT number, entry FROM inbox WHERE number < ? AND NOT claimed ORDER BY number DESC LIMIT 1",
            {number});
        if (next.empty()) return;
        number = next[0][0].To<int64_t>();
        const auto entry = UnpackKept<Entry>(next[0][1]);
        if (!entry) continue;
        if (entry->Created < since - by) return;
        entry->Created = entry->Created + by;
        if (*entry->Expiration < DateTime::Max()) entry->Expiration = *entry->Expiration + by;
        database.Run("UPDATE inbox SET entry = ? WHERE number = ?", {Pack(*entry), number});
    }
}

bool WaitsInInbox(Database& database, int userId, const Text& rewardId) {
    const auto rows =
        database.Run("SELECT entry FROM inbox WHERE user = ? AND id = ? AND NOT claimed", {userId, rewardId});
    const auto entry = rows.empty() ? nullptr : UnpackKept<Entry>(rows[0][0]);
    return entry && !HasExpired(*entry);
}

bool FitsAnEntry(const OrderedMap<Text, int>& prizes) {
    constexpr int mostKinds = 4, mostChests = 5;
    int kinds = 0, chests = 0, packs = 0;
    for (auto& [key, quantity] : prizes) {
        if (key.View().starts_with("PrizeBox.")) chests += quantity;
        if (IsCardPack(key)) {
            packs += quantity;
        } else {
            ++kinds;
        }
    }
    kinds += packs > 0;  // all of them are one line
    return kinds <= mostKinds && chests <= mostChests && packs <= Settings::ClaimInboxCardPacksLimit();
}

static Ref<Response> ListUnclaimed(Call& call) {
    SettleArenas(call);
    for (auto& gift : inboxRules->Gifts) PostToInbox(call.database, call.userId, *gift);
    PostUncollectedPrizes(call.database, call.userId);
    PostPuzzleRewards(call);

    auto answer = Make<LexaroUnclaimedRewardsResponse>();
    const bool hasAlbums = !ModeRules::IsStreamline(FindBrief(call.database, call.userId)->DefaultGameMode) &&
        !IsLocked(call.database, call.userId, "Lock.Meta");
    size_t count = 0;
    for (auto& heap : Waiting(call.database, call.userId)) {
        auto& entry = *answer->UnclaimedRewards.emplace_back(AsOne(heap));
        // Clients without albums, in the plain game or not yet, leave out an entry with cards. They come with its other prizes, and wait.
        auto isCards = [](auto& line) { return IsCardPack(line->CommodityKey); };
        if (!hasAlbums && !std::ranges::all_of(entry.Rewards, isCards)) std::erase_if(entry.Rewards, isCards);
        for (auto& one : heap) count += 1 + one->Rewards.size();
    }
    // Whatever comes or goes changes one of them, also trophies that a league takes from an entry, and cards once there are albums.
    const int newest = call.database
                           .Run("SELECT ifnull(max(number), 0) FROM inbox WHERE user = ? AND NOT claimed",
                               {call.userId})[0][0]
                           .To<int>();
    answer->Version = Concat(newest, "-", count, "-", VersionOfUnopenedBoxes(call.database, call.userId));
    return Response::Success<LexaroUnclaimedRewardsResponse>(answer);
}

static void Give(Call& call, const Entry& entry, std::vector<Ref<GrantedRewardDto>>& granted) {
    // his already: he opens them now
    if (const auto chests = BoxesOfEntry(call.database, call.userId, entry.RewardId); !chests.empty()) {
        for (auto& chest : chests) {
            auto isSame = [&](auto& line) {
                return std::ranges::count(line->CommodityInstanceIds, chest->CommodityInstanceIds[0]) > 0;
            };
            // else it has just come as a prize
            if (std::ranges::none_of(granted, isSame)) granted.push_back(chest);
        }
        return;
    }
    WithdrawFromInbox(call.database, call.userId, entry.RewardId);
    Trade trade(call);
    const auto before = std::ssize(granted);
    for (auto& line : entry.Rewards) {
        granted.push_back(trade.Give<GrantedRewardDto>(line->CommodityKey, line->Quantity));
    }
    const Text kind = KindOf(entry);
    if (kind == "LeagueReward" || kind == "SitAndGo") {
        AddLeagueBonus(call.database, {granted.begin() + before, granted.end()});
    }
}

// Grants these, with all that lies together with them. Answers which of the ids could be had.
static std::vector<Text> Grant(
    Call& call, const OrderedSet<Text>& ids, std::vector<Ref<GrantedRewardDto>>& granted) {
    std::vector<Text> had;
    for (auto& heap : Waiting(call.database, call.userId)) {
        const size_t before = had.size();
        for (auto& entry : heap) {
            if (ids.Contains(entry->RewardId)) had.push_back(entry->RewardId);
        }
        if (had.size() == before) continue;
        for (auto& entry : heap) Give(call, *entry, granted);
    }
    return had;
}

static Ref<Response> Claim(Call& call) {
    auto answer = Make<ClaimRewardResponse>();
    answer->RewardId = call.names[0];
    if (!Grant(call, {answer->RewardId}, answer->RewardsReceived).empty()) {
        return Response::Success<ClaimRewardResponse>(answer);
    }
    const auto claimed = call.database.Run(
        "SELECT 1 FROM inbox WHERE user = ? AND id = ? AND claimed", {call.userId, answer->RewardId});
    return Response::Failure(claimed.empty() ? Errors::Inbox::InboxMessageNotFound
                                             : Errors::Inbox::InboxMessageRewardsAlreadyClaimed);
}

static Ref<Response> ClaimSeveral(Call& call) {
    const auto request = call.Body<ClaimMultipleRewardsRequest>();
    auto answer = Make<ClaimMultipleRewardsResponse>();
    answer->RewardIds =
        Grant(call, {request->InboxIds.begin(), request->InboxIds.end()}, answer->RewardsReceived);
    return Response::Success<ClaimMultipleRewardsResponse>(answer);
}

// ---- Tickets that are put aside each day ----

static Text TodaysTickets() {
    return Concat("tickets-", Clock::Instance()->ServerTime().Format("yyyy-MM-dd"));
}

static int TicketsAside(Call& call) {
    if (FindProfile(call.database, call.userId)->Level < inboxRules->TicketsFromLevel) return 0;
    return call.database.Run("SELECT 1 FROM inbox WHERE user = ? AND id = ?", {call.userId, TodaysTickets()})
               .empty()
        ? inboxRules->TicketsADay
        : 0;
}

static Ref<Response> ListTickets(Call& call) {
    auto answer = Make<LexaroRewardInboxSubscriberTicketsResponse>();
    answer->Reward = Make<Prize>();
    answer->Reward->CommodityKey = "Tickets";
    answer->Reward->Quantity = TicketsAside(call);
    return Response::Success<LexaroRewardInboxSubscriberTicketsResponse>(answer);
}

static Ref<Response> ClaimTickets(Call& call) {
    auto answer = Make<LexaroRewardInboxSubscriberTicketRedeemResponse>();
    if (const int tickets = TicketsAside(call); tickets > 0) {
        call.database.Run("INSERT INTO inbox (user, id, claimed, entry) VALUES (?, ?, 1, ?)",
            {call.userId, TodaysTickets(), Pack(Entry())});
        answer->Rewards.push_back(Trade(call).Give<GrantedLineItemAdjustmentDto>("Tickets", tickets));
    }
    return Response::Success<LexaroRewardInboxSubscriberTicketRedeemResponse>(answer);
}

Routes InboxRoutes() {
    return {
        {Api::ListInbox, ListUnclaimed},
        {Api::ListInboxSince, ListUnclaimed},
        {Api::ClaimInboxItem, Claim},
        {Api::ClaimInboxItems, ClaimSeveral},
        {Api::ListSubscriberTickets, ListTickets},
        {Api::ClaimSubscriberTickets, ClaimTickets},
    };
}

}

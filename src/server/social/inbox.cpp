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

// Card packs never expire, because the player owned them before they came to the inbox.
bool HasExpired(const Entry& entry) {
    return KindOf(entry) != "UnclaimedCardPacks" && *entry.Expiration <= Clock::Instance()->ServerTime();
}

// ---- Entries that are shown as one ----

// Entries that the player sees and claims as one.
using Heap = std::vector<Ref<Entry>>;

// The title for several entries of this kind. It is empty for entries that are always shown alone, because
// they are about a person or a result. So are entries with card packs among other prizes: the packs are
// hidden until albums are open to the player.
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
    auto isCardPack = [](auto& line) { return line->CommodityKey.View().starts_with("CardPack."); };
    if (kind != "UnclaimedCardPacks" && std::ranges::any_of(entry.Rewards, isCardPack)) return nullptr;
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

// Whether the entry can be added to the heap.
bool TakesMore(const Heap& heap, const Ref<Entry>& entry) {
    const Text title = TitleOfSeveral(*entry);
    if (title.Empty() || TitleOfSeveral(*heap.back()) != title) return false;
    // An entry with chests is always the last in its heap. AsOne() uses its metadata.
    if (KindOf(*heap.back()) == "UnclaimedPrizeBoxes") return false;
    auto prizes = PrizesIn(heap);
    for (auto& [key, quantity] : PrizesIn({entry})) prizes[key] += quantity;
    return FitsAnEntry(prizes);
}

// All entries that wait for the player, grouped as the player sees them.
std::vector<Heap> Waiting(Database& database, int userId) {
    std::vector<Heap> heaps;
    // The indexes of heaps that may take more entries. Most entries are always alone in their heap, and there
    // can be thousands of them, so they aren't searched.
    std::vector<size_t> open;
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
        // Clients skip prizes with unknown keys, so keys from before an update are replaced.
        for (auto& line : entry->Rewards) line->CommodityKey = KeyOfToday(line->CommodityKey);
        add(entry);
    }
    for (auto& chests : UnopenedBoxes(database, userId)) add(chests);
    return heaps;
}

// The entry that clients show for the heap.
Ref<Entry> AsOne(const Heap& heap) {
    if (heap.size() == 1) return heap[0];
    const auto all = DeepCopy(heap[0]);
    const bool isMixed = std::ranges::any_of(heap, [&](auto& entry) { return entry->Title != all->Title; });
    // Entries with the same title come from one quest on several days. They keep its title and style.
    if (isMixed || KindOf(*all) == "UnclaimedCardPacks") {
        all->Title = TitleOfSeveral(*all);
        all->StyleId = nullptr;
    }
    // With this type, clients would show the name of one room for matches in several rooms.
    if (KindOf(*all) == "GameRoomMatchOfTheDay") all->ItemType = nullptr;
    // If there are chests, they are in the last entry, and clients need its metadata.
    all->Metadata = heap.back()->Metadata;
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
    // A date that isn't sure may be months behind. An entry that expires by such a date could be gone before
    // the player has seen it, so it never expires.
    const bool isDateSure = !clock || clock->IsSure();
    entry.Expiration = isDateSure ? entry.Created.AddDays(inboxRules->KeptForDays) : DateTime::Max();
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
        ++number;
        if (number > 1) next.RewardId = Concat(entry.RewardId, '-', number);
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

// Begins with the newest entry, and ends at the first one from before `since`.
void MoveLetters(Database& database, DateTime since, TimeSpan by) {
    for (int64_t number = std::numeric_limits<int64_t>::max();;) {
        const auto next = database.Run(
            "SELECT number, entry FROM inbox WHERE number < ? AND NOT claimed ORDER BY number DESC LIMIT 1",
            {number});
        if (next.empty()) return;
        number = next[0][0].To<int64_t>();
        const auto entry = UnpackKept<Entry>(next[0][1]);
        if (!entry) continue;
        // `since` has been corrected already, but the date of the entry hasn't.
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
    if (packs > 0) ++kinds;  // all packs are shown in one line
    return kinds <= mostKinds && chests <= mostChests && packs <= Settings::ClaimInboxCardPacksLimit();
}

static Ref<Response> ListUnclaimed(Call& call) {
    // Whatever is due comes to the inbox first.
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
        // Clients without albums hide entries that have card packs. So card packs among other prizes aren't
        // listed. The player gets them together with the other prizes, and can open them later.
        auto isCards = [](auto& line) { return IsCardPack(line->CommodityKey); };
        if (!hasAlbums && !std::ranges::all_of(entry.Rewards, isCards)) std::erase_if(entry.Rewards, isCards);
        for (auto& one : heap) count += 1 + one->Rewards.size();
    }
    // Together, these change with every change to the list. That includes trophies that a league removes from
    // an entry, and card packs that are listed once the player has albums.
    const int newest = call.database
                           .Run("SELECT ifnull(max(number), 0) FROM inbox WHERE user = ? AND NOT claimed",
                               {call.userId})[0][0]
                           .To<int>();
    answer->Version = Concat(newest, "-", count, "-", VersionOfUnopenedBoxes(call.database, call.userId));
    return Response::Success<LexaroUnclaimedRewardsResponse>(answer);
}

static void Give(Call& call, const Entry& entry, std::vector<Ref<GrantedRewardDto>>& granted) {
    // The player owns these chests already. The answer lists them, so that the client opens them now.
    if (const auto chests = BoxesOfEntry(call.database, call.userId, entry.RewardId); !chests.empty()) {
        for (auto& chest : chests) {
            auto isSame = [&](auto& line) {
                return std::ranges::count(line->CommodityInstanceIds, chest->CommodityInstanceIds[0]) > 0;
            };
            // A chest that another entry has just granted is in the list already.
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

// Gives the player these entries, and those that are shown as one with them. Returns the ids that were still
// waiting to be claimed.
static std::vector<Text> Grant(
    Call& call, const OrderedSet<Text>& ids, std::vector<Ref<GrantedRewardDto>>& granted) {
    std::vector<Text> claimed;
    for (auto& heap : Waiting(call.database, call.userId)) {
        const size_t before = claimed.size();
        for (auto& entry : heap) {
            if (ids.Contains(entry->RewardId)) claimed.push_back(entry->RewardId);
        }
        if (claimed.size() == before) continue;
        for (auto& entry : heap) Give(call, *entry, granted);
    }
    return claimed;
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

// ---- Daily tickets ----

static Text TodaysTickets() {
    return Concat("tickets-", Clock::Instance()->ServerTime().Format("yyyy-MM-dd"));
}

// How many tickets the player can still claim today.
static int TicketsAside(Call& call) {
    if (FindProfile(call.database, call.userId)->Level < inboxRules->TicketsFromLevel) return 0;
    const auto claims =
        call.database.Run("SELECT 1 FROM inbox WHERE user = ? AND id = ?", {call.userId, TodaysTickets()});
    return claims.empty() ? inboxRules->TicketsADay : 0;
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
        // An empty entry marks today's tickets as claimed.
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

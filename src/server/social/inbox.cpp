#include "server/social/inbox.h"

#include "metagame/api/records/inbox_routes.h"
#include "metagame/api/records/reward_inbox.h"
#include "platform/foundation/api/records/community_events.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/game_day.h"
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
using EntryGroup = std::vector<Ref<Entry>>;

// The title for several entries of this kind. It is empty for entries that are always shown alone, because
// they are about a person or a result. So are entries with card packs among other prizes: the packs are
// hidden until albums are open to the player.
Text GroupTitleOf(const Entry& entry) {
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

OrderedMap<Text, int> PrizesIn(const EntryGroup& group) {
    OrderedMap<Text, int> prizes;
    for (auto& entry : group) {
        for (auto& line : entry->Rewards) prizes[line->CommodityKey] += line->Quantity;
    }
    return prizes;
}

// Whether the entry can be added to the group.
bool CanAddTo(const EntryGroup& group, const Ref<Entry>& entry) {
    const Text title = GroupTitleOf(*entry);
    if (title.Empty() || GroupTitleOf(*group.back()) != title) return false;
    // An entry with chests is always the last in its group. MergeGroup() uses its metadata.
    if (KindOf(*group.back()) == "UnclaimedPrizeBoxes") return false;
    auto prizes = PrizesIn(group);
    for (auto& [key, quantity] : PrizesIn({entry})) prizes[key] += quantity;
    return FitInOneEntry(prizes);
}

// All entries that wait for the player, grouped as the player sees them.
std::vector<EntryGroup> FindWaitingGroups(Database& database, int userId) {
    std::vector<EntryGroup> groups;
    // The indexes of groups that may take more entries. Most entries are always alone in their group, and
    // there can be thousands of them, so they aren't searched.
    std::vector<size_t> openGroups;
    auto add = [&](Ref<Entry> entry) {
        if (!GroupTitleOf(*entry).Empty()) {
            const auto openGroup =
                std::ranges::find_if(openGroups, [&](size_t i) { return CanAddTo(groups[i], entry); });
            if (openGroup != openGroups.end()) return groups[*openGroup].push_back(std::move(entry));
            openGroups.push_back(groups.size());
        }
        groups.emplace_back().push_back(std::move(entry));
    };
    for (auto& row :
        database.Run("SELECT entry FROM inbox WHERE user = ? AND NOT claimed ORDER BY number", {userId})) {
        const auto entry = UnpackStored<Entry>(row[0]);
        if (!entry || HasExpired(*entry)) continue;
        // Clients skip prizes with unknown keys, so keys from before an update are replaced.
        for (auto& line : entry->Rewards) line->CommodityKey = CurrentKeyOf(line->CommodityKey);
        add(entry);
    }
    for (auto& chests : UnopenedBoxes(database, userId)) add(chests);
    return groups;
}

// The entry that clients show for the group.
Ref<Entry> MergeGroup(const EntryGroup& group) {
    if (group.size() == 1) return group[0];
    const auto merged = DeepCopy(group[0]);
    const bool isMixed =
        std::ranges::any_of(group, [&](auto& entry) { return entry->Title != merged->Title; });
    // Entries with the same title come from one quest on several days. They keep its title and style.
    if (isMixed || KindOf(*merged) == "UnclaimedCardPacks") {
        merged->Title = GroupTitleOf(*merged);
        merged->StyleId = nullptr;
    }
    // With this type, clients would show the name of one room for matches in several rooms.
    if (KindOf(*merged) == "GameRoomMatchOfTheDay") merged->ItemType = nullptr;
    // If there are chests, they are in the last entry, and clients need its metadata.
    merged->Metadata = group.back()->Metadata;
    merged->Rewards.clear();
    for (auto& [key, quantity] : PrizesIn(group)) merged->Rewards.push_back(LineOf(key, quantity));
    return merged;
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
    const bool isDateSure = !clock || clock->IsDateReliable();
    entry.Expiration = isDateSure ? entry.Created.AddDays(inboxRules->KeptForDays) : DateTime::Max();
    database.Run("INSERT OR IGNORE INTO inbox (user, id, entry) VALUES (?, ?, ?)",
        {userId, entry.RewardId, Pack(entry)});
}

void PostToInbox(Database& database, int userId, const Entry& entry, const OrderedMap<Text, int>& prizes) {
    std::vector<OrderedMap<Text, int>> bundles(1);
    for (auto& [key, quantity] : prizes) {
        auto largerBundle = bundles.back();
        largerBundle[key] = quantity;
        if (FitInOneEntry(largerBundle) || bundles.back().Empty()) {
            bundles.back() = largerBundle;
        } else {
            bundles.push_back({{key, quantity}});
        }
    }
    for (int number = 0; auto& bundle : bundles) {
        auto partialEntry = entry;
        ++number;
        if (number > 1) partialEntry.RewardId = Concat(entry.RewardId, '-', number);
        for (auto& [key, quantity] : bundle) partialEntry.Rewards.push_back(LineOf(key, quantity));
        PostToInbox(database, userId, std::move(partialEntry));
    }
}

bool WithdrawFromInbox(Database& database, int userId, const Text& rewardId) {
    return !database
                .Run("UPDATE inbox SET claimed = 1 WHERE user = ? AND id = ? AND NOT claimed RETURNING id",
                    {userId, rewardId})
                .empty();
}

// Begins with the newest entry, and ends at the first one from before `since`.
void MoveInboxDates(Database& database, DateTime since, TimeSpan by) {
    for (int64_t number = std::numeric_limits<int64_t>::max();;) {
        const auto rows = database.Run(
            "SELECT number, entry FROM inbox WHERE number < ? AND NOT claimed ORDER BY number DESC LIMIT 1",
            {number});
        if (rows.empty()) return;
        number = rows[0][0].To<int64_t>();
        const auto entry = UnpackStored<Entry>(rows[0][1]);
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
    const auto entry = rows.empty() ? nullptr : UnpackStored<Entry>(rows[0][0]);
    return entry && !HasExpired(*entry);
}

bool FitInOneEntry(const OrderedMap<Text, int>& prizes) {
    constexpr int maxKinds = 4, maxChests = 5;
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
    return kinds <= maxKinds && chests <= maxChests && packs <= Settings::ClaimInboxCardPacksLimit();
}

static Ref<Response> ListUnclaimed(Call& call) {
    // Whatever is due comes to the inbox first.
    SettleArenas(call);
    for (auto& gift : inboxRules->Gifts) PostToInbox(call.database, call.userId, *gift);
    PostUncollectedPrizes(call.database, call.userId);
    PostPuzzleRewards(call);

    auto answer = Make<LexaroUnclaimedRewardsResponse>();
    const bool hasAlbums =
        !ModeRules::IsStreamline(FindBriefProfile(call.database, call.userId)->DefaultGameMode) &&
        !IsLocked(call.database, call.userId, "Lock.Meta");
    size_t count = 0;
    for (auto& group : FindWaitingGroups(call.database, call.userId)) {
        auto& entry = *answer->UnclaimedRewards.emplace_back(MergeGroup(group));
        // Clients without albums hide entries that have card packs. So card packs among other prizes aren't
        // listed. The player gets them together with the other prizes, and can open them later.
        auto isCards = [](auto& line) { return IsCardPack(line->CommodityKey); };
        if (!hasAlbums && !std::ranges::all_of(entry.Rewards, isCards)) std::erase_if(entry.Rewards, isCards);
        for (auto& waitingEntry : group) count += 1 + waitingEntry->Rewards.size();
    }
    // Together, these change with every change to the list. That includes trophies that a league removes from
    // an entry, and card packs that are listed once the player has albums.
    const int newestNumber =
        call.database
            .Run("SELECT ifnull(max(number), 0) FROM inbox WHERE user = ? AND NOT claimed",
                {call.userId})[0][0]
            .To<int>();
    answer->Version =
        Concat(newestNumber, "-", count, "-", VersionOfUnopenedBoxes(call.database, call.userId));
    return Response::Success<LexaroUnclaimedRewardsResponse>(answer);
}

static void GrantEntry(Call& call, const Entry& entry, std::vector<Ref<GrantedRewardDto>>& granted) {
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
    const auto countBefore = std::ssize(granted);
    for (auto& line : entry.Rewards) {
        granted.push_back(trade.Give<GrantedRewardDto>(line->CommodityKey, line->Quantity));
    }
    const Text kind = KindOf(entry);
    if (kind == "LeagueReward" || kind == "SitAndGo") {
        AddLeagueBonus(call.database, {granted.begin() + countBefore, granted.end()});
    }
}

// Gives the player these entries, and those that are shown as one with them. Returns the ids that were still
// waiting to be claimed.
static std::vector<Text> ClaimEntries(
    Call& call, const OrderedSet<Text>& ids, std::vector<Ref<GrantedRewardDto>>& granted) {
    std::vector<Text> claimed;
    for (auto& group : FindWaitingGroups(call.database, call.userId)) {
        const size_t countBefore = claimed.size();
        for (auto& entry : group) {
            if (ids.Contains(entry->RewardId)) claimed.push_back(entry->RewardId);
        }
        if (claimed.size() == countBefore) continue;
        for (auto& entry : group) GrantEntry(call, *entry, granted);
    }
    return claimed;
}

static Ref<Response> ClaimItem(Call& call) {
    auto answer = Make<ClaimRewardResponse>();
    answer->RewardId = call.pathArguments[0];
    if (!ClaimEntries(call, {answer->RewardId}, answer->RewardsReceived).empty()) {
        return Response::Success<ClaimRewardResponse>(answer);
    }
    const auto claimedRows = call.database.Run(
        "SELECT 1 FROM inbox WHERE user = ? AND id = ? AND claimed", {call.userId, answer->RewardId});
    return Response::Failure(claimedRows.empty() ? Errors::Inbox::InboxMessageNotFound
                                                 : Errors::Inbox::InboxMessageRewardsAlreadyClaimed);
}

static Ref<Response> ClaimItems(Call& call) {
    const auto request = call.Body<ClaimMultipleRewardsRequest>();
    auto answer = Make<ClaimMultipleRewardsResponse>();
    answer->RewardIds =
        ClaimEntries(call, {request->InboxIds.begin(), request->InboxIds.end()}, answer->RewardsReceived);
    return Response::Success<ClaimMultipleRewardsResponse>(answer);
}

// ---- Daily tickets ----

static Text TodaysTicketsId() {
    return Concat("tickets-", Today().Format("yyyy-MM-dd"));
}

// How many tickets the player can still claim today.
static int ClaimableTickets(Call& call) {
    if (FindProfile(call.database, call.userId)->Level < inboxRules->TicketsFromLevel) return 0;
    const auto claims =
        call.database.Run("SELECT 1 FROM inbox WHERE user = ? AND id = ?", {call.userId, TodaysTicketsId()});
    return claims.empty() ? inboxRules->TicketsADay : 0;
}

static Ref<Response> ListTickets(Call& call) {
    auto answer = Make<LexaroRewardInboxSubscriberTicketsResponse>();
    answer->Reward = Make<Prize>();
    answer->Reward->CommodityKey = "Tickets";
    answer->Reward->Quantity = ClaimableTickets(call);
    return Response::Success<LexaroRewardInboxSubscriberTicketsResponse>(answer);
}

static Ref<Response> ClaimTickets(Call& call) {
    auto answer = Make<LexaroRewardInboxSubscriberTicketRedeemResponse>();
    if (const int tickets = ClaimableTickets(call); tickets > 0) {
        // An empty entry marks today's tickets as claimed.
        call.database.Run("INSERT INTO inbox (user, id, claimed, entry) VALUES (?, ?, 1, ?)",
            {call.userId, TodaysTicketsId(), Pack(Entry())});
        answer->Rewards.push_back(Trade(call).Give<GrantedLineItemAdjustmentDto>("Tickets", tickets));
    }
    return Response::Success<LexaroRewardInboxSubscriberTicketRedeemResponse>(answer);
}

Routes InboxRoutes() {
    return {
        {Api::ListInbox, ListUnclaimed},
        {Api::ListInboxSince, ListUnclaimed},
        {Api::ClaimInboxItem, ClaimItem},
        {Api::ClaimInboxItems, ClaimItems},
        {Api::ListSubscriberTickets, ListTickets},
        {Api::ClaimSubscriberTickets, ClaimTickets},
    };
}

}

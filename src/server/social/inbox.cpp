#include "server/social/inbox.h"

#include "metagame/api/records/inbox_routes.h"
#include "metagame/api/records/reward_inbox.h"
#include "platform/foundation/api/records/community_events.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "rules/play/api/records/game.h"
#include "server/core/content.h"
#include "server/economy/prize_boxes.h"
#include "server/economy/quests.h"
#include "server/economy/trade.h"
#include "server/modes/arenas.h"
#include "server/modes/daily_puzzle.h"
#include "server/players/accounts.h"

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

const RecordType InboxRules::record = RecordType::Of<InboxRules>("InboxRules", nullptr, {
    {1, "KeptForDays", &InboxRules::KeptForDays},
    {2, "Gifts", &InboxRules::Gifts},
    {3, "TicketsADay", &InboxRules::TicketsADay},
    {4, "TicketsFromLevel", &InboxRules::TicketsFromLevel},
});

const Content<InboxRules> inboxRules{"inbox.json"};

bool HasExpired(const Entry& entry) { return *entry.Expiration <= Clock::Instance()->ServerTime(); }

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
    entry.Created = Clock::Instance()->ServerTime();
    entry.Expiration = entry.Created.AddDays(inboxRules->KeptForDays);
    database.Run("INSERT OR IGNORE INTO inbox (user, id, entry) VALUES (?, ?, ?)", {userId, entry.RewardId, Pack(entry)});
}

bool WithdrawFromInbox(Database& database, int userId, const Text& rewardId) {
    return !database.Run("UPDATE inbox SET claimed = 1 WHERE user = ? AND id = ? AND NOT claimed RETURNING id", {userId, rewardId}).empty();
}

static Ref<Response> ListUnclaimed(Call& call) {
    SettleArenas(call);
    for (auto& gift : inboxRules->Gifts) PostToInbox(call.database, call.userId, *gift);
    PostUncollectedPrizes(call.database, call.userId);
    PostPuzzleRewards(call);

    auto answer = Make<LexaroUnclaimedRewardsResponse>();
    int newest = 0;
    for (auto& row : call.database.Run("SELECT number, entry FROM inbox WHERE user = ? AND NOT claimed ORDER BY number", {call.userId})) {
        auto entry = Unpack<Entry>(row[1].As<Bytes>());
        if (HasExpired(*entry)) continue;
        answer->UnclaimedRewards.push_back(entry);
        newest = row[0].To<int>();
    }
    const auto chests = UnopenedBoxes(call.database, call.userId);
    answer->UnclaimedRewards.insert(answer->UnclaimedRewards.end(), chests.begin(), chests.end());
    // Whatever comes or goes changes one of them.
    answer->Version = Concat(newest, "-", answer->UnclaimedRewards.size(), "-", VersionOfUnopenedBoxes(call.database, call.userId));
    return Response::Success<LexaroUnclaimedRewardsResponse>(answer);
}

// Null, or why he can't have it.
static const ErrorRow* Grant(Call& call, const Text& id, std::vector<Ref<GrantedRewardDto>>& granted) {
    if (const auto chests = BoxesOfEntry(call.database, call.userId, id); !chests.empty()) {  // his already: he opens them now
        granted.insert(granted.end(), chests.begin(), chests.end());
        return nullptr;
    }
    auto rows = call.database.Run("SELECT claimed, entry FROM inbox WHERE user = ? AND id = ?", {call.userId, id});
    if (rows.empty()) return &Errors::Inbox::InboxMessageNotFound;
    if (rows[0][0].To<int>()) return &Errors::Inbox::InboxMessageRewardsAlreadyClaimed;
    const auto entry = Unpack<Entry>(rows[0][1].As<Bytes>());
    if (HasExpired(*entry)) return &Errors::Inbox::InboxMessageNotFound;

    WithdrawFromInbox(call.database, call.userId, id);
    Trade trade(call);
    for (auto& line : entry->Rewards) granted.push_back(trade.Give<GrantedRewardDto>(line->CommodityKey, line->Quantity));
    const Text kind = entry->ItemType ? entry->ItemType->InternalValue : nullptr;
    if (kind == "LeagueReward" || kind == "SitAndGo") AddLeagueBonus(call.database, granted);
    return nullptr;
}

static Ref<Response> Claim(Call& call) {
    auto answer = Make<ClaimRewardResponse>();
    answer->RewardId = call.names[0];
    auto* refusal = Grant(call, answer->RewardId, answer->RewardsReceived);
    if (refusal) return Response::Failure(*refusal);
    return Response::Success<ClaimRewardResponse>(answer);
}

// Those that can be had.
static Ref<Response> ClaimSeveral(Call& call) {
    const auto request = call.Body<ClaimMultipleRewardsRequest>();
    auto answer = Make<ClaimMultipleRewardsResponse>();
    for (auto& id : request->InboxIds) {
        if (!Grant(call, id, answer->RewardsReceived)) answer->RewardIds.push_back(id);
    }
    return Response::Success<ClaimMultipleRewardsResponse>(answer);
}

// ---- Tickets that are put aside each day ----

static Text TodaysTickets() { return Concat("tickets-", Clock::Instance()->ServerTime().Format("yyyy-MM-dd")); }

static int TicketsAside(Call& call) {
    if (FindProfile(call.database, call.userId)->Level < inboxRules->TicketsFromLevel) return 0;
    return call.database.Run("SELECT 1 FROM inbox WHERE user = ? AND id = ?", {call.userId, TodaysTickets()}).empty() ? inboxRules->TicketsADay : 0;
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
        call.database.Run("INSERT INTO inbox (user, id, claimed, entry) VALUES (?, ?, 1, ?)", {call.userId, TodaysTickets(), Pack(Entry())});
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

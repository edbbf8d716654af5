#include "server/social/inbox.h"

#include "metagame/api/records/inbox_routes.h"
#include "metagame/api/records/reward_inbox.h"
#include "platform/foundation/api/records/community_events.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "server/core/content.h"
#include "server/economy/quests.h"
#include "server/economy/trade.h"
#include "server/modes/arenas.h"

namespace Lexaro::Server {

namespace {

using Entry = LexaroRewardInboxEntryModel;

struct InboxRules : Record {
    int KeptForDays = 0;
    std::vector<Ref<Entry>> Gifts;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

const RecordType InboxRules::record = RecordType::Of<InboxRules>("InboxRules", nullptr, {
    {1, "KeptForDays", &InboxRules::KeptForDays},
    {2, "Gifts", &InboxRules::Gifts},
});

Ref<InboxRules> ReadRules() { return ReadContent<InboxRules>("inbox.json"); }

bool HasExpired(const Entry& entry) { return *entry.Expiration <= Clock::Instance()->ServerTime(); }

}

void PostToInbox(Database& database, int userId, Entry entry) {
    entry.Created = Clock::Instance()->ServerTime();
    entry.Expiration = entry.Created.AddDays(ReadRules()->KeptForDays);
    database.Run("INSERT OR IGNORE INTO inbox (user, id, entry) VALUES (?, ?, ?)", {userId, entry.RewardId, Pack(entry)});
}

bool WithdrawFromInbox(Database& database, int userId, const Text& rewardId) {
    return !database.Run("UPDATE inbox SET claimed = 1 WHERE user = ? AND id = ? AND NOT claimed RETURNING id", {userId, rewardId}).empty();
}

static Ref<Response> ListUnclaimed(Call& call) {
    const auto rules = ReadRules();
    SettleArenas(call);
    for (auto& gift : rules->Gifts) PostToInbox(call.database, call.userId, *gift);
    PostUncollectedPrizes(call.database, call.userId);

    auto answer = Make<LexaroUnclaimedRewardsResponse>();
    int newest = 0;
    for (auto& row : call.database.Run("SELECT number, entry FROM inbox WHERE user = ? AND NOT claimed ORDER BY number", {call.userId})) {
        auto entry = Unpack<Entry>(row[1].As<Bytes>());
        if (HasExpired(*entry)) continue;
        answer->UnclaimedRewards.push_back(entry);
        newest = row[0].To<int>();
    }
    answer->Version = Concat(newest, "-", answer->UnclaimedRewards.size());  // whatever comes or goes changes one of them
    return Response::Success<LexaroUnclaimedRewardsResponse>(answer);
}

// Null, or why he can't have it.
static const ErrorRow* Grant(Call& call, const Text& id, std::vector<Ref<GrantedRewardDto>>& granted) {
    auto rows = call.database.Run("SELECT claimed, entry FROM inbox WHERE user = ? AND id = ?", {call.userId, id});
    if (rows.empty()) return &Errors::Inbox::InboxMessageNotFound;
    if (rows[0][0].To<int>()) return &Errors::Inbox::InboxMessageRewardsAlreadyClaimed;
    const auto entry = Unpack<Entry>(rows[0][1].As<Bytes>());
    if (HasExpired(*entry)) return &Errors::Inbox::InboxMessageNotFound;

    WithdrawFromInbox(call.database, call.userId, id);
    Trade trade(call);
    for (auto& line : entry->Rewards) granted.push_back(trade.Give<GrantedRewardDto>(line->CommodityKey, line->Quantity));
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

// Tickets are put aside for subscribers, and this server sells no subscription.
template <class R>
static Ref<Response> NoTickets(Call&) { return Response::Success<R>(Make<R>()); }

Routes InboxRoutes() {
    return {
        {Api::ListInbox, ListUnclaimed},
        {Api::ListInboxSince, ListUnclaimed},
        {Api::ClaimInboxItem, Claim},
        {Api::ClaimInboxItems, ClaimSeveral},
        {Api::ListSubscriberTickets, NoTickets<LexaroRewardInboxSubscriberTicketsResponse>},
        {Api::ClaimSubscriberTickets, NoTickets<LexaroRewardInboxSubscriberTicketRedeemResponse>},
    };
}

}

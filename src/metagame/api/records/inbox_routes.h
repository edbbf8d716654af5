// The requests about the inbox.
#pragma once
#include "metagame/api/records/reward_inbox.h"
#include "platform/foundation/api/endpoint.h"
#include "platform/foundation/api/records/community_events.h"

namespace Lexaro::Api {

inline constexpr Endpoint<void, LexaroUnclaimedRewardsResponse> ListInbox{Get, "inbox/unclaimed"};
// Returns the same record as ListInbox, so the two can share their handling; only this one needs a
// value for its path.
inline constexpr Endpoint<void, LexaroUnclaimedRewardsResponse> ListInboxSince{Get, "inbox/unclaimed/{}"};
inline constexpr Endpoint<void, ClaimRewardResponse> ClaimInboxItem{Post, "inbox/claim/{}"};
// Takes the items from the body, and answers with a different record from ClaimInboxItem.
inline constexpr Endpoint<ClaimMultipleRewardsRequest, ClaimMultipleRewardsResponse> ClaimInboxItems{
    Post, "inbox/claim-multiple"};
inline constexpr Endpoint<void, LexaroRewardInboxSubscriberTicketsResponse> ListSubscriberTickets{
    Get, "inbox/subscriber/tickets"};
// Has neither a body nor a path slot, so the caller can't choose single tickets.
inline constexpr Endpoint<void, LexaroRewardInboxSubscriberTicketRedeemResponse> ClaimSubscriberTickets{
    Post, "inbox/subscriber/claim/tickets"};

}

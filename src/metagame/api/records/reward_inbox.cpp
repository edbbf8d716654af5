/*
 * Gives the fields of the inbox records their numbers. The entry model extends a base record, so
 * its own fields start at 101, while the requests and responses start at 1.
 */
#include "metagame/api/records/reward_inbox.h"

#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/reward_inbox.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

RECORD(ClaimMultipleRewardsRequest, InboxIds = 1);
RECORD(ClaimMultipleRewardsResponse, RewardIds = 1, RewardsReceived = 2, Inventories = 3);
RECORD(LexaroRewardInboxEntryModel, OldReferenceType = 101, OldReferenceId = 102, LexaroLedgerEntryType = 103, StyleId = 104);
RECORD(LexaroRewardInboxSubscriberTicketRedeemResponse, Rewards = 1);
RECORD(LexaroRewardInboxSubscriberTicketsResponse, Reward = 1);
RECORD(LexaroUnclaimedRewardsResponse, UnclaimedRewards = 1, Version = 2);

}

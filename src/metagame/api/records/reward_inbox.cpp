#include "metagame/api/records/reward_inbox.h"

#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/reward_inbox.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

const RecordType ClaimMultipleRewardsRequest::record = RecordType::Of<ClaimMultipleRewardsRequest>("ClaimMultipleRewardsRequest", nullptr, {
    {1, "InboxIds", &ClaimMultipleRewardsRequest::InboxIds},
});

const RecordType ClaimMultipleRewardsResponse::record = RecordType::Of<ClaimMultipleRewardsResponse>("ClaimMultipleRewardsResponse", nullptr, {
    {1, "RewardIds", &ClaimMultipleRewardsResponse::RewardIds},
    {2, "RewardsReceived", &ClaimMultipleRewardsResponse::RewardsReceived},
    {3, "Inventories", &ClaimMultipleRewardsResponse::Inventories},
});

const RecordType LexaroRewardInboxEntryModel::record = RecordType::Of<LexaroRewardInboxEntryModel>("LexaroRewardInboxEntryModel", &RewardInboxEntryDto::record, {
    {101, "OldReferenceType", &LexaroRewardInboxEntryModel::OldReferenceType},
    {102, "OldReferenceId", &LexaroRewardInboxEntryModel::OldReferenceId},
    {103, "LexaroLedgerEntryType", &LexaroRewardInboxEntryModel::LexaroLedgerEntryType},
    {104, "StyleId", &LexaroRewardInboxEntryModel::StyleId},
});

const RecordType LexaroRewardInboxSubscriberTicketRedeemResponse::record = RecordType::Of<LexaroRewardInboxSubscriberTicketRedeemResponse>("LexaroRewardInboxSubscriberTicketRedeemResponse", nullptr, {
    {1, "Rewards", &LexaroRewardInboxSubscriberTicketRedeemResponse::Rewards},
});

const RecordType LexaroRewardInboxSubscriberTicketsResponse::record = RecordType::Of<LexaroRewardInboxSubscriberTicketsResponse>("LexaroRewardInboxSubscriberTicketsResponse", nullptr, {
    {1, "Reward", &LexaroRewardInboxSubscriberTicketsResponse::Reward},
});

const RecordType LexaroUnclaimedRewardsResponse::record = RecordType::Of<LexaroUnclaimedRewardsResponse>("LexaroUnclaimedRewardsResponse", nullptr, {
    {1, "UnclaimedRewards", &LexaroUnclaimedRewardsResponse::UnclaimedRewards},
    {2, "Version", &LexaroUnclaimedRewardsResponse::Version},
});

}

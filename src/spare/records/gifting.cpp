#include "spare/records/gifting.h"

#include "platform/foundation/api/records/inventory.h"

namespace Kindrel {

const RecordType FacebookGiftingClaimRequest::record = RecordType::Of<FacebookGiftingClaimRequest>("FacebookGiftingClaimRequest", nullptr, {
    {1, "UserIds", &FacebookGiftingClaimRequest::UserIds},
});

const RecordType FacebookGiftingCooldownResponse::record = RecordType::Of<FacebookGiftingCooldownResponse>("FacebookGiftingCooldownResponse", &Response::record, {
    {101, "FriendsOnCooldown", &FacebookGiftingCooldownResponse::FriendsOnCooldown},
    {102, "ServerTime", &FacebookGiftingCooldownResponse::ServerTime},
});

const RecordType FacebookGiftingSendRequest::record = RecordType::Of<FacebookGiftingSendRequest>("FacebookGiftingSendRequest", nullptr, {
    {1, "FriendsAndGifts", &FacebookGiftingSendRequest::FriendsAndGifts},
});

const RecordType ReceivedGiftDto::record = RecordType::Of<ReceivedGiftDto>("ReceivedGiftDto", nullptr, {
    {1, "Rewards", &ReceivedGiftDto::Rewards},
    {2, "Date", &ReceivedGiftDto::Date},
    {3, "Id", &ReceivedGiftDto::Id},
});

const RecordType SocialInviteLinkRequest::record = RecordType::Of<SocialInviteLinkRequest>("SocialInviteLinkRequest", nullptr, {
    {1, "SocialApp", &SocialInviteLinkRequest::SocialApp},
    {2, "InteractionContext", &SocialInviteLinkRequest::InteractionContext},
});

const RecordType SocialInviteResponse::record = RecordType::Of<SocialInviteResponse>("SocialInviteResponse", nullptr, {
    {1, "InviteUrl", &SocialInviteResponse::InviteUrl},
    {2, "Message", &SocialInviteResponse::Message},
    {3, "MessageSubject", &SocialInviteResponse::MessageSubject},
});

const RecordType SocialInvitesCampaignDto::record = RecordType::Of<SocialInvitesCampaignDto>("SocialInvitesCampaignDto", nullptr, {
    {1, "Id", &SocialInvitesCampaignDto::Id},
    {2, "StartTime", &SocialInvitesCampaignDto::StartTime},
    {3, "EndTime", &SocialInvitesCampaignDto::EndTime},
    {4, "InviteSentRewards", &SocialInvitesCampaignDto::InviteSentRewards},
    {5, "InviteAcceptedSenderRewards", &SocialInvitesCampaignDto::InviteAcceptedSenderRewards},
    {6, "InviteAcceptedReceiverRewards", &SocialInvitesCampaignDto::InviteAcceptedReceiverRewards},
});

const RecordType SocialInvitesLimitedTimeRewardResponse::record = RecordType::Of<SocialInvitesLimitedTimeRewardResponse>("SocialInvitesLimitedTimeRewardResponse", nullptr, {
    {1, "Reward", &SocialInvitesLimitedTimeRewardResponse::Reward},
    {2, "EndTime", &SocialInvitesLimitedTimeRewardResponse::EndTime},
    {3, "IsFeatureActive", &SocialInvitesLimitedTimeRewardResponse::IsFeatureActive},
});

const RecordType SocialInvitesResponse::record = RecordType::Of<SocialInvitesResponse>("SocialInvitesResponse", nullptr, {
    {1, "ActiveCampaign", &SocialInvitesResponse::ActiveCampaign},
});

}

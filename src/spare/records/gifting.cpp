/*
 * Gives the gift and invitation records their descriptions. The gift records cover sending,
 * claiming and cooldowns, while the invitation records cover links, campaigns and rewards.
 */
#include "spare/records/gifting.h"

#include "platform/foundation/api/records/inventory.h"

namespace Kindrel {

RECORD(FacebookGiftingClaimRequest, UserIds = 1);
// Starts at 101, as InventoryInfo does; both derive from something other than Record itself.
RECORD(FacebookGiftingCooldownResponse, FriendsOnCooldown = 101, ServerTime = 102);
RECORD(FacebookGiftingSendRequest, FriendsAndGifts = 1);
RECORD(ReceivedGiftDto, Rewards = 1, Date = 2, Id = 3);
RECORD(SocialInviteLinkRequest, SocialApp = 1, InteractionContext = 2);
RECORD(SocialInviteResponse, InviteUrl = 1, Message = 2, MessageSubject = 3);
RECORD(SocialInvitesCampaignDto, Id = 1, StartTime = 2, EndTime = 3, InviteSentRewards = 4,
    InviteAcceptedSenderRewards = 5, InviteAcceptedReceiverRewards = 6);
RECORD(SocialInvitesLimitedTimeRewardResponse, Reward = 1, EndTime = 2, IsFeatureActive = 3);
RECORD(SocialInvitesResponse, ActiveCampaign = 1);

}

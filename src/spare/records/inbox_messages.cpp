/*
 * Gives each inbox record the table of numbered fields behind its static record member, which
 * recordType() returns for an instance of that type.
 */
#include "spare/records/inbox_messages.h"

#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/reward_inbox.h"

namespace Kindrel {

RECORD(CallToActionDto, Title = 1, Link = 2);
RECORD(DeeplinkMessageDto, Id = 1, Timestamp = 2, Title = 3, Description = 4, ThumbnailUrl = 5, IsRead = 6,
    Deeplink = 7, ExpirationDate = 8);
// Number 7 is left out here. RewardMessageDtoV2 puts ItemType there, so DisplayDetails is 8 in
// both.
RECORD(RewardMessageDto, Id = 1, Timestamp = 2, Title = 3, Description = 4, ThumbnailUrl = 5, Rewards = 6,
    DisplayDetails = 8);
RECORD(MailMessageDto, Id = 1, Timestamp = 2, Title = 3, Description = 4, ThumbnailUrl = 5, IsRead = 6,
    BannerUrl = 7, Body = 8, Action = 9, ExpirationDate = 10);
RECORD(InboxResponse, Rewards = 1, Mail = 2, Deeplinks = 3);
RECORD(RewardMessageDtoV2, Id = 1, Timestamp = 2, Title = 3, Description = 4, ThumbnailUrl = 5, Rewards = 6,
    ItemType = 7, DisplayDetails = 8, ExpiresOn = 9);
// The numbers match InboxResponse, so only the element type under 1 differs between the two.
RECORD(InboxResponseV2, Rewards = 1, Mail = 2, Deeplinks = 3);
RECORD(BatchClaimRewardsRequest, RewardIds = 1);
RECORD(BatchClaimRewardsResponse, RewardIds = 1, RewardsReceived = 2, Inventory = 3);

}

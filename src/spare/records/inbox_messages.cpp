#include "spare/records/inbox_messages.h"

#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/reward_inbox.h"

namespace Kindrel {

const RecordType CallToActionDto::record = RecordType::Of<CallToActionDto>("CallToActionDto", nullptr, {
    {1, "Title", &CallToActionDto::Title},
    {2, "Link", &CallToActionDto::Link},
});

const RecordType DeeplinkMessageDto::record = RecordType::Of<DeeplinkMessageDto>("DeeplinkMessageDto", nullptr, {
    {1, "Id", &DeeplinkMessageDto::Id},
    {2, "Timestamp", &DeeplinkMessageDto::Timestamp},
    {3, "Title", &DeeplinkMessageDto::Title},
    {4, "Description", &DeeplinkMessageDto::Description},
    {5, "ThumbnailUrl", &DeeplinkMessageDto::ThumbnailUrl},
    {6, "IsRead", &DeeplinkMessageDto::IsRead},
    {7, "Deeplink", &DeeplinkMessageDto::Deeplink},
    {8, "ExpirationDate", &DeeplinkMessageDto::ExpirationDate},
});

const RecordType RewardMessageDto::record = RecordType::Of<RewardMessageDto>("RewardMessageDto", nullptr, {
    {1, "Id", &RewardMessageDto::Id},
    {2, "Timestamp", &RewardMessageDto::Timestamp},
    {3, "Title", &RewardMessageDto::Title},
    {4, "Description", &RewardMessageDto::Description},
    {5, "ThumbnailUrl", &RewardMessageDto::ThumbnailUrl},
    {6, "Rewards", &RewardMessageDto::Rewards},
    {8, "DisplayDetails", &RewardMessageDto::DisplayDetails},
});

const RecordType MailMessageDto::record = RecordType::Of<MailMessageDto>("MailMessageDto", nullptr, {
    {1, "Id", &MailMessageDto::Id},
    {2, "Timestamp", &MailMessageDto::Timestamp},
    {3, "Title", &MailMessageDto::Title},
    {4, "Description", &MailMessageDto::Description},
    {5, "ThumbnailUrl", &MailMessageDto::ThumbnailUrl},
    {6, "IsRead", &MailMessageDto::IsRead},
    {7, "BannerUrl", &MailMessageDto::BannerUrl},
    {8, "Body", &MailMessageDto::Body},
    {9, "Action", &MailMessageDto::Action},
    {10, "ExpirationDate", &MailMessageDto::ExpirationDate},
});

const RecordType InboxResponse::record = RecordType::Of<InboxResponse>("InboxResponse", nullptr, {
    {1, "Rewards", &InboxResponse::Rewards},
    {2, "Mail", &InboxResponse::Mail},
    {3, "Deeplinks", &InboxResponse::Deeplinks},
});

const RecordType RewardMessageDtoV2::record = RecordType::Of<RewardMessageDtoV2>("RewardMessageDtoV2", nullptr, {
    {1, "Id", &RewardMessageDtoV2::Id},
    {2, "Timestamp", &RewardMessageDtoV2::Timestamp},
    {3, "Title", &RewardMessageDtoV2::Title},
    {4, "Description", &RewardMessageDtoV2::Description},
    {5, "ThumbnailUrl", &RewardMessageDtoV2::ThumbnailUrl},
    {6, "Rewards", &RewardMessageDtoV2::Rewards},
    {7, "ItemType", &RewardMessageDtoV2::ItemType},
    {8, "DisplayDetails", &RewardMessageDtoV2::DisplayDetails},
    {9, "ExpiresOn", &RewardMessageDtoV2::ExpiresOn},
});

const RecordType InboxResponseV2::record = RecordType::Of<InboxResponseV2>("InboxResponseV2", nullptr, {
    {1, "Rewards", &InboxResponseV2::Rewards},
    {2, "Mail", &InboxResponseV2::Mail},
    {3, "Deeplinks", &InboxResponseV2::Deeplinks},
});

const RecordType BatchClaimRewardsRequest::record = RecordType::Of<BatchClaimRewardsRequest>("BatchClaimRewardsRequest", nullptr, {
    {1, "RewardIds", &BatchClaimRewardsRequest::RewardIds},
});

const RecordType BatchClaimRewardsResponse::record = RecordType::Of<BatchClaimRewardsResponse>("BatchClaimRewardsResponse", nullptr, {
    {1, "RewardIds", &BatchClaimRewardsResponse::RewardIds},
    {2, "RewardsReceived", &BatchClaimRewardsResponse::RewardsReceived},
    {3, "Inventory", &BatchClaimRewardsResponse::Inventory},
});

}

#include "spare/records/platform.h"

#include "platform/foundation/api/enums/achievements.h"
#include "platform/foundation/api/enums/commodities.h"
#include "platform/foundation/api/enums/session.h"
#include "platform/foundation/api/enums/sit_and_go.h"
#include "platform/foundation/api/enums/tournaments.h"
#include "platform/foundation/api/enums/users.h"
#include "platform/foundation/api/records/achievements.h"
#include "platform/foundation/api/records/buffs.h"
#include "platform/foundation/api/records/collections.h"
#include "platform/foundation/api/records/commodities.h"
#include "platform/foundation/api/records/community_events.h"
#include "platform/foundation/api/records/content.h"
#include "platform/foundation/api/records/errors_and_events.h"
#include "platform/foundation/api/records/friends.h"
#include "platform/foundation/api/records/gacha.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/messages.h"
#include "platform/foundation/api/records/prize_boxes.h"
#include "platform/foundation/api/records/reward_inbox.h"
#include "platform/foundation/api/records/sign_in.h"
#include "platform/foundation/api/records/sit_and_go.h"
#include "platform/foundation/api/records/statistics.h"
#include "platform/foundation/api/records/store.h"
#include "platform/foundation/api/records/tournaments.h"
#include "platform/foundation/api/records/users.h"
#include "platform/services/api/records/client_storage.h"
#include "rules/play/api/enums/game.h"
#include "wire/api/enums/tournament_seasons.h"
#include "wire/api/records/small_modules.h"

namespace Kindrel {

const RecordType UserAchievementsV4Dto::record = RecordType::Of<UserAchievementsV4Dto>("UserAchievementsV4Dto", nullptr, {
    {1, "UserId", &UserAchievementsV4Dto::UserId},
    {2, "Stars", &UserAchievementsV4Dto::Stars},
    {3, "Progress", &UserAchievementsV4Dto::Progress},
    {4, "Pass", &UserAchievementsV4Dto::Pass},
    {5, "Complete", &UserAchievementsV4Dto::Complete},
    {6, "Version", &UserAchievementsV4Dto::Version},
    {7, "StarsInInventory", &UserAchievementsV4Dto::StarsInInventory},
    {8, "TotalStarsPossible", &UserAchievementsV4Dto::TotalStarsPossible},
    {9, "MetaAchievementProgressPercentage", &UserAchievementsV4Dto::MetaAchievementProgressPercentage},
});

const RecordType DailyAchievementReward::record = RecordType::Of<DailyAchievementReward>("DailyAchievementReward", nullptr, {
    {1, "CommodityKey", &DailyAchievementReward::CommodityKey},
    {2, "Quantity", &DailyAchievementReward::Quantity},
});

const RecordType AchievementGetResponse::record = RecordType::Of<AchievementGetResponse>("AchievementGetResponse", nullptr, {
    {1, "Achievements", &AchievementGetResponse::Achievements},
    {2, "UserAchievements", &AchievementGetResponse::UserAchievements},
    {3, "DailyAchievementReward", &AchievementGetResponse::DailyAchievementReward},
    {4, "UserReceivedDailyAchievementReward", &AchievementGetResponse::UserReceivedDailyAchievementReward},
    {5, "RewardsReceived", &AchievementGetResponse::RewardsReceived},
    {6, "DailyRewardsReceived", &AchievementGetResponse::DailyRewardsReceived},
    {7, "DailyAchievementRewards", &AchievementGetResponse::DailyAchievementRewards},
    {8, "CompletedAllDailyAchievements", &AchievementGetResponse::CompletedAllDailyAchievements},
});

const RecordType AchievementManifestResponse::record = RecordType::Of<AchievementManifestResponse>("AchievementManifestResponse", nullptr, {
    {1, "Achievements", &AchievementManifestResponse::Achievements},
});

const RecordType AchievementProgressDto::record = RecordType::Of<AchievementProgressDto>("AchievementProgressDto", nullptr, {
    {1, "Id", &AchievementProgressDto::Id},
    {2, "MetricProgress", &AchievementProgressDto::MetricProgress},
    {3, "Status", &AchievementProgressDto::Status},
    {4, "ValidTo", &AchievementProgressDto::ValidTo},
});

const RecordType AchievementProgressResponse::record = RecordType::Of<AchievementProgressResponse>("AchievementProgressResponse", nullptr, {
    {1, "Progress", &AchievementProgressResponse::Progress},
    {2, "UserAchievements", &AchievementProgressResponse::UserAchievements},
});

const RecordType AchievementsProgressEvent::record = RecordType::Of<AchievementsProgressEvent>("AchievementsProgressEvent", nullptr, {
    {1, "NewProgress", &AchievementsProgressEvent::NewProgress},
});

const RecordType AchievementsReadyToCompleteEvent::record = RecordType::Of<AchievementsReadyToCompleteEvent>("AchievementsReadyToCompleteEvent", nullptr, {
    {1, "AchievementIds", &AchievementsReadyToCompleteEvent::AchievementIds},
});

const RecordType AchievementUpdateRequest::record = RecordType::Of<AchievementUpdateRequest>("AchievementUpdateRequest", nullptr, {
    {1, "Progress", &AchievementUpdateRequest::Progress},
});

const RecordType UserBuffResponse::record = RecordType::Of<UserBuffResponse>("UserBuffResponse", nullptr, {
    {1, "UserBuff", &UserBuffResponse::UserBuff},
    {2, "CurrentServerTime", &UserBuffResponse::CurrentServerTime},
});

const RecordType CollectionsOwnedItemPacksResponse::record = RecordType::Of<CollectionsOwnedItemPacksResponse>("CollectionsOwnedItemPacksResponse", nullptr, {
    {1, "OwnedPacks", &CollectionsOwnedItemPacksResponse::OwnedPacks},
});

const RecordType CollectionsPlayerAlbumResponse::record = RecordType::Of<CollectionsPlayerAlbumResponse>("CollectionsPlayerAlbumResponse", nullptr, {
    {1, "Album", &CollectionsPlayerAlbumResponse::Album},
});

const RecordType BaseCommodityDto::record = RecordType::Of<BaseCommodityDto>("BaseCommodityDto", nullptr, {
    {1, "Key", &BaseCommodityDto::Key},
    {2, "CategoryKey", &BaseCommodityDto::CategoryKey},
    {3, "Name", &BaseCommodityDto::Name},
    {4, "PluralName", &BaseCommodityDto::PluralName},
    {5, "HardCapped", &BaseCommodityDto::HardCapped},
    {6, "Cap", &BaseCommodityDto::Cap},
    {7, "CapIncreaseCommodityKey", &BaseCommodityDto::CapIncreaseCommodityKey},
    {8, "RechargeAmount", &BaseCommodityDto::RechargeAmount},
    {9, "RechargeTime", &BaseCommodityDto::RechargeTime},
    {10, "SoftCapped", &BaseCommodityDto::SoftCapped},
    {11, "DlcKey", &BaseCommodityDto::DlcKey},
    {12, "RechargeEpoch", &BaseCommodityDto::RechargeEpoch},
    {13, "RechargeAmountIncreaseCommodityKey", &BaseCommodityDto::RechargeAmountIncreaseCommodityKey},
});

const RecordType BasicCommodityInfo::record = RecordType::Of<BasicCommodityInfo>("BasicCommodityInfo", nullptr, {
    {1, "CommodityId", &BasicCommodityInfo::CommodityId},
    {2, "CommodityName", &BasicCommodityInfo::CommodityName},
    {3, "CommodityMappedType", &BasicCommodityInfo::CommodityMappedType},
    {4, "CommodityMappedValue", &BasicCommodityInfo::CommodityMappedValue},
    {5, "CommodityKey", &BasicCommodityInfo::CommodityKey},
    {6, "CategoryKey", &BasicCommodityInfo::CategoryKey},
    {7, "IsConsumable", &BasicCommodityInfo::IsConsumable},
    {8, "Cap", &BasicCommodityInfo::Cap},
    {9, "RechargeAmount", &BasicCommodityInfo::RechargeAmount},
    {10, "RechargeTime", &BasicCommodityInfo::RechargeTime},
    {12, "DlcKey", &BasicCommodityInfo::DlcKey},
    {13, "PluralName", &BasicCommodityInfo::PluralName},
});

const RecordType CommoditiesResponse::record = RecordType::Of<CommoditiesResponse>("CommoditiesResponse", nullptr, {
    {1, "Commodities", &CommoditiesResponse::Commodities},
});

const RecordType CommodityInfoDto::record = RecordType::Of<CommodityInfoDto>("CommodityInfoDto", nullptr, {
    {1, "MappedValue", &CommodityInfoDto::MappedValue},
    {2, "MappedType", &CommodityInfoDto::MappedType},
    {3, "PriceCategoryId", &CommodityInfoDto::PriceCategoryId},
    {4, "CommodityPriceId", &CommodityInfoDto::CommodityPriceId},
    {5, "CommodityId", &CommodityInfoDto::CommodityId},
    {6, "CommodityKey", &CommodityInfoDto::CommodityKey},
    {7, "CategoryKey", &CommodityInfoDto::CategoryKey},
    {8, "CommodityCategoryId", &CommodityInfoDto::CommodityCategoryId},
    {9, "CommodityCategoryName", &CommodityInfoDto::CommodityCategoryName},
    {10, "Name", &CommodityInfoDto::Name},
    {11, "Quantity", &CommodityInfoDto::Quantity},
    {12, "SortOrder", &CommodityInfoDto::SortOrder},
    {13, "DenominationCommodityId", &CommodityInfoDto::DenominationCommodityId},
    {14, "DenominationCommodityName", &CommodityInfoDto::DenominationCommodityName},
    {15, "DenominationCommodityKey", &CommodityInfoDto::DenominationCommodityKey},
    {16, "DenominationCommodityCategoryKey", &CommodityInfoDto::DenominationCommodityCategoryKey},
    {17, "Price", &CommodityInfoDto::Price},
    {18, "IAPSku", &CommodityInfoDto::IAPSku},
    {19, "ABVariantId", &CommodityInfoDto::ABVariantId},
    {20, "BannerType", &CommodityInfoDto::BannerType},
    {21, "BannerText", &CommodityInfoDto::BannerText},
    {22, "IsOnSale", &CommodityInfoDto::IsOnSale},
    {23, "Subtitle", &CommodityInfoDto::Subtitle},
    {24, "ItemType", &CommodityInfoDto::ItemType},
    {26, "Cap", &CommodityInfoDto::Cap},
    {27, "RechargeAmount", &CommodityInfoDto::RechargeAmount},
    {28, "RechargeTime", &CommodityInfoDto::RechargeTime},
    {30, "IsConsumable", &CommodityInfoDto::IsConsumable},
    {31, "MaxPurchasesPerUser", &CommodityInfoDto::MaxPurchasesPerUser},
});

const RecordType TimeLimitedSaleModel::record = RecordType::Of<TimeLimitedSaleModel>("TimeLimitedSaleModel", nullptr, {
    {1, "StartTime", &TimeLimitedSaleModel::StartTime},
    {2, "DurationSeconds", &TimeLimitedSaleModel::DurationSeconds},
    {3, "SaleMessage", &TimeLimitedSaleModel::SaleMessage},
});

const RecordType CommodityListAllResponse::record = RecordType::Of<CommodityListAllResponse>("CommodityListAllResponse", nullptr, {
    {1, "PriceCategories", &CommodityListAllResponse::PriceCategories},
    {2, "ActiveSale", &CommodityListAllResponse::ActiveSale},
    {3, "UserPurchaseCounts", &CommodityListAllResponse::UserPurchaseCounts},
});

const RecordType CommodityListResponse::record = RecordType::Of<CommodityListResponse>("CommodityListResponse", nullptr, {
    {1, "Commodities", &CommodityListResponse::Commodities},
    {2, "ActiveSale", &CommodityListResponse::ActiveSale},
    {3, "UserPurchaseCounts", &CommodityListResponse::UserPurchaseCounts},
});

const RecordType CommodityManifestV2Response::record = RecordType::Of<CommodityManifestV2Response>("CommodityManifestV2Response", nullptr, {
    {1, "AllCommodities", &CommodityManifestV2Response::AllCommodities},
    {2, "Version", &CommodityManifestV2Response::Version},
});

const RecordType CommodityMetadata::record = RecordType::Of<CommodityMetadata>("CommodityMetadata", nullptr, {
    {1, "Key", &CommodityMetadata::Key},
    {2, "Value", &CommodityMetadata::Value},
});

const RecordType IncentiveModel::record = RecordType::Of<IncentiveModel>("IncentiveModel", nullptr, {
    {1, "CommodityKey", &IncentiveModel::CommodityKey},
    {2, "CategoryKey", &IncentiveModel::CategoryKey},
    {3, "Quantity", &IncentiveModel::Quantity},
});

const RecordType PersonalGoalModel::record = RecordType::Of<PersonalGoalModel>("PersonalGoalModel", nullptr, {
    {1, "Title", &PersonalGoalModel::Title},
    {2, "ThresholdCount", &PersonalGoalModel::ThresholdCount},
    {3, "ThresholdBaseQuantity", &PersonalGoalModel::ThresholdBaseQuantity},
    {4, "ThresholdIncreaseQuantity", &PersonalGoalModel::ThresholdIncreaseQuantity},
    {5, "ThresholdRewards", &PersonalGoalModel::ThresholdRewards},
});

const RecordType CommunityTierModel::record = RecordType::Of<CommunityTierModel>("CommunityTierModel", nullptr, {
    {1, "EventCurrencyQuantity", &CommunityTierModel::EventCurrencyQuantity},
    {2, "Title", &CommunityTierModel::Title},
    {3, "ImageUrl", &CommunityTierModel::ImageUrl},
    {4, "DonationAmount", &CommunityTierModel::DonationAmount},
    {5, "Rewards", &CommunityTierModel::Rewards},
});

const RecordType CommunityGoalModel::record = RecordType::Of<CommunityGoalModel>("CommunityGoalModel", nullptr, {
    {1, "Title", &CommunityGoalModel::Title},
    {2, "Tiers", &CommunityGoalModel::Tiers},
    {3, "CompletionRewards", &CommunityGoalModel::CompletionRewards},
});

const RecordType PropertyGroupApiModel::record = RecordType::Of<PropertyGroupApiModel>("PropertyGroupApiModel", nullptr, {
    {1, "GroupId", &PropertyGroupApiModel::GroupId},
    {2, "PropertiesJson", &PropertyGroupApiModel::PropertiesJson},
});

const RecordType CommunityEventModel::record = RecordType::Of<CommunityEventModel>("CommunityEventModel", nullptr, {
    {1, "Key", &CommunityEventModel::Key},
    {2, "Name", &CommunityEventModel::Name},
    {3, "StartDate", &CommunityEventModel::StartDate},
    {4, "EndDate", &CommunityEventModel::EndDate},
    {5, "CommodityKey", &CommunityEventModel::CommodityKey},
    {6, "PlayerEventCurrency", &CommunityEventModel::PlayerEventCurrency},
    {7, "CommunityEventCurrency", &CommunityEventModel::CommunityEventCurrency},
    {8, "PersonalGoalConfig", &CommunityEventModel::PersonalGoalConfig},
    {9, "CommunityGoalConfig", &CommunityEventModel::CommunityGoalConfig},
    {10, "PropertyGroup", &CommunityEventModel::PropertyGroup},
});

const RecordType CommunityEventRewardInfoModel::record = RecordType::Of<CommunityEventRewardInfoModel>("CommunityEventRewardInfoModel", nullptr, {
    {1, "CommunityEventKey", &CommunityEventRewardInfoModel::CommunityEventKey},
    {2, "CommodityKey", &CommunityEventRewardInfoModel::CommodityKey},
    {3, "CategoryKey", &CommunityEventRewardInfoModel::CategoryKey},
    {4, "Quantity", &CommunityEventRewardInfoModel::Quantity},
});

const RecordType CommunityEventsListModel::record = RecordType::Of<CommunityEventsListModel>("CommunityEventsListModel", nullptr, {
    {1, "Events", &CommunityEventsListModel::Events},
});

const RecordType AbTestDto::record = RecordType::Of<AbTestDto>("AbTestDto", nullptr, {
    {1, "TestId", &AbTestDto::TestId},
    {2, "TestName", &AbTestDto::TestName},
    {3, "GroupId", &AbTestDto::GroupId},
    {4, "GroupName", &AbTestDto::GroupName},
});

const RecordType AutoConfigBranchInfo::record = RecordType::Of<AutoConfigBranchInfo>("AutoConfigBranchInfo", nullptr, {
    {1, "Hash", &AutoConfigBranchInfo::Hash},
    {2, "Timestamp", &AutoConfigBranchInfo::Timestamp},
});

const RecordType ClientNetworkDiagnosticsDataRequest::record = RecordType::Of<ClientNetworkDiagnosticsDataRequest>("ClientNetworkDiagnosticsDataRequest", nullptr, {
    {1, "FileName", &ClientNetworkDiagnosticsDataRequest::FileName},
});

const RecordType DebugClientLogRequest::record = RecordType::Of<DebugClientLogRequest>("DebugClientLogRequest", nullptr, {
    {1, "FileName", &DebugClientLogRequest::FileName},
    {2, "LogComments", &DebugClientLogRequest::LogComments},
});

const RecordType SegmentDto::record = RecordType::Of<SegmentDto>("SegmentDto", nullptr, {
    {1, "Id", &SegmentDto::Id},
    {2, "Name", &SegmentDto::Name},
});

const RecordType UserQaInfoDto::record = RecordType::Of<UserQaInfoDto>("UserQaInfoDto", nullptr, {
    {1, "AbTests", &UserQaInfoDto::AbTests},
    {2, "Segments", &UserQaInfoDto::Segments},
    {3, "IsAllowListed", &UserQaInfoDto::IsAllowListed},
    {4, "ActiveLifecycleCampaigns", &UserQaInfoDto::ActiveLifecycleCampaigns},
});

const RecordType ClubEvent::record = RecordType::Of<ClubEvent>("ClubEvent", nullptr, {
    {1, "ClubId", &ClubEvent::ClubId},
    {2, "Type", &ClubEvent::Type},
    {3, "Base64Data", &ClubEvent::Base64Data},
});

const RecordType RawServerEvent::record = RecordType::Of<RawServerEvent>("RawServerEvent", nullptr, {
    {1, "Channel", &RawServerEvent::Channel},
    {2, "Type", &RawServerEvent::Type},
    {3, "Base64Data", &RawServerEvent::Base64Data},
});

const RecordType BlockListItem::record = RecordType::Of<BlockListItem>("BlockListItem", nullptr, {
    {1, "Id", &BlockListItem::Id},
    {2, "Name", &BlockListItem::Name},
    {3, "PictureUrlSmall", &BlockListItem::PictureUrlSmall},
    {4, "PictureUrlMedium", &BlockListItem::PictureUrlMedium},
    {5, "Created", &BlockListItem::Created},
});

const RecordType BlockListItemsResponse::record = RecordType::Of<BlockListItemsResponse>("BlockListItemsResponse", nullptr, {
    {1, "Items", &BlockListItemsResponse::Items},
});

const RecordType BuddyListItem::record = RecordType::Of<BuddyListItem>("BuddyListItem", nullptr, {
    {1, "Id", &BuddyListItem::Id},
    {2, "Name", &BuddyListItem::Name},
    {3, "DisplayName", &BuddyListItem::DisplayName},
    {4, "PictureUrlSmall", &BuddyListItem::PictureUrlSmall},
    {5, "PictureUrlMedium", &BuddyListItem::PictureUrlMedium},
    {6, "PictureUrlLarge", &BuddyListItem::PictureUrlLarge},
    {7, "LastPlayed", &BuddyListItem::LastPlayed},
    {8, "LastPlayedTogether", &BuddyListItem::LastPlayedTogether},
    {9, "PlayerType", &BuddyListItem::PlayerType},
    {10, "Level", &BuddyListItem::Level},
    {11, "EquippedVanityItems", &BuddyListItem::EquippedVanityItems},
    {12, "Presence", &BuddyListItem::Presence},
});

const RecordType BuddyListItemsResponse::record = RecordType::Of<BuddyListItemsResponse>("BuddyListItemsResponse", nullptr, {
    {1, "Items", &BuddyListItemsResponse::Items},
});

const RecordType FriendDto::record = RecordType::Of<FriendDto>("FriendDto", nullptr, {
    {1, "FacebookUid", &FriendDto::FacebookUid},
    {2, "FacebookName", &FriendDto::FacebookName},
    {3, "UserId", &FriendDto::UserId},
    {4, "Name", &FriendDto::Name},
    {5, "AddedDate", &FriendDto::AddedDate},
    {6, "LastActiveDate", &FriendDto::LastActiveDate},
    {7, "HasDevice", &FriendDto::HasDevice},
    {8, "PictureUrlLarge", &FriendDto::PictureUrlLarge},
    {9, "Level", &FriendDto::Level},
    {10, "EquippedVanityItems", &FriendDto::EquippedVanityItems},
    {11, "DisplayName", &FriendDto::DisplayName},
    {12, "Presence", &FriendDto::Presence},
});

const RecordType FriendListRequest::record = RecordType::Of<FriendListRequest>("FriendListRequest", nullptr, {
    {1, "FacebookAccessToken", &FriendListRequest::FacebookAccessToken},
    {2, "IncludeInvitableFriends", &FriendListRequest::IncludeInvitableFriends},
});

const RecordType InvitableFriendDto::record = RecordType::Of<InvitableFriendDto>("InvitableFriendDto", nullptr, {
    {1, "InviteToken", &InvitableFriendDto::InviteToken},
    {2, "Name", &InvitableFriendDto::Name},
    {3, "PictureUrl", &InvitableFriendDto::PictureUrl},
    {4, "Incentives", &InvitableFriendDto::Incentives},
});

const RecordType FriendListResponse::record = RecordType::Of<FriendListResponse>("FriendListResponse", nullptr, {
    {1, "Friends", &FriendListResponse::Friends},
    {2, "InvitableFriends", &FriendListResponse::InvitableFriends},
});

const RecordType GachaDrawRequest::record = RecordType::Of<GachaDrawRequest>("GachaDrawRequest", nullptr, {
    {1, "ExpectedCost", &GachaDrawRequest::ExpectedCost},
    {2, "Times", &GachaDrawRequest::Times},
});

const RecordType GachaEventStateDto::record = RecordType::Of<GachaEventStateDto>("GachaEventStateDto", nullptr, {
    {1, "DrawState", &GachaEventStateDto::DrawState},
});

const RecordType GachaStateResponse::record = RecordType::Of<GachaStateResponse>("GachaStateResponse", nullptr, {
    {1, "Events", &GachaStateResponse::Events},
});

const RecordType GameVersionDto::record = RecordType::Of<GameVersionDto>("GameVersionDto", nullptr, {
    {1, "GameId", &GameVersionDto::GameId},
    {2, "Version", &GameVersionDto::Version},
});

const RecordType GameListRequest::record = RecordType::Of<GameListRequest>("GameListRequest", nullptr, {
    {1, "UserId", &GameListRequest::UserId},
    {2, "ExistingGames", &GameListRequest::ExistingGames},
    {3, "IncludeMessageCounts", &GameListRequest::IncludeMessageCounts},
});

const RecordType ScoreRange::record = RecordType::Of<ScoreRange>("ScoreRange", nullptr, {
    {1, "Min", &ScoreRange::Min},
    {2, "Max", &ScoreRange::Max},
});

const RecordType InventoryInfo::record = RecordType::Of<InventoryInfo>("InventoryInfo", &BasicCommodityInfo::record, {
    {101, "Quantity", &InventoryInfo::Quantity},
    {102, "RechargeStartTime", &InventoryInfo::RechargeStartTime},
    {103, "ModifiedDate", &InventoryInfo::ModifiedDate},
    {104, "CreationDate", &InventoryInfo::CreationDate},
});

const RecordType InventoryGetResponse::record = RecordType::Of<InventoryGetResponse>("InventoryGetResponse", nullptr, {
    {1, "Gifts", &InventoryGetResponse::Gifts},
    {2, "Items", &InventoryGetResponse::Items},
});

const RecordType RankRewardModel::record = RecordType::Of<RankRewardModel>("RankRewardModel", nullptr, {
    {1, "Rewards", &RankRewardModel::Rewards},
    {2, "RankThreshold", &RankRewardModel::RankThreshold},
    {3, "RankMethod", &RankRewardModel::RankMethod},
    {4, "Title", &RankRewardModel::Title},
});

const RecordType RedemptionTokenRequest::record = RecordType::Of<RedemptionTokenRequest>("RedemptionTokenRequest", nullptr, {
    {1, "RedemptionTokenCommodityKey", &RedemptionTokenRequest::RedemptionTokenCommodityKey},
});

const RecordType AttachmentCreateRequest::record = RecordType::Of<AttachmentCreateRequest>("AttachmentCreateRequest", nullptr, {
    {1, "Base64Payload", &AttachmentCreateRequest::Base64Payload},
    {2, "MimeType", &AttachmentCreateRequest::MimeType},
});

const RecordType ChatMessageEvent::record = RecordType::Of<ChatMessageEvent>("ChatMessageEvent", nullptr, {
    {1, "Message", &ChatMessageEvent::Message},
    {2, "ConversationWithUserId", &ChatMessageEvent::ConversationWithUserId},
});

const RecordType MessageCreateRequest::record = RecordType::Of<MessageCreateRequest>("MessageCreateRequest", nullptr, {
    {1, "ConverationId", &MessageCreateRequest::ConverationId},
    {2, "RecipientUserId", &MessageCreateRequest::RecipientUserId},
    {3, "Message", &MessageCreateRequest::Message},
    {4, "Attachment", &MessageCreateRequest::Attachment},
});

const RecordType PrizeBoxSnapshotDto::record = RecordType::Of<PrizeBoxSnapshotDto>("PrizeBoxSnapshotDto", nullptr, {
    {1, "Id", &PrizeBoxSnapshotDto::Id},
    {2, "PrizeBoxTypeId", &PrizeBoxSnapshotDto::PrizeBoxTypeId},
    {3, "Contents", &PrizeBoxSnapshotDto::Contents},
    {4, "Signature", &PrizeBoxSnapshotDto::Signature},
});

const RecordType PrizeBoxTypeDto::record = RecordType::Of<PrizeBoxTypeDto>("PrizeBoxTypeDto", nullptr, {
    {1, "Id", &PrizeBoxTypeDto::Id},
    {2, "Name", &PrizeBoxTypeDto::Name},
    {3, "Loot", &PrizeBoxTypeDto::Loot},
    {4, "ClosedImage", &PrizeBoxTypeDto::ClosedImage},
    {5, "OpenedImage", &PrizeBoxTypeDto::OpenedImage},
    {6, "PluralName", &PrizeBoxTypeDto::PluralName},
    {7, "Description", &PrizeBoxTypeDto::Description},
});

const RecordType PrizeBoxTypeResponse::record = RecordType::Of<PrizeBoxTypeResponse>("PrizeBoxTypeResponse", nullptr, {
    {1, "PrizeBoxType", &PrizeBoxTypeResponse::PrizeBoxType},
});

const RecordType PrizeBoxTypesResponse::record = RecordType::Of<PrizeBoxTypesResponse>("PrizeBoxTypesResponse", nullptr, {
    {1, "PrizeBoxTypes", &PrizeBoxTypesResponse::PrizeBoxTypes},
});

const RecordType AddRewardInboxRequest::record = RecordType::Of<AddRewardInboxRequest>("AddRewardInboxRequest", nullptr, {
    {1, "Entry", &AddRewardInboxRequest::Entry},
});

const RecordType RedeemScratcherResponse::record = RecordType::Of<RedeemScratcherResponse>("RedeemScratcherResponse", nullptr, {
    {1, "Adjustments", &RedeemScratcherResponse::Adjustments},
});

const RecordType RewardInboxResponse::record = RecordType::Of<RewardInboxResponse>("RewardInboxResponse", nullptr, {
    {1, "UnclaimedRewards", &RewardInboxResponse::UnclaimedRewards},
    {2, "Version", &RewardInboxResponse::Version},
});

const RecordType ScratcherManifestResponse::record = RecordType::Of<ScratcherManifestResponse>("ScratcherManifestResponse", nullptr, {
    {1, "ScratcherInventoryAdjustments", &ScratcherManifestResponse::ScratcherInventoryAdjustments},
});

const RecordType CorvaneIdentityUpdateRequest::record = RecordType::Of<CorvaneIdentityUpdateRequest>("CorvaneIdentityUpdateRequest", nullptr, {
    {1, "SsoToken", &CorvaneIdentityUpdateRequest::SsoToken},
});

const RecordType GetLoadTestUsersResponse::record = RecordType::Of<GetLoadTestUsersResponse>("GetLoadTestUsersResponse", nullptr, {
    {1, "UserIds", &GetLoadTestUsersResponse::UserIds},
});

const RecordType TokenRequest::record = RecordType::Of<TokenRequest>("TokenRequest", nullptr, {
    {1, "Currency", &TokenRequest::Currency},
    {2, "IsSandbox", &TokenRequest::IsSandbox},
    {3, "CustomParameters", &TokenRequest::CustomParameters},
    {4, "ReturnUrl", &TokenRequest::ReturnUrl},
});

const RecordType TokenResponse::record = RecordType::Of<TokenResponse>("TokenResponse", nullptr, {
    {1, "Token", &TokenResponse::Token},
});

const RecordType SitAndGoTierScheduleDto::record = RecordType::Of<SitAndGoTierScheduleDto>("SitAndGoTierScheduleDto", nullptr, {
    {1, "Id", &SitAndGoTierScheduleDto::Id},
    {2, "TierId", &SitAndGoTierScheduleDto::TierId},
    {3, "StartDate", &SitAndGoTierScheduleDto::StartDate},
    {4, "EndDate", &SitAndGoTierScheduleDto::EndDate},
    {5, "IsRepeatable", &SitAndGoTierScheduleDto::IsRepeatable},
    {6, "RepeatInterval", &SitAndGoTierScheduleDto::RepeatInterval},
});

const RecordType SitAndGoTierMetadataModel::record = RecordType::Of<SitAndGoTierMetadataModel>("SitAndGoTierMetadataModel", nullptr, {
    {1, "TierId", &SitAndGoTierMetadataModel::TierId},
    {2, "TierName", &SitAndGoTierMetadataModel::TierName},
    {3, "TierDescription", &SitAndGoTierMetadataModel::TierDescription},
    {4, "EntryCommodityKey", &SitAndGoTierMetadataModel::EntryCommodityKey},
    {5, "EntryCommodityQuantity", &SitAndGoTierMetadataModel::EntryCommodityQuantity},
    {6, "NumFreeEntries", &SitAndGoTierMetadataModel::NumFreeEntries},
    {7, "MaxPlayers", &SitAndGoTierMetadataModel::MaxPlayers},
    {8, "MaxDurationMinutes", &SitAndGoTierMetadataModel::MaxDurationMinutes},
    {9, "TierIconUrl", &SitAndGoTierMetadataModel::TierIconUrl},
    {10, "RankRewards", &SitAndGoTierMetadataModel::RankRewards},
    {11, "Metadata", &SitAndGoTierMetadataModel::Metadata},
    {12, "LastEntryMinutes", &SitAndGoTierMetadataModel::LastEntryMinutes},
    {13, "FinalizationStrategy", &SitAndGoTierMetadataModel::FinalizationStrategy},
    {14, "RetryCosts", &SitAndGoTierMetadataModel::RetryCosts},
    {15, "Schedules", &SitAndGoTierMetadataModel::Schedules},
    {16, "MinJackpotAmount", &SitAndGoTierMetadataModel::MinJackpotAmount},
    {17, "HouseTake", &SitAndGoTierMetadataModel::HouseTake},
    {18, "RvEntryEnabled", &SitAndGoTierMetadataModel::RvEntryEnabled},
    {19, "RvEntriesAmount", &SitAndGoTierMetadataModel::RvEntriesAmount},
});

const RecordType SitAndGoTierModel::record = RecordType::Of<SitAndGoTierModel>("SitAndGoTierModel", nullptr, {
    {1, "TierMetadata", &SitAndGoTierModel::TierMetadata},
    {2, "AverageScore", &SitAndGoTierModel::AverageScore},
    {3, "NumUserEntriesToday", &SitAndGoTierModel::NumUserEntriesToday},
    {4, "NextEntryCommodityKey", &SitAndGoTierModel::NextEntryCommodityKey},
    {5, "NextEntryCommodityQuantity", &SitAndGoTierModel::NextEntryCommodityQuantity},
});

const RecordType SitAndGoListModel::record = RecordType::Of<SitAndGoListModel>("SitAndGoListModel", nullptr, {
    {1, "ActiveTiers", &SitAndGoListModel::ActiveTiers},
});

const RecordType SitAndGoPlayerModel::record = RecordType::Of<SitAndGoPlayerModel>("SitAndGoPlayerModel", nullptr, {
    {1, "UserId", &SitAndGoPlayerModel::UserId},
    {2, "RoomId", &SitAndGoPlayerModel::RoomId},
    {3, "EntryDate", &SitAndGoPlayerModel::EntryDate},
    {4, "Status", &SitAndGoPlayerModel::Status},
    {5, "Rank", &SitAndGoPlayerModel::Rank},
    {6, "NumEntries", &SitAndGoPlayerModel::NumEntries},
    {7, "Score", &SitAndGoPlayerModel::Score},
    {8, "RewardsWon", &SitAndGoPlayerModel::RewardsWon},
    {9, "SitAndGoTier", &SitAndGoPlayerModel::SitAndGoTier},
    {10, "RewardsWonRewardInboxId", &SitAndGoPlayerModel::RewardsWonRewardInboxId},
    {11, "CompletionDate", &SitAndGoPlayerModel::CompletionDate},
    {12, "NumPlayerEntries", &SitAndGoPlayerModel::NumPlayerEntries},
    {13, "RetryCost", &SitAndGoPlayerModel::RetryCost},
    {14, "JackpotPool", &SitAndGoPlayerModel::JackpotPool},
    {15, "OverrideRetryCost", &SitAndGoPlayerModel::OverrideRetryCost},
});

const RecordType SitAndGoPlayerEntriesModel::record = RecordType::Of<SitAndGoPlayerEntriesModel>("SitAndGoPlayerEntriesModel", nullptr, {
    {1, "Entries", &SitAndGoPlayerEntriesModel::Entries},
    {2, "Version", &SitAndGoPlayerEntriesModel::Version},
});

const RecordType SitAndGoRoom::record = RecordType::Of<SitAndGoRoom>("SitAndGoRoom", nullptr, {
    {1, "RoomId", &SitAndGoRoom::RoomId},
    {2, "CreatedDate", &SitAndGoRoom::CreatedDate},
    {3, "Qualifier", &SitAndGoRoom::Qualifier},
    {4, "NumEntries", &SitAndGoRoom::NumEntries},
});

const RecordType PvPCustomStatDto::record = RecordType::Of<PvPCustomStatDto>("PvPCustomStatDto", nullptr, {
    {1, "CreationDate", &PvPCustomStatDto::CreationDate},
    {2, "TotalPlayed", &PvPCustomStatDto::TotalPlayed},
});

const RecordType BiggestBlowoutStatDto::record = RecordType::Of<BiggestBlowoutStatDto>("BiggestBlowoutStatDto", &PvPCustomStatDto::record, {
    {101, "Month", &BiggestBlowoutStatDto::Month},
    {102, "Score", &BiggestBlowoutStatDto::Score},
    {103, "OpponentScore", &BiggestBlowoutStatDto::OpponentScore},
});

const RecordType CloseGamesStatDto::record = RecordType::Of<CloseGamesStatDto>("CloseGamesStatDto", &PvPCustomStatDto::record, {
    {101, "Count", &CloseGamesStatDto::Count},
});

const RecordType ClosestGameStatDto::record = RecordType::Of<ClosestGameStatDto>("ClosestGameStatDto", &PvPCustomStatDto::record, {
    {101, "Month", &ClosestGameStatDto::Month},
    {102, "Score", &ClosestGameStatDto::Score},
    {103, "OpponentScore", &ClosestGameStatDto::OpponentScore},
});

const RecordType PlayerSingleGameStats::record = RecordType::Of<PlayerSingleGameStats>("PlayerSingleGameStats", nullptr, {
    {1, "User", &PlayerSingleGameStats::User},
    {2, "Winner", &PlayerSingleGameStats::Winner},
    {3, "Looser", &PlayerSingleGameStats::Looser},
    {4, "Resigned", &PlayerSingleGameStats::Resigned},
    {5, "Score", &PlayerSingleGameStats::Score},
    {6, "GameCompleted", &PlayerSingleGameStats::GameCompleted},
    {7, "Tie", &PlayerSingleGameStats::Tie},
    {8, "AccumulationStats", &PlayerSingleGameStats::AccumulationStats},
    {9, "CountStats", &PlayerSingleGameStats::CountStats},
});

const RecordType StatsResponse::record = RecordType::Of<StatsResponse>("StatsResponse", nullptr, {
    {1, "Behaviors", &StatsResponse::Behaviors},
    {2, "StatsStrings", &StatsResponse::StatsStrings},
});

const RecordType UsersStatsResponse::record = RecordType::Of<UsersStatsResponse>("UsersStatsResponse", nullptr, {
    {1, "StatsResponsesPerUser", &UsersStatsResponse::StatsResponsesPerUser},
});

const RecordType XpChangedEvent::record = RecordType::Of<XpChangedEvent>("XpChangedEvent", nullptr, {
    {1, "CurrentXP", &XpChangedEvent::CurrentXP},
    {2, "UserId", &XpChangedEvent::UserId},
});

const RecordType XpResponse::record = RecordType::Of<XpResponse>("XpResponse", nullptr, {
    {1, "XpByUser", &XpResponse::XpByUser},
    {2, "LevelByUser", &XpResponse::LevelByUser},
});

const RecordType BasePurchaseCreateRequest::record = RecordType::Of<BasePurchaseCreateRequest>("BasePurchaseCreateRequest", nullptr, {
    {1, "IsDebug", &BasePurchaseCreateRequest::IsDebug},
    {2, "UserId", &BasePurchaseCreateRequest::UserId},
    {3, "Store", &BasePurchaseCreateRequest::Store},
    {4, "StoreUserId", &BasePurchaseCreateRequest::StoreUserId},
    {5, "StoreReceiptData", &BasePurchaseCreateRequest::StoreReceiptData},
    {6, "StoreReceiptSignature", &BasePurchaseCreateRequest::StoreReceiptSignature},
    {7, "AutoRedeem", &BasePurchaseCreateRequest::AutoRedeem},
});

const RecordType IAPGetResponse::record = RecordType::Of<IAPGetResponse>("IAPGetResponse", nullptr, {
    {1, "Prices", &IAPGetResponse::Prices},
});

const RecordType ProductIdsResponseDto::record = RecordType::Of<ProductIdsResponseDto>("ProductIdsResponseDto", nullptr, {
    {1, "ProductIds", &ProductIdsResponseDto::ProductIds},
    {2, "Version", &ProductIdsResponseDto::Version},
});

const RecordType ProductInfo::record = RecordType::Of<ProductInfo>("ProductInfo", nullptr, {
    {1, "Id", &ProductInfo::Id},
    {2, "Sku", &ProductInfo::Sku},
    {3, "Title", &ProductInfo::Title},
    {4, "SubTitle", &ProductInfo::SubTitle},
    {5, "Price", &ProductInfo::Price},
    {6, "Quantity", &ProductInfo::Quantity},
    {7, "BannerType", &ProductInfo::BannerType},
    {8, "BannerText", &ProductInfo::BannerText},
    {9, "IsOnSale", &ProductInfo::IsOnSale},
});

const RecordType RestoreRequest::record = RecordType::Of<RestoreRequest>("RestoreRequest", nullptr, {
    {1, "StoreReceiptData", &RestoreRequest::StoreReceiptData},
    {2, "StoreReceiptSignature", &RestoreRequest::StoreReceiptSignature},
});

const RecordType RestoreResponse::record = RecordType::Of<RestoreResponse>("RestoreResponse", nullptr, {
    {1, "TransactionResponses", &RestoreResponse::TransactionResponses},
    {2, "RestoredStoreListings", &RestoreResponse::RestoredStoreListings},
});

const RecordType StorefrontVariablesRequest::record = RecordType::Of<StorefrontVariablesRequest>("StorefrontVariablesRequest", nullptr, {
    {1, "StorefrontVariableValues", &StorefrontVariablesRequest::StorefrontVariableValues},
});

const RecordType UserSaleAssignment::record = RecordType::Of<UserSaleAssignment>("UserSaleAssignment", nullptr, {
    {1, "VariantId", &UserSaleAssignment::VariantId},
    {2, "StartTime", &UserSaleAssignment::StartTime},
    {3, "DurationSeconds", &UserSaleAssignment::DurationSeconds},
    {4, "SaleMessage", &UserSaleAssignment::SaleMessage},
});

const RecordType V3PurchaseCreateResponse::record = RecordType::Of<V3PurchaseCreateResponse>("V3PurchaseCreateResponse", nullptr, {
    {1, "Gifts", &V3PurchaseCreateResponse::Gifts},
    {2, "Inventory", &V3PurchaseCreateResponse::Inventory},
    {4, "Purchases", &V3PurchaseCreateResponse::Purchases},
    {5, "PurchasedItems", &V3PurchaseCreateResponse::PurchasedItems},
});

const RecordType ActiveTournamentsResponse::record = RecordType::Of<ActiveTournamentsResponse>("ActiveTournamentsResponse", nullptr, {
    {1, "ActiveTournaments", &ActiveTournamentsResponse::ActiveTournaments},
});

const RecordType FinishedTournamentPlayerDto::record = RecordType::Of<FinishedTournamentPlayerDto>("FinishedTournamentPlayerDto", nullptr, {
    {1, "Rank", &FinishedTournamentPlayerDto::Rank},
    {2, "Score", &FinishedTournamentPlayerDto::Score},
    {3, "PrizesWon", &FinishedTournamentPlayerDto::PrizesWon},
    {4, "PrizesWonRewardInboxId", &FinishedTournamentPlayerDto::PrizesWonRewardInboxId},
});

const RecordType TournamentEntryRequest::record = RecordType::Of<TournamentEntryRequest>("TournamentEntryRequest", nullptr, {
    {1, "TournamentId", &TournamentEntryRequest::TournamentId},
    {2, "UserId", &TournamentEntryRequest::UserId},
    {3, "GameId", &TournamentEntryRequest::GameId},
    {4, "ExpectedEntryCommodityKey", &TournamentEntryRequest::ExpectedEntryCommodityKey},
    {5, "ExpectedEntryCost", &TournamentEntryRequest::ExpectedEntryCost},
    {7, "IncentivizedVideoOverrideCost", &TournamentEntryRequest::IncentivizedVideoOverrideCost},
});

const RecordType TournamentHistoryDto::record = RecordType::Of<TournamentHistoryDto>("TournamentHistoryDto", nullptr, {
    {1, "TournamentMetadata", &TournamentHistoryDto::TournamentMetadata},
    {2, "TournamentPlayer", &TournamentHistoryDto::TournamentPlayer},
});

const RecordType TournamentHistoryResponse::record = RecordType::Of<TournamentHistoryResponse>("TournamentHistoryResponse", nullptr, {
    {1, "TournamentHistory", &TournamentHistoryResponse::TournamentHistory},
});

const RecordType TournamentInviteRequest::record = RecordType::Of<TournamentInviteRequest>("TournamentInviteRequest", nullptr, {
    {1, "UserIds", &TournamentInviteRequest::UserIds},
    {2, "TournamentId", &TournamentInviteRequest::TournamentId},
});

const RecordType TournamentsFilter::record = RecordType::Of<TournamentsFilter>("TournamentsFilter", nullptr, {
    {1, "Type", &TournamentsFilter::Type},
    {3, "Count", &TournamentsFilter::Count},
});

const RecordType DemographicInfo::record = RecordType::Of<DemographicInfo>("DemographicInfo", nullptr, {
    {1, "Lat", &DemographicInfo::Lat},
    {2, "Lng", &DemographicInfo::Lng},
    {3, "Gender", &DemographicInfo::Gender},
    {4, "Age", &DemographicInfo::Age},
    {5, "Ethnicity", &DemographicInfo::Ethnicity},
    {6, "Segment", &DemographicInfo::Segment},
});

const RecordType FileUpload::record = RecordType::Of<FileUpload>("FileUpload", nullptr, {
    {1, "Stream", &FileUpload::Stream},
    {2, "FileName", &FileUpload::FileName},
    {3, "ContentType", &FileUpload::ContentType},
});

const RecordType SuggestedNameDto::record = RecordType::Of<SuggestedNameDto>("SuggestedNameDto", nullptr, {
    {1, "SuggestedName", &SuggestedNameDto::SuggestedName},
});

const RecordType UserBanStatus::record = RecordType::Of<UserBanStatus>("UserBanStatus", nullptr, {
    {1, "IsBanned", &UserBanStatus::IsBanned},
    {2, "ExpiryDate", &UserBanStatus::ExpiryDate},
});

const RecordType UserGetResponse::record = RecordType::Of<UserGetResponse>("UserGetResponse", nullptr, {
    {1, "UserId", &UserGetResponse::UserId},
    {2, "Name", &UserGetResponse::Name},
    {3, "DisplayName", &UserGetResponse::DisplayName},
    {4, "Email", &UserGetResponse::Email},
    {5, "PictureUrlSmall", &UserGetResponse::PictureUrlSmall},
    {6, "PictureUrlMedium", &UserGetResponse::PictureUrlMedium},
    {7, "PictureUrlLarge", &UserGetResponse::PictureUrlLarge},
    {8, "FacebookUid", &UserGetResponse::FacebookUid},
    {9, "FacebookTimelineEnabled", &UserGetResponse::FacebookTimelineEnabled},
    {10, "BonusRollCount", &UserGetResponse::BonusRollCount},
    {11, "IsGuest", &UserGetResponse::IsGuest},
    {12, "IsNameAutoGenerated", &UserGetResponse::IsNameAutoGenerated},
    {13, "PromotedBuddiesEnabled", &UserGetResponse::PromotedBuddiesEnabled},
    {14, "Behaviors", &UserGetResponse::Behaviors},
    {15, "PresenceEnabled", &UserGetResponse::PresenceEnabled},
    {16, "FirstLoginDate", &UserGetResponse::FirstLoginDate},
    {17, "PvPWageringInvitesEnabled", &UserGetResponse::PvPWageringInvitesEnabled},
    {18, "OnboardingStep", &UserGetResponse::OnboardingStep},
    {19, "BanFromChatApplied", &UserGetResponse::BanFromChatApplied},
    {20, "BanFromChatExpiryDate", &UserGetResponse::BanFromChatExpiryDate},
    {21, "BanStatuses", &UserGetResponse::BanStatuses},
    {22, "HasUserUploadedAvatar", &UserGetResponse::HasUserUploadedAvatar},
});

const RecordType V3UserGetResponse::record = RecordType::Of<V3UserGetResponse>("V3UserGetResponse", nullptr, {
    {1, "UserId", &V3UserGetResponse::UserId},
    {2, "Name", &V3UserGetResponse::Name},
    {3, "DisplayName", &V3UserGetResponse::DisplayName},
    {4, "Email", &V3UserGetResponse::Email},
    {5, "PictureUrlSmall", &V3UserGetResponse::PictureUrlSmall},
    {6, "PictureUrlMedium", &V3UserGetResponse::PictureUrlMedium},
    {7, "PictureUrlLarge", &V3UserGetResponse::PictureUrlLarge},
    {8, "FacebookUid", &V3UserGetResponse::FacebookUid},
    {9, "FacebookTimelineEnabled", &V3UserGetResponse::FacebookTimelineEnabled},
    {10, "IsGuest", &V3UserGetResponse::IsGuest},
    {11, "IsNameAutoGenerated", &V3UserGetResponse::IsNameAutoGenerated},
    {12, "Inventory", &V3UserGetResponse::Inventory},
});

const RecordType LocalGameCommodityDeductions::record = RecordType::Of<LocalGameCommodityDeductions>("LocalGameCommodityDeductions", nullptr, {
    {1, "CommodityDeductions", &LocalGameCommodityDeductions::CommodityDeductions},
});

const RecordType PersistentFeatureOverrideCollection::record = RecordType::Of<PersistentFeatureOverrideCollection>("PersistentFeatureOverrideCollection", nullptr, {
    {1, "PersistentFeaturesOverrides", &PersistentFeatureOverrideCollection::PersistentFeaturesOverrides},
});

const RecordType ResponseVersion::record = RecordType::Of<ResponseVersion>("ResponseVersion", nullptr, {
    {1, "Value", &ResponseVersion::Value},
});

const RecordType BlobStorePutRequest::record = RecordType::Of<BlobStorePutRequest>("BlobStorePutRequest", nullptr, {
    {1, "CurrentUtcDateTime", &BlobStorePutRequest::CurrentUtcDateTime},
    {2, "Signature", &BlobStorePutRequest::Signature},
    {101, "Value", &BlobStorePutRequest::Value},
    {102, "Version", &BlobStorePutRequest::Version},
});

const RecordType BlobStoreRequest::record = RecordType::Of<BlobStoreRequest>("BlobStoreRequest", nullptr, {
    {1, "CurrentUtcDateTime", &BlobStoreRequest::CurrentUtcDateTime},
    {2, "Signature", &BlobStoreRequest::Signature},
});

const RecordType BlobStoreResponse::record = RecordType::Of<BlobStoreResponse>("BlobStoreResponse", nullptr, {
    {1, "Key", &BlobStoreResponse::Key},
    {2, "Value", &BlobStoreResponse::Value},
    {3, "Version", &BlobStoreResponse::Version},
});

}

namespace Harbix {

const RecordType DiskLRUCacheEntry::record = RecordType::Of<DiskLRUCacheEntry>("DiskLRUCacheEntry", nullptr, {
    {2, "LastAccessed", &DiskLRUCacheEntry::LastAccessed},
    {3, "Size", &DiskLRUCacheEntry::Size},
});

const RecordType DiskLRUCacheCollection::record = RecordType::Of<DiskLRUCacheCollection>("DiskLRUCacheCollection", nullptr, {
    {1, "Entries", &DiskLRUCacheCollection::Entries},
});

const RecordType ProfilePictureUrlModel::record = RecordType::Of<ProfilePictureUrlModel>("ProfilePictureUrlModel", nullptr, {
    {1, "Url", &ProfilePictureUrlModel::Url},
    {2, "CacheKey", &ProfilePictureUrlModel::CacheKey},
    {3, "ExpiryDate", &ProfilePictureUrlModel::ExpiryDate},
});

}

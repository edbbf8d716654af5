#include "spare/records/metagame.h"

#include "metagame/api/enums/dynamic_content.h"
#include "metagame/api/records/achievements.h"
#include "metagame/api/records/cards.h"
#include "metagame/api/records/costs.h"
#include "metagame/api/records/dynamic_content.h"
#include "metagame/api/records/gacha.h"
#include "metagame/api/records/home_turf.h"
#include "metagame/api/records/progression.h"
#include "metagame/api/records/reward_inbox.h"
#include "metagame/api/records/vanity.h"
#include "platform/foundation/api/enums/tournaments.h"
#include "platform/foundation/api/records/collections.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/reward_inbox.h"
#include "platform/foundation/api/records/users.h"
#include "spare/records/commodities.h"

namespace Lexaro {

const RecordType AchievementResponse::record = RecordType::Of<AchievementResponse>("AchievementResponse", nullptr, {
    {1, "Achievements", &AchievementResponse::Achievements},
    {2, "DailyAchievements", &AchievementResponse::DailyAchievements},
    {3, "SeasonalAchievements", &AchievementResponse::SeasonalAchievements},
    {4, "CompletedAchievements", &AchievementResponse::CompletedAchievements},
    {5, "XP", &AchievementResponse::XP},
    {6, "Level", &AchievementResponse::Level},
});

const RecordType LevelAchievementDto::record = RecordType::Of<LevelAchievementDto>("LevelAchievementDto", nullptr, {
    {1, "Id", &LevelAchievementDto::Id},
    {2, "Level", &LevelAchievementDto::Level},
    {3, "MetricQuantity", &LevelAchievementDto::MetricQuantity},
});

const RecordType LevelAchievementManifestResponse::record = RecordType::Of<LevelAchievementManifestResponse>("LevelAchievementManifestResponse", nullptr, {
    {1, "Achievements", &LevelAchievementManifestResponse::Achievements},
    {2, "Version", &LevelAchievementManifestResponse::Version},
});

const RecordType CardItemsManifestResponse::record = RecordType::Of<CardItemsManifestResponse>("CardItemsManifestResponse", nullptr, {
    {1, "Items", &CardItemsManifestResponse::Items},
});

const RecordType CardPlayerAlbumResponse::record = RecordType::Of<CardPlayerAlbumResponse>("CardPlayerAlbumResponse", &CollectionsPlayerAlbumResponse::record, {});

const RecordType ScalingCost::record = RecordType::Of<ScalingCost>("ScalingCost", nullptr, {
    {1, "ScalingCheckpoint", &ScalingCost::ScalingCheckpoint},
    {2, "Cost", &ScalingCost::Cost},
});

const RecordType CommodityScalingCost::record = RecordType::Of<CommodityScalingCost>("CommodityScalingCost", nullptr, {
    {1, "Key", &CommodityScalingCost::Key},
    {2, "InitialCost", &CommodityScalingCost::InitialCost},
    {3, "CostVariations", &CommodityScalingCost::CostVariations},
});

const RecordType RedeemCollectionRequest::record = RecordType::Of<RedeemCollectionRequest>("RedeemCollectionRequest", nullptr, {
    {1, "CommodityKey", &RedeemCollectionRequest::CommodityKey},
});

const RecordType RedeemCollectionResponse::record = RecordType::Of<RedeemCollectionResponse>("RedeemCollectionResponse", nullptr, {
    {1, "CommodityKey", &RedeemCollectionResponse::CommodityKey},
});

const RecordType TurfPositionInfo::record = RecordType::Of<TurfPositionInfo>("TurfPositionInfo", nullptr, {
    {1, "Rotated", &TurfPositionInfo::Rotated},
    {2, "XPos", &TurfPositionInfo::XPos},
    {3, "YPos", &TurfPositionInfo::YPos},
});

const RecordType HomeTurfItem::record = RecordType::Of<HomeTurfItem>("HomeTurfItem", nullptr, {
    {1, "CommodityKey", &HomeTurfItem::CommodityKey},
    {2, "IsEquipped", &HomeTurfItem::IsEquipped},
    {3, "Charge", &HomeTurfItem::Charge},
    {4, "Expires", &HomeTurfItem::Expires},
    {5, "CoolDown", &HomeTurfItem::CoolDown},
    {6, "PositionInfo", &HomeTurfItem::PositionInfo},
});

const RecordType CalendarPrizeDto::record = RecordType::Of<CalendarPrizeDto>("CalendarPrizeDto", nullptr, {
    {1, "CommodityKey", &CalendarPrizeDto::CommodityKey},
    {2, "Quantity", &CalendarPrizeDto::Quantity},
    {3, "IsAlwaysUnhidden", &CalendarPrizeDto::IsAlwaysUnhidden},
    {4, "IsClaimed", &CalendarPrizeDto::IsClaimed},
    {5, "AssetBundle", &CalendarPrizeDto::AssetBundle},
    {6, "AssetName", &CalendarPrizeDto::AssetName},
});

const RecordType DailyRetentionClaimResultDto::record = RecordType::Of<DailyRetentionClaimResultDto>("DailyRetentionClaimResultDto", nullptr, {
    {1, "Reward", &DailyRetentionClaimResultDto::Reward},
    {2, "RewardMessageId", &DailyRetentionClaimResultDto::RewardMessageId},
});

const RecordType DailyRetentionConfigDto::record = RecordType::Of<DailyRetentionConfigDto>("DailyRetentionConfigDto", nullptr, {
    {1, "CurrentPrizeIndex", &DailyRetentionConfigDto::CurrentPrizeIndex},
    {2, "CalendarStartDate", &DailyRetentionConfigDto::CalendarStartDate},
    {3, "CalendarEndDate", &DailyRetentionConfigDto::CalendarEndDate},
    {4, "CalendarName", &DailyRetentionConfigDto::CalendarName},
    {5, "Prizes", &DailyRetentionConfigDto::Prizes, SkipAbsent},
    {6, "CurrentPrizeIsClaimed", &DailyRetentionConfigDto::CurrentPrizeIsClaimed},
    {7, "ResetTimeOfDay", &DailyRetentionConfigDto::ResetTimeOfDay},
});

const RecordType ClaimLevelRequest::record = RecordType::Of<ClaimLevelRequest>("ClaimLevelRequest", nullptr, {
    {1, "Level", &ClaimLevelRequest::Level},
});

const RecordType ProgressionDto::record = RecordType::Of<ProgressionDto>("ProgressionDto", nullptr, {
    {1, "Points", &ProgressionDto::Points},
    {2, "RequiredPoints", &ProgressionDto::RequiredPoints},
    {3, "Level", &ProgressionDto::Level},
});

const RecordType ClaimLevelResponse::record = RecordType::Of<ClaimLevelResponse>("ClaimLevelResponse", nullptr, {
    {1, "Current", &ClaimLevelResponse::Current},
    {2, "Inventory", &ClaimLevelResponse::Inventory},
});

const RecordType ProgressionLevelDto::record = RecordType::Of<ProgressionLevelDto>("ProgressionLevelDto", nullptr, {
    {1, "Level", &ProgressionLevelDto::Level},
    {2, "Required", &ProgressionLevelDto::Required},
    {3, "Rewards", &ProgressionLevelDto::Rewards},
    {4, "Signature", &ProgressionLevelDto::Signature},
});

const RecordType ProgressionManifestDto::record = RecordType::Of<ProgressionManifestDto>("ProgressionManifestDto", nullptr, {
    {1, "Levels", &ProgressionManifestDto::Levels},
    {2, "Version", &ProgressionManifestDto::Version},
});

const RecordType ProgressionManifestResponse::record = RecordType::Of<ProgressionManifestResponse>("ProgressionManifestResponse", nullptr, {
    {1, "Progression", &ProgressionManifestResponse::Progression},
    {2, "Version", &ProgressionManifestResponse::Version},
});

const RecordType ProgressionResponse::record = RecordType::Of<ProgressionResponse>("ProgressionResponse", nullptr, {
    {1, "Progression", &ProgressionResponse::Progression},
});

const RecordType InboxTokenGrantedEvent::record = RecordType::Of<InboxTokenGrantedEvent>("InboxTokenGrantedEvent", nullptr, {
    {1, "RewardInboxIds", &InboxTokenGrantedEvent::RewardInboxIds},
});

const RecordType LexaroRewardInboxItemType::record = RecordType::Of<LexaroRewardInboxItemType>("LexaroRewardInboxItemType", nullptr, {
    {1, "InternalValue", &LexaroRewardInboxItemType::InternalValue},
});

const RecordType AddMultipleRewardInboxRequest::record = RecordType::Of<AddMultipleRewardInboxRequest>("AddMultipleRewardInboxRequest", nullptr, {
    {1, "Entries", &AddMultipleRewardInboxRequest::Entries},
});

const RecordType EquipVanityItemsRequest::record = RecordType::Of<EquipVanityItemsRequest>("EquipVanityItemsRequest", nullptr, {
    {1, "VanityFrame", &EquipVanityItemsRequest::VanityFrame},
});

const RecordType GetVanityItemsResponse::record = RecordType::Of<GetVanityItemsResponse>("GetVanityItemsResponse", nullptr, {
    {1, "VanityItemsByUserId", &GetVanityItemsResponse::VanityItemsByUserId},
});

const RecordType LexaroTournamentFilter::record = RecordType::Of<LexaroTournamentFilter>("LexaroTournamentFilter", nullptr, {
    {1, "Type", &LexaroTournamentFilter::Type},
    {3, "Count", &LexaroTournamentFilter::Count},
    {4, "ReferenceId", &LexaroTournamentFilter::ReferenceId},
});

}

namespace Harbix {

const RecordType FeatureRequest::record = RecordType::Of<FeatureRequest>("FeatureRequest", nullptr, {
    {1, "FeatureIds", &FeatureRequest::FeatureIds},
});

const RecordType ServerDynamicDTO::record = RecordType::Of<ServerDynamicDTO>("ServerDynamicDTO", nullptr, {
    {1, "TemplateId", &ServerDynamicDTO::TemplateId},
    {2, "Type", &ServerDynamicDTO::Type},
    {3, "FeatureId", &ServerDynamicDTO::FeatureId},
    {4, "StoreFrontId", &ServerDynamicDTO::StoreFrontId},
    {5, "Priority", &ServerDynamicDTO::Priority},
    {6, "AssetBundle", &ServerDynamicDTO::AssetBundle},
    {7, "AssetName", &ServerDynamicDTO::AssetName},
    {8, "ServerComponents", &ServerDynamicDTO::ServerComponents},
});

const RecordType FeatureResponse::record = RecordType::Of<FeatureResponse>("FeatureResponse", nullptr, {
    {1, "Features", &FeatureResponse::Features},
});

const RecordType LocalTriggerResponse::record = RecordType::Of<LocalTriggerResponse>("LocalTriggerResponse", nullptr, {
    {1, "Triggers", &LocalTriggerResponse::Triggers},
});

}

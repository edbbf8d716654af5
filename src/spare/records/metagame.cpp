/*
 * Supplies the static field tables for the records declared in the matching header, in two
 * namespaces. Each RECORD line pairs member names with numbers, and recordType() on an instance
 * hands back the table built for its type. Names must match the struct members exactly, so
 * renaming a member means changing both files. The numbers are independent of declaration order
 * and may have gaps.
 */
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

RECORD(AchievementResponse, Achievements = 1, DailyAchievements = 2, SeasonalAchievements = 3,
    CompletedAchievements = 4, XP = 5, Level = 6);
RECORD(LevelAchievementDto, Id = 1, Level = 2, MetricQuantity = 3);
RECORD(LevelAchievementManifestResponse, Achievements = 1, Version = 2);
RECORD(CardItemsManifestResponse, Items = 1);
// Lists no fields because the struct adds none to its base class. The line is still needed to
// define the record member that the struct declares.
RECORD(CardPlayerAlbumResponse);
RECORD(ScalingCost, ScalingCheckpoint = 1, Cost = 2);
RECORD(CommodityScalingCost, Key = 1, InitialCost = 2, CostVariations = 3);
RECORD(RedeemCollectionRequest, CommodityKey = 1);
RECORD(RedeemCollectionResponse, CommodityKey = 1);
RECORD(TurfPositionInfo, Rotated = 1, XPos = 2, YPos = 3);
RECORD(
    HomeTurfItem, CommodityKey = 1, IsEquipped = 2, Charge = 3, Expires = 4, CoolDown = 5, PositionInfo = 6);
RECORD(CalendarPrizeDto, CommodityKey = 1, Quantity = 2, IsAlwaysUnhidden = 3, IsClaimed = 4, AssetBundle = 5,
    AssetName = 6);
RECORD(DailyRetentionClaimResultDto, Reward = 1, RewardMessageId = 2);
// Prizes is the one field in these tables with an option, SkipAbsent, joined to its number by |.
// Keep the flag when changing the number.
RECORD(DailyRetentionConfigDto, CurrentPrizeIndex = 1, CalendarStartDate = 2, CalendarEndDate = 3,
    CalendarName = 4, Prizes = 5 | SkipAbsent, CurrentPrizeIsClaimed = 6, ResetTimeOfDay = 7);
RECORD(ClaimLevelRequest, Level = 1);
RECORD(ProgressionDto, Points = 1, RequiredPoints = 2, Level = 3);
RECORD(ClaimLevelResponse, Current = 1, Inventory = 2);
RECORD(ProgressionLevelDto, Level = 1, Required = 2, Rewards = 3, Signature = 4);
RECORD(ProgressionManifestDto, Levels = 1, Version = 2);
RECORD(ProgressionManifestResponse, Progression = 1, Version = 2);
// Number 1 is a map of ProgressionDto here but a map of ProgressionManifestDto in
// ProgressionManifestResponse, so the tables can't stand in for each other.
RECORD(ProgressionResponse, Progression = 1);
RECORD(InboxTokenGrantedEvent, RewardInboxIds = 1);
RECORD(LexaroRewardInboxItemType, InternalValue = 1);
RECORD(AddMultipleRewardInboxRequest, Entries = 1);
RECORD(EquipVanityItemsRequest, VanityFrame = 1);
RECORD(GetVanityItemsResponse, VanityItemsByUserId = 1);
// The numbers go 1, 3, 4. Count and ReferenceId must not be closed up to 2 and 3, since that would
// change the number each one is known by.
RECORD(LexaroTournamentFilter, Type = 1, Count = 3, ReferenceId = 4);

}

namespace Harbix {

RECORD(FeatureRequest, FeatureIds = 1);
RECORD(ServerDynamicDTO, TemplateId = 1, Type = 2, FeatureId = 3, StoreFrontId = 4, Priority = 5,
    AssetBundle = 6, AssetName = 7, ServerComponents = 8);
RECORD(FeatureResponse, Features = 1);
RECORD(LocalTriggerResponse, Triggers = 1);

}

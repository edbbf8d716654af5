/*
 * Gives the fields of the achievement records their numbers. The names have to match the members
 * in the header, and no number may occur twice within a record.
 */
#include "platform/foundation/api/records/achievements.h"

#include "platform/foundation/api/enums/achievements.h"
#include "platform/foundation/api/enums/commodities.h"
#include "platform/foundation/api/records/inventory.h"

namespace Kindrel {

// The number 3 is skipped, so ItemType is 4 although it is the third field.
RECORD(AchievementReward, CommodityKey = 1, Quantity = 2, ItemType = 4);
RECORD(Achievement, Id = 1, Title = 2, Description = 3, Type = 4, Scope = 5, TrackingMethod = 6, IncrementMode = 7, Metric = 8,
    MetricQuantity = 9, ShowProgress = 10, Order = 11, DailyAchievementDate = 12, DailyAchievementSequence = 13,
    AchievementRewards = 14, Metadata = 15, StartDate = 16, EndDate = 17, TimeStamp = 18);
RECORD(AchievementCompleteRequest, Ids = 1);
// Numbers 1 to 18 match those of Achievement; IsShowable follows as 19.
RECORD(AchievementDto, Id = 1, Title = 2, Description = 3, Type = 4, Scope = 5, TrackingMethod = 6, IncrementMode = 7, Metric = 8,
    MetricQuantity = 9, ShowProgress = 10, Order = 11, DailyAchievementDate = 12, DailyAchievementSequence = 13,
    AchievementRewards = 14, Metadata = 15, StartDate = 16, EndDate = 17, TimeStamp = 18, IsShowable = 19);
// Starts at 101, clear of the 1 to 18 that the base record Achievement uses.
RECORD(AchievementWithProgress, MetricProgress = 101, Status = 102, ValidTo = 103);
RECORD(AchievementManifestResponseV2, Achievements = 1, Version = 2);

}

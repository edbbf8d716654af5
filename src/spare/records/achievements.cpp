/*
 * Defines the static `record` that each type in achievements.h declares, pairing its fields with
 * numbers. The platform headers are included because achievements.h only declares some of the
 * types its fields refer to. A field added there needs an entry here, with a number its record
 * doesn't use yet.
 */
#include "spare/records/achievements.h"

#include "platform/foundation/api/records/achievements.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/users.h"

namespace Kindrel {

RECORD(UserAchievementsV4Dto, UserId = 1, Stars = 2, Progress = 3, Pass = 4, Complete = 5, Version = 6,
    StarsInInventory = 7, TotalStarsPossible = 8, MetaAchievementProgressPercentage = 9);
RECORD(DailyAchievementReward, CommodityKey = 1, Quantity = 2);
RECORD(AchievementGetResponse, Achievements = 1, UserAchievements = 2, DailyAchievementReward = 3,
    UserReceivedDailyAchievementReward = 4, RewardsReceived = 5, DailyRewardsReceived = 6,
    DailyAchievementRewards = 7, CompletedAllDailyAchievements = 8);
RECORD(AchievementManifestResponse, Achievements = 1);
RECORD(AchievementProgressDto, Id = 1, MetricProgress = 2, Status = 3, ValidTo = 4);
RECORD(AchievementProgressResponse, Progress = 1, UserAchievements = 2);
RECORD(AchievementsProgressEvent, NewProgress = 1);
RECORD(AchievementsReadyToCompleteEvent, AchievementIds = 1);
RECORD(AchievementUpdateRequest, Progress = 1);
RECORD(PvPCustomStatDto, CreationDate = 1, TotalPlayed = 2);
// The inherited fields have the numbers 1 and 2. The records derived from PvPCustomStatDto begin
// at 101, so their own fields can't collide with those, even if the base gains a few more.
RECORD(BiggestBlowoutStatDto, Month = 101, Score = 102, OpponentScore = 103);
RECORD(CloseGamesStatDto, Count = 101);
RECORD(ClosestGameStatDto, Month = 101, Score = 102, OpponentScore = 103);
RECORD(PlayerSingleGameStats, User = 1, Winner = 2, Looser = 3, Resigned = 4, Score = 5, GameCompleted = 6,
    Tie = 7, AccumulationStats = 8, CountStats = 9);
RECORD(StatsResponse, Behaviors = 1, StatsStrings = 2);
RECORD(UsersStatsResponse, StatsResponsesPerUser = 1);
RECORD(XpChangedEvent, CurrentXP = 1, UserId = 2);
RECORD(XpResponse, XpByUser = 1, LevelByUser = 2);

}

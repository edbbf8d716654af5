#include "spare/records/achievements.h"

#include "platform/foundation/api/records/achievements.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/users.h"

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

}

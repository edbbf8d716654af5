#include "platform/foundation/api/records/statistics.h"

#include "platform/foundation/api/records/users.h"

namespace Kindrel {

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

const RecordType LevelUpEvent::record = RecordType::Of<LevelUpEvent>("LevelUpEvent", nullptr, {
    {1, "CurrentLevel", &LevelUpEvent::CurrentLevel},
    {2, "UserId", &LevelUpEvent::UserId},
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

const RecordType UserStats::record = RecordType::Of<UserStats>("UserStats", nullptr, {
    {1, "Stats", &UserStats::Stats},
    {2, "LastUpdated", &UserStats::LastUpdated},
    {3, "Version", &UserStats::Version},
});

const RecordType UserDailyStats::record = RecordType::Of<UserDailyStats>("UserDailyStats", &UserStats::record, {
    {101, "Date", &UserDailyStats::Date},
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

#include "platform/foundation/api/records/statistics.h"

#include "platform/foundation/api/records/users.h"

namespace Kindrel {

const RecordType LevelUpEvent::record = RecordType::Of<LevelUpEvent>("LevelUpEvent", nullptr, {
    {1, "CurrentLevel", &LevelUpEvent::CurrentLevel},
    {2, "UserId", &LevelUpEvent::UserId},
});

const RecordType UserStats::record = RecordType::Of<UserStats>("UserStats", nullptr, {
    {1, "Stats", &UserStats::Stats},
    {2, "LastUpdated", &UserStats::LastUpdated},
    {3, "Version", &UserStats::Version},
});

const RecordType UserDailyStats::record = RecordType::Of<UserDailyStats>("UserDailyStats", &UserStats::record, {
    {101, "Date", &UserDailyStats::Date},
});

}

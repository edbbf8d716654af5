/*
 * Assigns the serialization numbers of the records for counters and level-ups.
 */
#include "platform/foundation/api/records/statistics.h"

#include "platform/foundation/api/records/users.h"

namespace Kindrel {

RECORD(LevelUpEvent, CurrentLevel = 1, UserId = 2);
RECORD(UserStats, Stats = 1, LastUpdated = 2, Version = 3);
// Starts at 101, since the inherited fields of UserStats use 1 to 3.
RECORD(UserDailyStats, Date = 101);

}

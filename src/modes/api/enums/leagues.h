// Enumerations for the leaderboards of leagues and arenas.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Lexaro {

// A value-initialized rule is UNKNOWN, as is a value-initialized PeriodType. LeaderboardLoadType
// differs: its zero is Standard, a real choice, so a forgotten assignment there goes unnoticed.
enum class LeaderboardUpdateRule : int32_t { UNKNOWN = 0, HIGHEST_SCORE = 1, CUMULATIVE = 2 };
ENUM_NAMES(LeaderboardUpdateRule, UNKNOWN, HIGHEST_SCORE, CUMULATIVE)

enum class LeaderboardLoadType : int32_t { Standard = 0, AroundMe = 1 };
ENUM_NAMES(LeaderboardLoadType, Standard, AroundMe)

enum class PeriodType : int32_t { UNKNOWN = 0, DAILY = 1, WEEKLY = 2, MONTHLY = 3 };
ENUM_NAMES(PeriodType, UNKNOWN, DAILY, WEEKLY, MONTHLY)

}

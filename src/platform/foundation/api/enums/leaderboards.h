/*
 * Lists how much of a leaderboard to load; a value-initialised choice means None.
 */
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Kindrel {

enum class LeaderboardLoadBehavior : int32_t { None = 0, Top = 1, TopAndAroundMe = 2 };
ENUM_NAMES(LeaderboardLoadBehavior, None, Top, TopAndAroundMe)

}

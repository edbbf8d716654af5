// Enumerations for arenas, which records call SitAndGo.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Kindrel {

// Zero is Unknown, so a zero-initialised value doesn't pass for Daily.
enum class RepeatInterval : int32_t { Unknown = 0, Daily = 1, Weekly = 2 };
ENUM_NAMES(RepeatInterval, Unknown, Daily, Weekly)

enum class SitAndGoFinalizeStrategy : int32_t { Unknown = 0, MaxPlayersReached = 1, DurationReached = 2 };
// This list is separate from the enum, so a new enumerator needs an entry here too.
ENUM_NAMES(SitAndGoFinalizeStrategy, Unknown, MaxPlayersReached, DurationReached)

}

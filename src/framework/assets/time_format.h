// Formats spans of time for counters and badges.
#pragma once
#include "base/date_time.h"
#include "base/enum_names.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

enum class TimeRangeDisplay : int32_t {
    AUTOMATIC = 0,             // begins with the largest unit that isn't 0
    DAYS = 1,                  // 01:02:03:04
    HOURS = 2,                 // 26:03:04
    MINUTES = 3,
    SECONDS = 4,
    SHORT = 5,                 // "1h 0m"
    LONG = 6,                  // 02:03:04, without the days
    SHORT_WITHOUT_ZEROES = 7,  // "1h 30s"
    SUPER_SHORT = 8,           // "1h"
};
ENUM_NAMES(TimeRangeDisplay, AUTOMATIC, DAYS, HOURS, MINUTES, SECONDS, SHORT, LONG, SHORT_WITHOUT_ZEROES,
    SUPER_SHORT)

// With `lexicalDisplay`, AUTOMATIC to SECONDS give one rounded number with its unit, such as "2d". A
// negative span counts as 0.
Text FormatTime(TimeSpan span, TimeRangeDisplay rangeDisplay, bool lexicalDisplay = false);

}

// English phrases for dates, which are only for developers, and functions that round and compare dates.
#pragma once
#include "base/date_time.h"

namespace Kindrel {
using namespace Base;

std::string HumanTimeDifference(DateTime now, DateTime then);  // "a minute ago", "in 3 hours", "Tomorrow"
std::string PrettyDaysAgo(DateTime now, DateTime then);  // "less than 1 day", "13 days", "2 weeks"

// These round down to a multiple of the period, counted from DateTime::Min() or from midnight.
DateTime Truncate(DateTime time, TimeSpan period);
DateTime AlignWithMidnight(DateTime time, TimeSpan period);

inline bool IsFuture(DateTime time) {
    return time.ToUniversalTime() > DateTime::UtcNow();
}
inline bool IsPast(DateTime time) {
    return time.ToUniversalTime() < DateTime::UtcNow();
}
bool IsNear(DateTime a, DateTime b, TimeSpan tolerance = TimeSpan(TimeSpan::PerSecond));

}

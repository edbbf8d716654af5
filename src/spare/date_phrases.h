// Dates for developers' eyes, in English, and their alignment to periods. Players' texts go through Localization.
#pragma once
#include "base/date_time.h"

namespace Kindrel {
using namespace Base;

std::string HumanTimeDifference(DateTime now, DateTime then);  // "a minute ago", "in 3 hours", "Tomorrow"
std::string PrettyDaysAgo(DateTime now, DateTime then);  // "less than 1 day", "13 days", "2 weeks"

DateTime Truncate(DateTime time, TimeSpan period);  // to a whole period since the first day of all
DateTime AlignWithMidnight(DateTime time, TimeSpan period);  // since the day's midnight
inline bool IsFuture(DateTime time) {
    return time.ToUniversalTime() > DateTime::UtcNow();
}
inline bool IsPast(DateTime time) {
    return time.ToUniversalTime() < DateTime::UtcNow();
}
bool IsNear(DateTime a, DateTime b, TimeSpan tolerance = TimeSpan(TimeSpan::PerSecond));

}

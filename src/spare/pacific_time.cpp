#include "spare/pacific_time.h"

namespace Kindrel {

static DateTime Sunday(int year, int month, int which) {
    const DateTime first(year, month, 1);
    return first.AddDays((7 - first.DayOfWeek()) % 7 + 7 * (which - 1));
}

// From the second Sunday in March to the first in November, as since 2007; it begins and ends at 2 o'clock.
static bool IsSummerTime(DateTime winterTime) {
    const int year = winterTime.Year();
    return winterTime >= Sunday(year, 3, 2).AddHours(2) && winterTime < Sunday(year, 11, 1).AddHours(1);
}

DateTime UtcToPst(DateTime time) {
    const DateTime winterTime = time.ToUniversalTime().AddHours(-8).WithKind(DateTimeKind::Unspecified);
    return IsSummerTime(winterTime) ? winterTime.AddHours(1) : winterTime;
}

DateTime PstToUtc(DateTime time) {
    if (time.Kind() == DateTimeKind::Utc) return time;
    // in winter; the hour that comes twice counts as winter's
    const DateTime utc = time.AddHours(8).WithKind(DateTimeKind::Utc);
    return UtcToPst(utc) != time ? utc.AddHours(-1) : utc;
}

}

#include "spare/pacific_time.h"

namespace Kindrel {

// `which` is 1 for the first Sunday of the month.
static DateTime Sunday(int year, int month, int which) {
    const DateTime first(year, month, 1);
    return first.AddDays((7 - first.DayOfWeek()) % 7 + 7 * (which - 1));
}

// Summer time lasts from the second Sunday in March to the first Sunday in November, as it has since 2007. It
// begins and ends at 2 o'clock local time, which is 1 o'clock winter time in November.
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
    // Assumes winter time at first. In November, one hour exists twice, and counts as winter time here.
    const DateTime utc = time.AddHours(8).WithKind(DateTimeKind::Utc);
    return UtcToPst(utc) != time ? utc.AddHours(-1) : utc;
}

}

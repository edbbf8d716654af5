/*
 * Puts the distance between two dates into English words and rounds dates by removing a remainder
 * of ticks. HumanTimeDifference reduces the distance to whole seconds, picks a row from a table of
 * limits and fills in the number of units. The other functions calculate directly with days or
 * ticks and share no state.
 */
#include "spare/date_phrases.h"

#include "base/strings.h"

namespace Kindrel {

namespace {

// The phrase for differences below a limit.
struct Phrase {
    int64_t below, unit;            // seconds
    std::string_view past, future;  // {} stands for the number of units
};
constexpr int64_t Minute = 60;
constexpr int64_t Hour = 60 * Minute;
constexpr int64_t Day = 24 * Hour;
constexpr int64_t Month = 30 * Day;
constexpr int64_t Year = 365 * Day;
// The limits must ascend, because the first row above the difference wins: 5400 seconds pass the
// limit of 45 minutes and stop at that of two hours, "an hour ago". The last limit is so high that
// the search finds a row for any difference.
constexpr Phrase phrases[] = {
    {1, 1, "now", "now"},
    {Minute, 1, "{} seconds ago", "in {} seconds"},
    {2 * Minute, Minute, "a minute ago", "in one minute"},
    {45 * Minute, Minute, "{} minutes ago", "in {} minutes"},
    {2 * Hour, Hour, "an hour ago", "in one hour"},
    {Day, Hour, "{} hours ago", "in {} hours"},
    {2 * Day, Day, "Yesterday", "Tomorrow"},
    {Month, Day, "{} days ago", "in {} days"},
    {2 * Month, Month, "a month ago", "in one month"},
    {Year, Month, "{} months ago", "in {} months"},
    {2 * Year, Year, "a year ago", "in one year"},
    {std::numeric_limits<int64_t>::max(), Year, "{} years ago", "in {} years"},
};

}

std::string HumanTimeDifference(DateTime now, DateTime then) {
    const int64_t seconds = (then - now).Duration().Ticks() / TimeSpan::PerSecond;
    auto& phrase = *std::ranges::find_if(phrases, [&](auto& row) { return seconds < row.below; });
    // Integer division rounds down, so 800 days become "2 years". Rows without {} stay as they
    // are.
    return Replace(then > now ? phrase.future : phrase.past, "{}", Concat(seconds / phrase.unit));
}

std::string PrettyDaysAgo(DateTime now, DateTime then) {
    // Negative if `then` is later, which also gives "less than 1 day".
    const int days = (now - then).Days();
    if (days < 1) return "less than 1 day";
    if (days < 2) return "1 day";
    return days < 14 ? Concat(days, " days") : Concat(days / 7, " weeks");
}

// The check for an empty period avoids a division by zero.
DateTime Truncate(DateTime time, TimeSpan period) {
    return period == TimeSpan() ? time : DateTime(time.Ticks() - time.Ticks() % period.Ticks(), time.Kind());
}

// The periods start afresh at midnight. With 7 hours, 10:47:31 loses 3:47:31 and becomes 7:00.
DateTime AlignWithMidnight(DateTime time, TimeSpan period) {
    return period == TimeSpan() ? time : time - TimeSpan(time.TimeOfDay().Ticks() % period.Ticks());
}

bool IsNear(DateTime a, DateTime b, TimeSpan tolerance) {
    return (a - b).Duration() <= tolerance;
}

}

/*
 * Checks the phrases and the rounding against a fixed date, and the conversion between UTC and
 * Pacific time around the changes of the clocks. IsPast and IsFuture are the exception, as they
 * compare with the real clock.
 */
#include "spare/date_phrases.h"

#include <gtest/gtest.h>

#include "spare/pacific_time.h"

using namespace Kindrel;

TEST(DatePhrases, DescribeTimeDifferencesInWords) {
    const DateTime now(2024, 6, 15, 10, 47, 31);
    // The numbers are seconds from `now`, negative for the past. Exactly 30 days is no longer
    // below the limit for days, so it already counts as a month.
    const std::pair<double, const char*> cases[] = {
        {-90, "a minute ago"},
        {-40, "40 seconds ago"},
        {0, "now"},
        {3 * 3600, "in 3 hours"},
        {30 * 3600, "Tomorrow"},
        {-30. * 86400, "a month ago"},
        {40.5 * 86400, "in one month"},
        {800. * 86400, "in 2 years"},
    };
    for (auto [seconds, phrase] : cases) {
        EXPECT_EQ(HumanTimeDifference(now, now.AddSeconds(seconds)), phrase) << seconds;
    }
    EXPECT_EQ(PrettyDaysAgo(now, now.AddDays(-13.9)), "13 days");
    EXPECT_EQ(PrettyDaysAgo(now, now.AddDays(-15)), "2 weeks");
    EXPECT_EQ(Truncate(now, TimeSpan(0, 15, 0)), DateTime(2024, 6, 15, 10, 45));
    EXPECT_EQ(AlignWithMidnight(now, TimeSpan(7, 0, 0)), DateTime(2024, 6, 15, 7));
    // The default tolerance of one second is inclusive, so a single millisecond more makes the
    // difference.
    EXPECT_TRUE(IsNear(now, now.AddSeconds(1)));
    EXPECT_FALSE(IsNear(now, now.AddMilliseconds(1001)));
    EXPECT_TRUE(IsPast(now));
    EXPECT_FALSE(IsFuture(now));
    EXPECT_TRUE(IsFuture(DateTime::Now().AddMinutes(1)));
}

// In March, the offset shrinks from 8 to 7 hours at 10:00 UTC, so 1:59 is followed by 3:00. In
// November, it grows back at 9:00 UTC, and 1:59 is followed by 1:00. The other rows check that the
// date changes along with the hour.
TEST(PacificTime, ObservesDaylightSavingTime) {
    struct {
        DateTime utc, pacific;
    } cases[] = {
        {{2024, 3, 10, 9, 59}, {2024, 3, 10, 1, 59}},
        {{2024, 3, 10, 10}, {2024, 3, 10, 3}},
        {{2024, 7, 1, 3}, {2024, 6, 30, 20}},
        {{2024, 11, 3, 8, 59}, {2024, 11, 3, 1, 59}},
        {{2024, 11, 3, 9}, {2024, 11, 3, 1}},
        {{2025, 1, 1, 7}, {2024, 12, 31, 23}},
    };
    for (auto& [utc, pacific] : cases) {
        EXPECT_EQ(UtcToPst(utc.WithKind(DateTimeKind::Utc)), pacific) << utc.ToString();
        // On that day in November, the clocks show 1:59 twice.
        if (utc.Minute() == 0) EXPECT_EQ(PstToUtc(pacific), utc) << pacific.ToString();
    }
}

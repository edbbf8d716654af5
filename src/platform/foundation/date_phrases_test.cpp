#include "platform/foundation/date_phrases.h"

#include <gtest/gtest.h>

using namespace Kindrel;

TEST(DatePhrases, SayHowLongItIs) {
    const DateTime now(2024, 6, 15, 10, 47, 31);
    for (auto [seconds, phrase] : {std::pair<double, const char*>{-90, "a minute ago"}, {-40, "40 seconds ago"}, {0, "now"}, {3 * 3600, "in 3 hours"},
                                   {30 * 3600, "Tomorrow"}, {-30. * 86400, "a month ago"}, {40.5 * 86400, "in one month"}, {800. * 86400, "in 2 years"}}) {
        EXPECT_EQ(HumanTimeDifference(now, now.AddSeconds(seconds)), phrase) << seconds;
    }
    EXPECT_EQ(PrettyDaysAgo(now, now.AddDays(-13.9)), "13 days");
    EXPECT_EQ(PrettyDaysAgo(now, now.AddDays(-15)), "2 weeks");
    EXPECT_EQ(Truncate(now, TimeSpan(0, 15, 0)), DateTime(2024, 6, 15, 10, 45));
    EXPECT_EQ(AlignWithMidnight(now, TimeSpan(7, 0, 0)), DateTime(2024, 6, 15, 7));
    EXPECT_TRUE(IsNear(now, now.AddSeconds(1)));
    EXPECT_FALSE(IsNear(now, now.AddMilliseconds(1001)));
}

#include "platform/foundation/date_periods.h"

#include <gtest/gtest.h>

using namespace Kindrel;

TEST(DatePeriods, CountsWholePeriods) {
    DateTime start(2024, 6, 1);
    auto hour = TimeSpan::FromHours(1);
    EXPECT_EQ(GetInterval(start, start, hour), 0);
    EXPECT_EQ(GetInterval(start + hour - TimeSpan(1), start, hour), 0);
    EXPECT_EQ(GetInterval(start + hour, start, hour), 1);
    EXPECT_EQ(GetInterval(start - TimeSpan(1), start, hour), -1);
    EXPECT_EQ(GetInterval(start + hour, start, TimeSpan()), 0);
}

#include "server/modes/calendar.h"

#include <gtest/gtest.h>

using namespace Lexaro;
using namespace Lexaro::Server;

TEST(ServerCalendar, RoundsFollowEachOtherFromMondayOn) {
    auto at = [](const char* time) { return *DateTime::Parse(time); };
    Server::Calendar weekly;
    const Round week = weekly.At(at("2026-12-26T18:00:00Z"));
    EXPECT_EQ(week.Start, at("2026-12-21T00:00:00Z"));
    EXPECT_EQ(week.End, at("2026-12-28T00:00:00Z"));
    EXPECT_EQ(weekly.At(week.End).Number, week.Number + 1);

    weekly.ShiftHours = 4 * 24 + 18;
    weekly.BreakHours = 5 * 24;
    const Round weekend = weekly.At(at("2026-12-30T00:00:00Z"));
    EXPECT_EQ(weekend.Start, at("2026-12-25T18:00:00Z"));
    EXPECT_EQ(weekend.End, at("2026-12-27T18:00:00Z"));
}

#include "server/modes/calendar.h"

#include <gtest/gtest.h>

#include "platform/foundation/clock.h"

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

TEST(ServerCalendar, ARoundThatLiesAheadIsOfThePast) {
    CommonServiceFactory::Register<IClock>(Make<Clock>());
    Server::Calendar weekly;
    const Round current = weekly.Current();
    const struct { int number; DateTime start; bool isPast; } cases[] = {
        {current.Number - 3, weekly.Numbered(current.Number - 3).Start, true},
        {current.Number, current.Start, false},
        {current.Number + 1, weekly.Numbered(current.Number - 1).Start, true},
        {current.Number + 900, weekly.Numbered(current.Number - 1).Start, true},
    };
    for (auto& [number, start, isPast] : cases) {
        SCOPED_TRACE(number - current.Number);
        EXPECT_EQ(weekly.Kept(number).Number, number);
        EXPECT_EQ(weekly.Kept(number).Start, start);
        EXPECT_EQ(weekly.IsPast(number), isPast);
    }
    Server::DistrustClock(3600);
    EXPECT_FALSE(weekly.IsPast(current.Number + 1)) << "the clock may be behind";
    EXPECT_TRUE(weekly.IsPast(current.Number - 1));
    Server::DistrustClock(0);
    EXPECT_TRUE(weekly.IsPast(current.Number + 1));
}

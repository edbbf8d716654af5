/*
 * Checks calendar arithmetic, the limits of the range, and that DateTime and TimeSpan read back
 * the text they write. No case holds a local time, so the results don't depend on the device's
 * time zone.
 */
#include "base/date_time.h"

#include <gtest/gtest.h>

using namespace Base;

TEST(DateTime, CalculatesWithTheCalendar) {
    DateTime time(2024, 1, 31, 23, 59, 59, 123, DateTimeKind::Utc);
    EXPECT_EQ(time.AddMonths(1).Format("d MMM yyyy, ddd"), "29 Feb 2024, Thu");
    EXPECT_EQ(time.AddMonths(-2).Date(), DateTime(2023, 11, 30));
    EXPECT_EQ(DateTime().DayOfWeek(), 1);  // a Monday
    EXPECT_EQ(DateTime::Max().ToString(), "9999-12-31T23:59:59.9999999");
    EXPECT_EQ(DateTime::FromUnixSeconds(-0.5).Ticks(), DateTime::UnixEpochTicks - TimeSpan::PerSecond / 2);
    EXPECT_THROW(DateTime::Max().AddDays(1), OutOfRange);
    // 0 plus the smallest span doesn't overflow int64_t; it is the constructor that refuses the
    // negative ticks.
    EXPECT_THROW(DateTime().Add(TimeSpan::Min()), OutOfRange);
    EXPECT_THROW(DateTime(-1), OutOfRange);
    EXPECT_THROW(DateTime(2023, 2, 29), OutOfRange);
}

TEST(DateTime, ReadsItsOwnAndOtherFormats) {
    const std::tuple<std::string_view, DateTime, DateTimeKind> cases[] = {
        {"2024-01-31T23:59:59.1230000Z", DateTime(2024, 1, 31, 23, 59, 59, 123), DateTimeKind::Utc},
        {"2024-01-31 23:59", DateTime(2024, 1, 31, 23, 59), DateTimeKind::Unspecified},
        {"2024-01-31T23:59:59+02:30", DateTime(2024, 1, 31, 21, 29, 59), DateTimeKind::Utc},
        {"01/31/2024 23:59:59", DateTime(2024, 1, 31, 23, 59, 59), DateTimeKind::Unspecified},
        {"2024-1-3", DateTime(2024, 1, 3), DateTimeKind::Unspecified},
        {"Sun, 06 Nov 1994 08:49:37 GMT", DateTime(1994, 11, 6, 8, 49, 37), DateTimeKind::Utc},
    };
    for (auto& [text, time, kind] : cases) {
        auto read = DateTime::Parse(text);
        ASSERT_TRUE(read) << text;
        EXPECT_EQ(*read, time) << text;
        // The comparison above ignores the kind, so it needs a check of its own.
        EXPECT_EQ(read->Kind(), kind) << text;
        EXPECT_EQ(DateTime::Parse(read->ToString()), time) << text;
    }
    // Refused in turn for having no date, a day that doesn't exist, hour 24, month 31, a stray
    // character, and a moment that falls before year 1 once the offset is subtracted.
    for (auto wrong :
        {"", "2023-02-29", "2024-01-31T24:00", "31/01/2024", "2024-01-31x", "0001-01-01T00:00:00+01:00"}) {
        EXPECT_EQ(DateTime::Parse(wrong), std::nullopt) << wrong;
    }
}

TEST(TimeSpan, ReadsWhatItWritesAndRefusesOverflow) {
    // The last two texts are the largest and the smallest span, whose magnitudes differ by one
    // tick.
    for (auto text : {"-1.02:03:04.5000000", "00:00:00", "23:59:59.0000001", "10675199.02:48:05.4775807",
             "-10675199.02:48:05.4775808"}) {
        EXPECT_EQ(TimeSpan::Parse(text).value_or(TimeSpan()).ToString(), text);
    }
    EXPECT_EQ(TimeSpan::Parse("10675199.02:48:05.4775808"), std::nullopt);
    EXPECT_EQ(TimeSpan::Parse("3"), TimeSpan::FromDays(3));
    EXPECT_EQ(TimeSpan::Parse("24:00:00"), std::nullopt);
    EXPECT_EQ(TimeSpan::FromSeconds(1.0006), TimeSpan(10'010'000));  // rounded to the millisecond
    EXPECT_THROW(TimeSpan::Max() + TimeSpan(1), Overflow);
    // The result would be one tick more than the largest span.
    EXPECT_THROW(-TimeSpan::Min(), Overflow);
    EXPECT_THROW(TimeSpan::FromDays(1e9), Overflow);
}

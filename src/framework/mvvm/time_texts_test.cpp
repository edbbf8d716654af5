/*
 * Checks the texts for dates, spans and numbers, and the countdown, against a clock that stands
 * still at noon on March 5, 2024. The fixture registers this clock as the IClock service, so the
 * tested functions and the expected values share one present moment. Changes to the time zone or
 * the culture outlast a test, so the tests that make them end by setting UTC or the invariant
 * culture.
 */
#include "framework/mvvm/time_texts.h"

#include <gtest/gtest.h>

#include "base/culture.h"
#include "framework/assets/api/localization_service.h"
#include "framework/assets/api/testing.h"
#include "framework/mvvm/countdown.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/testing.h"

using namespace Harbix;
using Kindrel::Testing::TestClock;

namespace {

struct TimeTexts : testing::Test {
    Ref<TestClock> clock = Make<TestClock>(DateTime(2024, 3, 5, 12));
    TimeTexts() { CommonServiceFactory::Register<IClock>(clock); }
};

}

TEST_F(TimeTexts, SayHowLongAgo) {
    constexpr double minute = 60, hour = 60 * minute, day = 24 * hour;
    // Ages in seconds, mostly next to a change of unit. Units are rounded down, so 119 minutes
    // give 1 hour. The values fit months of 30 days and years of 365: 364 days give 12 months, 729
    // days still 1 year. A negative age is a date in the future.
    const std::pair<double, const char*> cases[] = {
        {-30, "just now"},
        {59.9, "just now"},
        {minute, "1 minute"},
        {59 * minute, "59 minutes"},
        {119 * minute, "1 hour"},
        {day - 1, "23 hours"},
        {13.9 * day, "13 days"},
        {14 * day, "2 weeks"},
        {29 * day, "4 weeks"},
        {59 * day, "1 month"},
        {364 * day, "12 months"},
        {729 * day, "1 year"},
        {730 * day, "2 years"},
    };
    for (auto& [seconds, text] : cases) EXPECT_EQ(FormattedTimeSince(clock->now.AddSeconds(-seconds)), text);
    EXPECT_EQ(FormattedTimeSince({}), "some time");

    struct German : PlainTexts {
        Text GetLocalizedValue(const Text& key, const Text& otherwise) const override {
            return key == "DAYS" ? "Tage" : otherwise;
        }
    };
    CommonServiceFactory::Register<ILocalizationService>(Make<German>());
    EXPECT_EQ(FormattedTimeSince(clock->now.AddDays(-3)), "3 Tage");
}

TEST_F(TimeTexts, DaysBeginAtThePlayersLocalMidnight) {
    // POSIX zones count westwards, so EAST-13 is 13 hours ahead of UTC. There the clock's noon is
    // already 01:00 on March 6. In the other two zones it is still March 5 or 4, and a coming day
    // gets its weekday.
    const std::pair<const char*, const char*> cases[] = {
        {"EAST-13", "Today"}, {"UTC0", "Wednesday, March 6"}, {"WEST+13", "Wednesday, March 6"}};
    for (auto& [zone, text] : cases) {
        setenv("TZ", zone, 1);
        EXPECT_EQ(ReadableChatRoomFormatDatetime(DateTime(2024, 3, 6, 0, 30)), text) << zone;
    }
    setenv("TZ", "UTC", 1);
}

TEST_F(TimeTexts, DatesShowTodayYesterdayOrTheWeekday) {
    EXPECT_EQ(ReadableChatRoomFormatDatetime(DateTime(2024, 3, 5, 1)), "Today");
    // Calendar days count, not spans of 24 hours: this is almost 36 hours before the clock's time.
    EXPECT_EQ(ReadableChatRoomFormatDatetime(DateTime(2024, 3, 4, 0, 1)), "Yesterday");
    EXPECT_EQ(ReadableChatRoomFormatDatetime(DateTime(2024, 3, 3, 23, 59)), "Sunday, March 3");
    EXPECT_EQ(FormatHourTime(DateTime(2024, 3, 3, 8, 5)), "08:05");
}

TEST_F(TimeTexts, ATranslationCanWriteOutTheMonthOfAShortDate) {
    EXPECT_EQ(FormatShortDate(DateTime(2024, 2, 1)), "02/01/24");

    struct French : PlainTexts {
        Text GetLocalizedValue(const Text& key, const Text& otherwise) const override {
            return key == "MATCHHISTORY_DATE_FORMAT" ? "d MMMM yyyy" : otherwise;
        }
    };
    CommonServiceFactory::Register<ILocalizationService>(Make<French>());
    Culture::SetCurrent(Culture::Of("fr"));
    // The translation supplies the whole pattern. Its plain "d" still gives "1er" for the first of
    // the month.
    EXPECT_EQ(FormatShortDate(DateTime(2024, 2, 1)), "1er février 2024");
    Culture::SetCurrent(Culture::Invariant());
}

TEST_F(TimeTexts, ShortSpansAreMinutesAndSeconds) {
    const std::pair<int64_t, const char*> cases[] = {
        {1500, "00:01"}, {60000, "01:00"}, {3600000, "00:00"}, {-5000, "00:00"}};
    for (auto& [milliseconds, text] : cases) EXPECT_EQ(LongToMinutes(milliseconds), text);
}

TEST_F(TimeTexts, InvalidTimestampsGiveTheDefaultDate) {
    Kindrel::Testing::HeardLog log;
    EXPECT_EQ(GetDateTimeFromTimestamp("86400", clock->now), DateTime(1970, 1, 2));
    EXPECT_EQ(GetDateTimeFromTimestamp("", clock->now), clock->now);
    EXPECT_EQ(log.Lines().size(), 0);

    EXPECT_EQ(GetDateTimeFromTimestamp("abc", clock->now), clock->now);
    // The largest int64_t is a valid number but too late for a date, so it warns like "abc". The
    // empty text above gives the default silently.
    EXPECT_EQ(GetDateTimeFromTimestamp("9223372036854775807", clock->now), clock->now);
    EXPECT_EQ(log.Messages(LogLevel::Warn).size(), 2);
}

TEST_F(TimeTexts, NumbersAreGroupedWithCommas) {
    for (auto* language : {"en", "de"}) {
        Culture::SetCurrent(Culture::Of(language));
        EXPECT_EQ(ToCommaFormatString(1234567), "1,234,567");
    }
    Culture::SetCurrent(Culture::Invariant());
}

TEST_F(TimeTexts, ACountdownEndsOnce) {
    Countdown countdown;
    std::string calls;
    auto begin = [&](double seconds) {
        countdown.Begin(
            clock->now.AddSeconds(seconds), [&](TimeSpan left) { calls += Concat(left.Seconds(), ' '); },
            [&] { calls += "end "; });
    };
    auto pass = [&] {
        // The clock moves first, so that the ticker's listeners already see the new time.
        clock->now = clock->now.AddSeconds(1);
        clock->SecondTicker.Raise();
    };

    begin(2);
    // Begin itself reports the 2. The first two seconds add "1" and "0 end", the other two
    // nothing.
    for (int i = 0; i < 4; ++i) pass();
    EXPECT_EQ(calls, "2 1 0 end ");

    // An end in the past is reported at once, as 0 and not as a negative span.
    begin(-5);
    begin(9);
    countdown.Stop();
    pass();
    EXPECT_EQ(calls, "2 1 0 end 0 end 9 ");
}

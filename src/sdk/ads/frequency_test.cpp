/*
 * Checks Frequency with fixed times instead of the real clock, so that each result can be worked
 * out by hand. The tests cover one span from its start to its renewal, the choice between several
 * options, and counts that are saved as JSON and merged into changed rules.
 */
#include "sdk/ads/frequency.h"

#include "base/json.h"

using namespace Corvane;
using enum FrequencyUnit;
using Next = NextOpportunity;

namespace {

// The day is 31 January, which has no counterpart in February; the check of MONTH below depends on
// it.
DateTime At(int hour, int minute, int second = 0) {
    return DateTime(2026, 1, 31, hour, minute, second, 0, DateTimeKind::Utc);
}

}

TEST(Frequency, ATimeLimitStartsWithTheFirstImpression) {
    Frequency rule({{3, HOUR, 1}});
    for (int minute : {0, 20, 40}) {
        EXPECT_TRUE(rule.CanDisplay(At(10, minute)));
        rule.AddImpression(At(10, minute));
    }

    EXPECT_FALSE(rule.CanDisplay(At(10, 50)));
    EXPECT_EQ(rule.NextOpportunity(At(10, 50)).NextTime, At(11, 0));
    // The end still belongs to the span, so a fourth impression has to wait until 11:00 has
    // passed.
    EXPECT_FALSE(rule.CanDisplay(At(11, 0)));
    EXPECT_TRUE(rule.CanDisplay(At(11, 0, 1)));
    rule.AddImpression(At(11, 5));
    EXPECT_EQ(rule.Stats.windows[0]->End(), At(12, 5));

    EXPECT_TRUE(rule.CanDisplay(At(9, 0))) << "The clock was ahead when the span began.";

    EXPECT_EQ(FrequencyOption(1, MONTH, 1).EndOfSpan(At(10, 0)), DateTime(2026, 2, 28, 10));
    EXPECT_EQ(FrequencyOption(1, WEEK, 2).EndOfSpan(At(10, 0)), DateTime(2026, 2, 14, 10));
}

TEST(Frequency, TheOperatorDecidesWhichLimitApplies) {
    struct Case {
        std::vector<FrequencyOption> options;
        // The next opportunity after two impressions, if all options must allow it, and if one is enough.
        Next::Kind all, any;
    };
    // Two impressions at 10:00 use up limits of 1 and 2, but not 9. In the sixth case the hour
    // gives 11:00, the session NEXT_SESSION and the total the present time, so AND picks
    // NEXT_SESSION and OR a DATE_TIME.
    const Case cases[] = {
        {{}, Next::UNKNOWN, Next::UNKNOWN},
        {{{0, TOTAL}}, Next::NEVER, Next::NEVER},
        {{{0, HOUR, 1}}, Next::NEVER, Next::NEVER},
        {{{2, SESSION}}, Next::NEXT_SESSION, Next::NEXT_SESSION},
        {{{2, TOTAL}, {1, HOUR, 1}}, Next::NEVER, Next::DATE_TIME},
        {{{1, HOUR, 1}, {2, SESSION}, {9, TOTAL}}, Next::NEXT_SESSION, Next::DATE_TIME},
        {{{2, SESSION}, {2, TOTAL}}, Next::NEVER, Next::NEXT_SESSION},
    };
    int number = 0;
    for (auto& [options, all, any] : cases) {
        ++number;
        for (auto combination : {FrequencyOperator::AND, FrequencyOperator::OR}) {
            Frequency rule(options, combination);
            rule.AddImpression(At(10, 0));
            rule.AddImpression(At(10, 0));
            EXPECT_EQ(
                rule.NextOpportunity(At(10, 30)).Type, combination == FrequencyOperator::AND ? all : any)
                << "case " << number;
        }
    }

    Frequency spans({{1, HOUR, 1}, {1, MINUTE, 45}});
    // The spans end at 11:00 and 10:45, and with AND the later end counts.
    spans.AddImpression(At(10, 0));
    EXPECT_EQ(spans.NextOpportunity(At(10, 30)).NextTime, At(11, 0));
    EXPECT_TRUE(Frequency().CanDisplay(At(10, 0)));
    EXPECT_FALSE(Frequency({}, FrequencyOperator::OR).CanDisplay(At(10, 0)));
}

TEST(Frequency, CountsSurviveRestartsAndChangedRules) {
    Frequency before({{2, SESSION}, {1, HOUR, 1}, {1, DAY, 1}});
    before.AddImpression(At(10, 0));
    before.AddImpression(At(10, 0));
    auto savedStats = FromJson<FrequencyState>(ToJson(before.Stats));

    // HOUR is in both rules and keeps its window, DAY is dropped, and WEEK begins with an empty
    // one.
    Frequency after({{2, SESSION}, {1, HOUR, 1}, {5, WEEK, 1}});
    after.Stats.Merge(*savedStats);
    EXPECT_EQ(after.Stats.totalImpressions, 2);
    EXPECT_EQ(after.NextOpportunity(At(10, 30)).NextTime, At(11, 0));
    EXPECT_TRUE(after.CanDisplay(At(11, 1)));  // a new session has begun
}

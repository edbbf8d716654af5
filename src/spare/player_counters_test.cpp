/*
 * Checks that counters keep minimums, maximums, sums and averages, that their day ends at 08:00
 * UTC, that an opponent's score is swapped, and that a player can't be added twice. A last test
 * covers the names of standard statistics.
 */
#include "spare/player_counters.h"

#include <gtest/gtest.h>

#include "spare/records/achievements.h"
#include "spare/standard_names.h"

using namespace Kindrel;

TEST(PlayerCounters, KeepMinimumsMaximumsAndTotals) {
    // The text "12" can be read as a number, so Increment can add to it; "Alma" can't.
    PlayerCounters counters(Value::Map{{"Total", "12"}, {"Name", "Alma"}});
    EXPECT_EQ(counters.SetMin("Low", 5), 5);
    EXPECT_EQ(counters.SetMin("Low", 7), 5);
    EXPECT_EQ(counters.SetMin("Low", 0), 5);
    EXPECT_EQ(counters.SetMax("High", 9), 9);
    EXPECT_EQ(counters.SetMax("High", 3), 9);
    EXPECT_EQ(counters.Increment("Total", 2), 14);
    EXPECT_THROW(counters.Get("Name"), Exception);
    // Name and the LastUpdated date are left out because they can't be converted.
    EXPECT_EQ(counters.Numbers(), (OrderedMap<Text, int64_t>{{"Total", 14}, {"Low", 5}, {"High", 9}}));
    counters.Set("Games", 4);
    EXPECT_EQ(counters.Average("Total", "Games"), 4);  // 3.5, rounded
    EXPECT_EQ(counters.Average("Total", "None"), 0);

    CustomStatistic statistic;
    statistic.Name = "Low";
    statistic.Value = 5;
    statistic.AggregationMethod = AggregationMethod::Min;
    // The minimum is already 5, and an equal value still counts.
    EXPECT_TRUE(Update(counters, statistic));
    statistic.Value = 6;
    EXPECT_FALSE(Update(counters, statistic));
}

TEST(PlayerCounters, OfADayEndAtMidnightPacificStandardTime) {
    UserDailyStats stats;
    // Eight hours earlier it is 23:59 on June 1.
    stats.Date = DayOfCounters(DateTime(2024, 6, 2, 7, 59));
    EXPECT_EQ(stats.Date, DateTime(2024, 6, 1));
    EXPECT_TRUE(IsValid(stats, DateTime(2024, 6, 1, 8)));
    EXPECT_FALSE(IsValid(stats, DateTime(2024, 6, 2, 8)));
}

TEST(PlayerCounters, AnOpponentsResultsAreMirrored) {
    auto blowout = Make<BiggestBlowoutStatDto>();
    blowout->Score = 400;
    blowout->OpponentScore = 90;
    EXPECT_EQ(Inverted(blowout).As<BiggestBlowoutStatDto>()->Score, 90);
    GameOutcomes outcomes;
    outcomes.Add(7, GameOutcomes::Outcome::Won, 400);
    EXPECT_TRUE(outcomes.Of(7).Winner);
    // The second Add must fail even with another outcome.
    EXPECT_THROW(outcomes.Add(7, GameOutcomes::Outcome::Lost), InvalidOperation);
    EXPECT_THROW(outcomes.Of(8), InvalidOperation);
}

TEST(StandardStats, AreNamedByWhatTheyCount) {
    EXPECT_EQ(StandardStats::WinFastPlayTier("Gold Three Star"), "WinFastPlayGoldThreeStar");
    EXPECT_EQ(StandardStats::TimesClaimed("Daily"), "PrizeBox.TimedClaimed.Daily");
    EXPECT_EQ(StandardStats::Behind("BiggestWinnerLevel", StandardStats::BiggestWinnerLevel(7)), "7");
    // Without the prefix there is nothing behind it, so the answer is null.
    EXPECT_EQ(StandardStats::Behind("BiggestWinnerLevel", "Wins"), nullptr);
    EXPECT_EQ(std::size(StandardStats::Rollix), 54u);
}

/*
 * Checks the default calculator's price for a wait in minutes: zero or less costs nothing, half a
 * minute already costs 1, and 10081 and 99999 both cost 1008.
 */
#include "modes/api/tree_climb_model.h"

#include <gtest/gtest.h>

namespace Lexaro {

TEST(CooldownBypass, ThePriceGrowsWithTheWaitUpToAMaximum) {
    const SegmentedCooldownBypassCalculator calculator{SegmentedCooldownConfig::Default()};
    const std::pair<double, int> cases[] = {{-5.5, 0}, {0, 0}, {0.5, 1}, {1.01, 1}, {10, 2}, {61, 6},
        {120, 13}, {720, 86}, {1441, 173}, {2880, 312}, {10081, 1008}, {99999, 1008}};
    for (auto [minutes, cost] : cases) {
        EXPECT_EQ(calculator.CalculateCost(TimeSpan::FromMinutes(minutes)), cost) << minutes;
    }
}

}

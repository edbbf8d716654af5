/*
 * Feeds three frame times to FrameRates and checks the parameters after none, two and three of
 * them.
 */
#include "sdk/analytics/frame_rates.h"

#include <gtest/gtest.h>

using namespace Corvane;

TEST(FrameRates, AreCalculatedFromTheFrameTimes) {
    FrameRates rates;
    EXPECT_TRUE(rates.ToEventParameters().Empty());

    rates.OnFrame(0.02f);
    rates.OnFrame(0.02f);
    EXPECT_EQ(rates.ToEventParameters().Get("fps_welford_variance").To<double>(), 0);

    rates.OnFrame(0.05f);
    // The rates are 50, 50 and 20. Their mean is 120 / 3 = 40, their variance (100 + 100 + 400) /
    // 2 = 300.
    const std::pair<const char*, double> expected[] = {
        {"fps_avg", 3 / 0.09},
        {"fps_min", 20},
        {"fps_max", 50},
        {"fps_welford_mean", 40},
        {"fps_welford_variance", 300},
    };
    for (auto& [name, value] : expected) {
        EXPECT_NEAR(rates.ToEventParameters().Get(name).To<double>(), value, 0.01) << name;
    }
}

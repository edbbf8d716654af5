/*
 * Checks rounding and limits, then both directions between numbers and texts. The cases sit at the
 * borders where the code changes its behaviour.
 */
#include "base/numbers.h"

#include <gtest/gtest.h>

using namespace Base;

TEST(Numbers, FractionsBecomeWholeNumbersWithinLimits) {
    EXPECT_EQ(RoundToInt(0.5), 0);
    EXPECT_EQ(RoundToInt(1.5), 2);
    EXPECT_EQ(RoundToInt(-2.5), -2);
    EXPECT_EQ(RoundEven(2.345, 1), 2.3);
    // Scaled to 1e303, the number is beyond the limit of 1e16 and must come back untouched.
    EXPECT_EQ(RoundEven(1e300, 3), 1e300);

    EXPECT_EQ(SaturatedInt(1e30), 2147483647);
    EXPECT_EQ(SaturatedInt<uint64_t>(1e30), std::numeric_limits<uint64_t>::max());
    EXPECT_EQ(SaturatedInt<uint64_t>(-5.0), 0u);
    EXPECT_EQ(SaturatedInt(std::nan("")), 0);
}

TEST(Numbers, AreReadBackFromTheirTexts) {
    // The pairs 0.00001 and 1e-6, and 999999999999999 and 1e15, enclose the range that is written
    // without an exponent.
    const std::pair<double, const char*> cases[] = {
        {0, "0"},
        {-0.5, "-0.5"},
        {100000, "100000"},
        {123456.75, "123456.75"},
        {0.1, "0.1"},
        {0.00001, "0.00001"},
        {1e-6, "1E-06"},
        {999999999999999, "999999999999999"},
        {1e15, "1E+15"},
        {1.25e100, "1.25E+100"},
        {5e-324, "5E-324"},
    };
    for (auto [value, text] : cases) {
        EXPECT_EQ(NumberText(value), text);
        EXPECT_EQ(ParseNumber<double>(text), value);
    }
    EXPECT_EQ(NumberText(0.1f), "0.1");
    // Its exponent is 7, the limit for floats; as a double the same number would be written
    // plainly.
    EXPECT_EQ(NumberText(16777216.0f), "1.6777216E+07");
    EXPECT_EQ(NumberText(-INFINITY), "-Infinity");
    EXPECT_EQ(ParseNumber<double>("-Infinity"), -INFINITY);

    EXPECT_EQ(ParseNumber<int>(" +42\n"), 42);
    EXPECT_EQ(ParseNumber<uint64_t>("18446744073709551615"), std::numeric_limits<uint64_t>::max());
    // Too small for a float, which counts as 0 and not as out of range.
    EXPECT_EQ(ParseNumber<float>("1e-400"), 0.0f);
    // 2147483648 is the largest int plus 1. "0x10" and "1.0" begin with a valid number but don't
    // end with it.
    for (auto wrong : {"", "+", "+-1", "4 2", "0x10", "2147483648", "1.0"}) {
        EXPECT_EQ(ParseNumber<int>(wrong), std::nullopt) << wrong;
    }
    for (auto wrong : {"", "1,5", "1.5.", "1e999"}) {
        EXPECT_EQ(ParseNumber<double>(wrong), std::nullopt) << wrong;
    }
}

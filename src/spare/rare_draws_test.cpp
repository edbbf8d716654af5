/*
 * Checks the extra random choices with scripted generators, whose draws are known beforehand, and
 * with fixed seeds, so that every expected result is exact.
 */
#include "spare/rare_draws.h"

#include <gtest/gtest.h>

using namespace Kindrel;

TEST(RareDraws, APickedElementBecomesLessLikely) {
    struct Weighted {
        int Weight;
    };
    std::vector<Weighted> list{{0}, {2}};
    // The weight 2 falls to 1 at the first pick and stays at 1 after the second.
    for (int remainingWeight : {1, 1}) {
        ScriptedRandom random({1});
        EXPECT_EQ(PickAndDecrementWeightedObject(list, random).Weight, remainingWeight);
    }
}

TEST(RareDraws, LargeNumbersAreDrawnEvenlyFromTheirRange) {
    // The first draw is the largest 64-bit number. It is rejected, or some results would be more likely.
    ScriptedRandom random(std::vector<double>(8, 255));
    for (int i = 0; i < 100; ++i) {
        const auto drawn = Next(random, int64_t(-5), int64_t(5));
        EXPECT_TRUE(drawn >= -5 && drawn < 5) << drawn;
    }
    constexpr auto min = std::numeric_limits<int64_t>::min();
    constexpr auto max = std::numeric_limits<int64_t>::max();
    // The result is min + 7, so the first of the eight draws is the lowest byte. The range has
    // 2^64 - 1 values, more than int64_t can count.
    ScriptedRandom drawsSeven({7, 0, 0, 0, 0, 0, 0, 0});
    EXPECT_EQ(Next(drawsSeven, min, max), min + 7);
    // With min equal to max, [min, max) holds no number to return.
    EXPECT_THROW(Next(drawsSeven, max, max), OutOfRange);
}

TEST(RareDraws, ASeedCanBeAdvancedBySeveralSteps) {
    GeneralRandom random(5);
    for (int i = 0; i < 3; ++i) random.Next();
    EXPECT_EQ(Project(5, 3).Next(), random.Next());
}

TEST(RareDraws, TheSameSeedTakesTheSameElement) {
    std::vector one{1, 2, 3, 4, 5};
    std::vector other = one;
    EXPECT_EQ(RemoveRandom(one, 7), RemoveRandom(other, 7));
    EXPECT_EQ(one, other);
    EXPECT_EQ(one.size(), 4u);
    // 30 percent becomes the limit 0.3, which 0.29 is below and 0.31 isn't.
    ScriptedRandom random({0.29, 0.31});
    EXPECT_TRUE(NextBool(random, 30));
    EXPECT_FALSE(NextBool(random, 30));
}

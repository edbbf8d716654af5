/*
 * Pins down the exact numbers of the seeded generators and how many draws each operation uses,
 * since both must stay the same for results to be reproduced. Scripted generators force a
 * particular draw where a choice has edges, and the remaining script or the stage shows what was
 * consumed. The expected numbers of PseudoRandom are constants, while MersenneTwister is compared
 * with a standard engine that runs in step with it.
 */
#include <gtest/gtest.h>

#include "base/ordered_map.h"
#include "platform/foundation/random_choices.h"

using namespace Kindrel;

namespace {

// Returns the n-th number that is drawn, counted from 1.
uint32_t Draw(int64_t seed, int n) {
    PseudoRandom random(seed);
    for (int i = 1; i < n; ++i) random.Next();
    return uint32_t(random.Next());
}

struct Weighted {
    int Weight;
};

}

TEST(PseudoRandom, DrawsTheSameNumbersAsTheServer) {
    // The seeds -2 and 4294967294 have the same low half, so only draw 16 tells them apart. Draw
    // 17 is the first that uses a table word again.
    struct {
        int64_t seed;
        int n;
        uint32_t draw;
    } cases[] = {
        {1, 1, 3255321407},
        {1, 2, 1924387719},
        {1, 3, 958299261},
        {1, 17, 1258936906},
        {1, 1000, 939772506},
        {-2, 1, 4294269569},
        {-2, 2, 3209520806},
        {-2, 16, 3503945905},
        {4294967294, 16, 183375758},
    };
    for (auto& [seed, n, draw] : cases) EXPECT_EQ(Draw(seed, n), draw) << seed << " #" << n;
    EXPECT_THROW(PseudoRandom(0), InvalidArgument);
}

TEST(PseudoRandom, EveryCallOfNextIsOneDrawAndOneStage) {
    PseudoRandom random(1);
    // The first draw is 3255321407 / 2^32, about 0.758, which gives 7 of 10. The second is about
    // 0.448 and gives 4.
    EXPECT_EQ(random.Next(10), 7);
    EXPECT_EQ(random.Next(3, 13), 3 + 4);
    EXPECT_THROW(random.Next(-1), InvalidArgument);
    EXPECT_THROW(random.Next(1, 0), InvalidArgument);
    // About 0.223, the third draw: the two refused calls before it used none.
    EXPECT_EQ(random.Next(10), 2);
    // Empty ranges have just one possible result but still use a draw, so five draws are gone
    // afterwards.
    EXPECT_EQ(random.Next(0), 0);
    EXPECT_EQ(random.Next(5, 5), 5);
    EXPECT_EQ(random.Stage, 5);
    EXPECT_EQ(random.Next(), ThreadSafeRandom::PseudoProject(1, 5).Next());

    // Each byte is a draw, but all bytes together are one stage. NextDouble is a draw without a stage.
    std::array<uint8_t, 2> bytes;
    random.NextBytes(bytes);
    random.NextDouble();
    EXPECT_EQ(random.Stage, 7);
    // Six calls of Next, two bytes and one double make nine draws, so this is the tenth.
    EXPECT_EQ(uint32_t(random.Next()), Draw(1, 10));
}

TEST(PseudoRandom, SpanWiderThanAnIntWraps) {
    PseudoRandom random(1);
    // The width wraps to -1. Multiplied by about 0.758 and cut to an int it becomes 0, which
    // leaves the minimum.
    EXPECT_EQ(random.Next(std::numeric_limits<int>::min(), std::numeric_limits<int>::max()),
        std::numeric_limits<int>::min());
}

TEST(ScriptedRandom, ReturnsItsScriptWithinTheRequestedRange) {
    ScriptedRandom random({7.9, -3.2, 0.25, 300});
    // 7.9 lies above the range and becomes 4, its highest value. In the next line -3.2 is raised
    // to 2.
    EXPECT_EQ(random.Next(5), 4);
    EXPECT_EQ(random.Next(2, 5), 2);
    EXPECT_EQ(random.GetRemainingScript(), (std::vector{0.25, 300.0}));
    EXPECT_EQ(random.NextDouble(), 0.25);
    std::array<uint8_t, 2> bytes{};
    // One value is left for two bytes, so the first byte is written before the call throws. 300
    // leaves 44 in it.
    EXPECT_THROW(random.NextBytes(bytes), OutOfRange);
    EXPECT_EQ(bytes[0], 300 & 0xFF);
    EXPECT_LT(random.Next(3), 3);
}

TEST(MersenneTwister, BoundedNumbersUseFourOutputsEach) {
    // Has the same seed as the generator under test. Each output used there must be taken here as
    // well, or all later comparisons fail.
    std::mt19937 outputs(5489);
    auto sample = [&] {
        uint32_t value = 0;
        for (int i = 0; i < 4; ++i) value |= (uint32_t(outputs()) & 0xFF) << 8 * i;
        return value;
    };
    MersenneTwister random(5489);
    EXPECT_EQ(random.NextDouble(), 3499211612 / 4294967296.0);
    // Skips the output that NextDouble() has used.
    outputs();
    // A range with one value uses no output, so nothing is skipped for it.
    EXPECT_EQ(random.Next(0, 1), 0);
    EXPECT_EQ(random.Next(8), int(sample() >> 29));
    // Three bits can have eight values, but only five are needed. After another value, new bits are drawn.
    for (int i = 0; i < 20; ++i) {
        uint32_t expected;
        do {
            expected = sample() >> 29;
        } while (expected >= 5);
        ASSERT_EQ(random.Next(-2, 3), int(expected) - 2);
    }
    // This range takes one output instead of four.
    EXPECT_EQ(random.Next(0, std::numeric_limits<int>::max()), int(outputs() >> 1));
    EXPECT_THROW(random.Next(4, 4), InvalidArgument);
}

TEST(Algorithms, StringToSeedCountsUtf16Units) {
    // 6397 * 35937 + 97 * 1089 + 98 * 33 + 99, where 35937 and 1089 are powers of 33.
    EXPECT_EQ(StringToSeed("abc"), 229997955);
    EXPECT_EQ(StringToSeed(""), 6397);
    EXPECT_EQ(StringToSeed("ñ"), 6397 * 33 + 0xF1);
    // The emoji is a surrogate pair and so counts as two units.
    EXPECT_EQ(StringToSeed("😀"), (6397 * 33 + 0xD83D) * 33 + 0xDE00);
}

TEST(Algorithms, PicksByWeightWithOneDraw) {
    std::vector<Weighted> list{{0}, {0}, {5}};
    // The draw goes from 0 to 5, one more value than the total weight. 0 is reached at once by the
    // first element, although its weight is 0; from 1 on, the sum must grow to 5.
    for (int drawn : {0, 1, 5}) {
        ScriptedRandom random({double(drawn)});
        EXPECT_EQ(PickWeightedIndex(list, random), drawn == 0 ? 0u : 2u) << drawn;
    }
    PseudoRandom random(1);
    std::vector<Ref<Weighted>> one{Make<Weighted>(3)};
    EXPECT_EQ(PickWeightedObject(one, random)->Weight, 3);
    EXPECT_EQ(random.Stage, 0);
    std::vector<Weighted> none;
    // Their total is too high for an int, which must be noticed before a number is drawn.
    std::vector<Weighted> heavy{{std::numeric_limits<int>::max()}, {1}};
    EXPECT_THROW(PickWeightedIndex(none, random), InvalidArgument);
    EXPECT_THROW(PickWeightedIndex(heavy, random), Overflow);
}

TEST(Algorithms, LootIsPickedByWeightRanges) {
    std::vector<Ref<Weighted>> list{
        Make<Weighted>(0), Make<Weighted>(2), Make<Weighted>(3), Make<Weighted>(0)};
    // The weights 0, 2, 3, 0 give the draws 0 and 1 to the second element and 2 to 4 to the third.
    int expected[] = {1, 1, 2, 2, 2};
    for (int drawn = 0; drawn < 5; ++drawn) {
        ScriptedRandom random({double(drawn)});
        EXPECT_EQ(PickRandomWeighted(list, random), list[expected[drawn]]) << drawn;
    }
    std::vector<Ref<Weighted>> weightless{list[0], list[3]};
    std::vector<Ref<Weighted>> none;
    // Without any weight the choice is even, so 1 is simply the index. The empty list uses no
    // draw.
    ScriptedRandom random({1});
    EXPECT_EQ(PickRandomWeighted(weightless, random), list[3]);
    EXPECT_EQ(PickRandomWeighted(none, random), nullptr);
}

TEST(Algorithms, PickByReplacingDrawsOnceForEachLaterLetter) {
    OrderedMap<Text, int> pool{{"X", 0}, {"A", 2}, {"B", 0}, {"E", 3}, {"I", 1}};
    auto count = [](auto& entry) { return entry.second; };
    // The first number decides whether E replaces A, and the second one whether I replaces that letter.
    struct {
        std::vector<double> script;
        const char* letter;
    } cases[] = {
        {{3, 1}, "A"},
        {{2, 1}, "E"},
        {{2, 0}, "I"},
    };
    for (auto& [script, letter] : cases) {
        ScriptedRandom random(script);
        EXPECT_EQ(PickByReplacing(pool, count, random).first, letter);
        EXPECT_TRUE(random.GetRemainingScript().empty());
    }
    OrderedMap<Text, int> empty{{"X", 0}};
    ScriptedRandom random({});
    EXPECT_THROW(PickByReplacing(empty, count, random), InvalidArgument);
}

TEST(Algorithms, ShufflesAsTheServerDoes) {
    std::vector<int> list{0, 1, 2, 3, 4, 5, 6};
    PseudoRandom random(1);
    ShuffleInPlace(list, random);
    // The first three draws pick the positions 5, 2 and 1 for the swaps from the back, which puts
    // 5, 2 and 1 into the last three places.
    EXPECT_EQ(list, (std::vector{4, 6, 3, 0, 1, 2, 5}));
}

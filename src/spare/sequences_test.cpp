/*
 * Pins down the list functions with small inputs whose results can be worked out by hand, above
 * all at the edges: empty lists, counts out of range, duplicates and oversized elements. Random
 * functions get a seeded generator and are checked by order, frequency or content. The last tests
 * cover values read from text, bit clearing and rule lookup.
 */
#include "spare/sequences.h"

#include <gtest/gtest.h>

#include "spare/bit_stream.h"
#include "spare/text_values.h"
#include "spare/child_rule.h"

using namespace Kindrel;

TEST(Sequences, CombinationsAreOrderedByPosition) {
    using All = std::vector<std::vector<char>>;
    std::vector list{'a', 'b', 'b', 'd'};
    // Elements are chosen by position, not by value, so the two b's count as different and equal
    // pairs appear twice: 4 * 3 / 2 = 6 results.
    EXPECT_EQ(
        Combinations(list, 2), (All{{'a', 'b'}, {'a', 'b'}, {'a', 'd'}, {'b', 'b'}, {'b', 'd'}, {'b', 'd'}}));
    EXPECT_EQ(Combinations(list, 4), All{list});
    EXPECT_EQ(Combinations(list, 0), All{});
    EXPECT_EQ(Combinations(list, 5), All{});
    EXPECT_EQ(Combinations(std::vector{'a', 'b'}), (All{{'a'}, {'b'}, {'a', 'b'}}));
}

TEST(Sequences, GetLastElementsReturnsAtMostTheWholeList) {
    std::vector list{1, 2, 3};
    EXPECT_EQ(GetLastElements(list, 2), (std::vector{2, 3}));
    EXPECT_EQ(GetLastElements(list, 5), list);
    // The count is clamped to the range from 0 to the list's size, so a negative one gives an
    // empty list.
    EXPECT_EQ(GetLastElements(list, -1), std::vector<int>());
}

TEST(Sequences, PermutationsContainEachOrderOnce) {
    const std::vector list{1, 2, 3};
    const auto all = Permutations(list);
    // The orders are 123, 213, 312, 132, 231 and 321, each one swap away from the one before.
    EXPECT_EQ(all.size(), 6u);
    EXPECT_EQ(all[0], list);
    EXPECT_EQ(std::set(all.begin(), all.end()).size(), 6u);
    // An empty list has one order, the empty one, because the result begins with the given list.
    EXPECT_EQ(Permutations(std::vector<int>()).size(), 1u);
}

TEST(Sequences, AreSplitIntoPartsOfLimitedSize) {
    auto sizeOf = [](int element) { return element; };
    using Parts = std::vector<std::vector<int>>;
    // 4 + 4 + 4 would be 12, so the third 4 opens a new part. The 10 doesn't fit beside it, but
    // fills a part exactly.
    EXPECT_EQ(Partition(std::vector{4, 4, 4, 10}, 10, sizeOf), (Parts{{4, 4}, {4}, {10}}));
    // Leaving out the 11 doesn't close the current part, so 4 and 5 end up together.
    EXPECT_EQ(Partition(std::vector{4, 11, 5}, 10, sizeOf, /*ignoreOversized=*/true), (Parts{{4, 5}}));
    EXPECT_THROW(Partition(std::vector{11}, 10, sizeOf), OutOfRange);
}

TEST(Sequences, RandomSelectionsKeepTheOrder) {
    PseudoRandom random(1);
    const std::vector list{1, 2, 3, 4, 5};
    // With more elements wanted than present, each drawn number is below the number still missing,
    // so nothing is skipped.
    EXPECT_EQ(TakeRandom(list, 9, random), list);
    EXPECT_TRUE(TakeRandom(list, 0, random).empty());

    std::map<int, int> timesTaken;
    for (int i = 0; i < 1000; ++i) {
        auto some = TakeRandom(list, 2, random);
        EXPECT_TRUE(some.size() == 2 && some[0] < some[1]);
        for (int number : some) ++timesTaken[number];
    }
    // Each number should be taken in 2 of 5 cases, so 400 times in 1000 rounds. The tolerance of
    // 80 is about five standard deviations.
    for (auto& [number, times] : timesTaken) EXPECT_NEAR(times, 400, 80) << number;

    using Weighted = std::vector<std::pair<char, double>>;
    // Items of weight 0 leave the running sum at 0, and no drawn number is below that.
    EXPECT_EQ(PickRandomWeighted(Weighted{{'a', 0}, {'b', 0}, {'c', 5}}, random), 'c');
    EXPECT_THROW(PickRandomWeighted(Weighted{{'a', 0}}, random), InvalidOperation);
    // Drawing one 'a' removes both entries for it, so the list runs out after three picks although
    // five are wanted. The order of the draws is random, hence the sorting.
    auto picked = PickRandomWeightedMultiple(Weighted{{'a', 1}, {'b', 2}, {'a', 3}, {'c', 1}}, 5, random);
    std::ranges::sort(picked);
    EXPECT_EQ(picked, (std::vector{'a', 'b', 'c'}));
}

TEST(Sequences, LoseTheirDuplicates) {
    const std::vector list{11, 21, 12, 5, 5, 21};
    auto lastDigit = [](int number) { return number % 10; };
    auto isEligible = [](int number) { return number > 10; };
    // Among the eligible elements, 21 shares the last digit of 11 and is dropped. The fives aren't
    // eligible, so they are compared by value only and follow at the end.
    EXPECT_EQ(DeDuplicate(list, lastDigit, isEligible), (std::vector{11, 12, 5}));

    using Texts = std::vector<Text>;
    EXPECT_EQ(FixPotentialyPoorlyFormedArray({"a,,b"}), (Texts{"a", "b"}));
    // Two texts mean that the list arrived intact, so the comma in the first one is content.
    EXPECT_EQ(FixPotentialyPoorlyFormedArray({"a,b", "c"}), (Texts{"a,b", "c"}));
}

TEST(Words, AreJoinedIntoPhrasesAndReadAsValues) {
    const std::vector<Text> words{"x", "y", "z"};
    for (auto [count, text] : {std::pair{0, ""}, {1, "x"}, {2, "x and y"}, {3, "x, y, and z"}}) {
        EXPECT_EQ(GramaticalJoin({words.data(), size_t(count)}), text);
    }

    EXPECT_EQ(TryGetObjectValue(" TRUE "), Value(true));
    EXPECT_EQ(TryGetObjectValue("42"), Value(42));
    EXPECT_EQ(TryGetObjectValue("4.5"), Value("4.5"));
    EXPECT_TRUE(TryGetObjectValue(nullptr).None());
}

TEST(Bits, AreClearedAtEitherEnd) {
    // In the signed type, bit 6 is copied into the cleared bit 7: 0100 0000 becomes 1100 0000,
    // which is -64. The unsigned type below keeps 0x40.
    EXPECT_EQ(ZeroEndBits(int8_t(0x40), 1), -64);
    EXPECT_EQ(ZeroEndBits(uint8_t(0x40), 1), 0x40);
    EXPECT_EQ(ZeroEndBits(uint8_t(0xFF), 3), 0x1F);
    EXPECT_EQ(ZeroStartBits(uint8_t(0xFF), 3), 0xF8);
    EXPECT_EQ(ZeroStartBits(uint8_t(0xFF), 8), 0);
    // A count of 8 clears the whole byte, but a count of 32 clears nothing.
    EXPECT_EQ(ZeroStartBits(uint8_t(0xFF), 32), 0xFF);
}

TEST(Rules, AreFoundInTheFirstGroupOnly) {
    using namespace Lexaro;
    auto makeRule = [](RuleKeys key) {
        auto rule = Make<RuleDto>();
        rule->Key = key;
        return rule;
    };
    auto group = makeRule(RuleKeys::AND);
    auto stats = makeRule(RuleKeys::STATS);
    auto params = Make<AndOrRuleParams>();
    params->Rules = {makeRule(RuleKeys::PLAYER)};
    group->Params = params;
    const std::vector rules{group, stats};
    EXPECT_EQ(GetChildRule(rules, RuleKeys::PLAYER, /*expandOr=*/false), params->Rules[0]);
    // The search enters the AND group at the front and ends there, so the STATS rule beside the
    // group isn't found.
    EXPECT_EQ(GetChildRule(rules, RuleKeys::STATS, /*expandOr=*/false), nullptr);
}

TEST(Sequences, NestedListsSurviveConversionToAMap) {
    const std::vector<std::vector<int>> lists{{1, 2}, {}, {3}};
    EXPECT_EQ(ToNestedList(ToListMap(lists)), lists);
    // The key decides the place of each list, not the order of the entries in the map.
    EXPECT_EQ(ToNestedList(OrderedMap<int, std::vector<int>>{{1, {2}}, {0, {1}}}),
        (std::vector<std::vector<int>>{{1}, {2}}));
    // Two entries allow only the indices 0 and 1, so the key 2 makes `at` throw.
    EXPECT_THROW(ToNestedList(OrderedMap<int, std::vector<int>>{{0, {1}}, {2, {2}}}), std::out_of_range);
}

#include "platform/foundation/sequences.h"

#include <gtest/gtest.h>

using namespace Kindrel;

TEST(Sequences, CombinationsComeInTheOrderOfPositions) {
    using All = std::vector<std::vector<char>>;
    std::vector list{'a', 'b', 'b', 'd'};
    EXPECT_EQ(Combinations(list, 2), (All{{'a', 'b'}, {'a', 'b'}, {'a', 'd'}, {'b', 'b'}, {'b', 'd'}, {'b', 'd'}}));
    EXPECT_EQ(Combinations(list, 4), All{list});
    EXPECT_EQ(Combinations(list, 0), All{});
    EXPECT_EQ(Combinations(list, 5), All{});
}

TEST(Sequences, LastElements) {
    std::vector list{1, 2, 3};
    EXPECT_EQ(GetLastElements(list, 2), (std::vector{2, 3}));
    EXPECT_EQ(GetLastElements(list, 5), list);
    EXPECT_EQ(GetLastElements(list, -1), std::vector<int>());
}

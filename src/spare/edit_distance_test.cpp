#include "spare/edit_distance.h"

#include <gtest/gtest.h>

using namespace Kindrel;

TEST(EditDistance, CountsSwapsAsOne) {
    for (auto [a, b, distance] : {std::tuple{"kitten", "sitting", 3}, {"ca", "abc", 2}, {"abc", "acb", 1},
             {"Abc", "abc", 1}, {"", "", 0}, {"abc", "", 3}, {"ñandú", "nandú", 1}}) {
        EXPECT_EQ(EditDistance(a, b), distance) << a;
    }
}

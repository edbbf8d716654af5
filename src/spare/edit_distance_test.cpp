/*
 * Checks the number of changes between pairs of words, including empty ones.
 */
#include "spare/edit_distance.h"

#include <gtest/gtest.h>

using namespace Kindrel;

TEST(EditDistance, CountsSwapsAsOne) {
    // "ca" takes a swap to "ac" and then an inserted "b". "ñ" is one letter despite its two bytes.
    const std::tuple<const char*, const char*, int> cases[] = {
        {"kitten", "sitting", 3},
        {"ca", "abc", 2},
        {"abc", "acb", 1},
        {"Abc", "abc", 1},
        {"", "", 0},
        {"abc", "", 3},
        {"ñandú", "nandú", 1},
    };
    for (auto [a, b, distance] : cases) {
        EXPECT_EQ(EditDistance(a, b), distance) << a;
    }
}

/*
 * Checks that absent and empty texts compare as different though both are Empty(), and what Concat
 * writes for mixed parts.
 */
#include "base/text.h"

#include <gtest/gtest.h>

using namespace Base;

TEST(Text, NullDiffersFromEmpty) {
    EXPECT_NE(Text(), Text(""));
    EXPECT_TRUE(Text().Empty() && Text("").Empty());
    EXPECT_FALSE(Text() == "");
    EXPECT_TRUE(Text("a") == "a" && Text("a") == std::string("a") && Text() == nullptr);
    EXPECT_EQ(Concat("a", 1, true, 2.5, Text("b")), "a1True2.5b");
}

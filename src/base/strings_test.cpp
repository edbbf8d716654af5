/*
 * Checks the text functions with empty pieces, line ends, absent parts and invalid bytes.
 */
#include "base/strings.h"

#include <gtest/gtest.h>

using namespace Base;

TEST(Strings, CanBeSplitJoinedReplacedAndTrimmed) {
    using List = std::vector<Text>;
    EXPECT_EQ(Split("a,,b,", ","), (List{"a", "", "b", ""}));
    EXPECT_EQ(Split("a,,b,", ",", true), (List{"a", "b"}));
    EXPECT_EQ(Split("", ","), List{""});
    EXPECT_EQ(Split("a--b", "--"), (List{"a", "b"}));
    EXPECT_EQ(SplitLines("\uFEFFa\r\n\r\nb\n"), (std::vector<std::string_view>{"a", "", "b"}));
    EXPECT_EQ(Join(std::vector<int>{1, 2, 3}, ", "), "1, 2, 3");
    EXPECT_EQ(Join(List{"a", nullptr, "b"}, "-"), "a--b");
    // The search goes on behind each match, so the third "a" is left over.
    EXPECT_EQ(Replace("aaa", "aa", "b"), "ba");
    EXPECT_EQ(Replace("x{0}y{0}", "{0}", "{0}{0}"), "x{0}{0}y{0}{0}");
    EXPECT_EQ(Trim(" \t\u00A0añ b\u2028\n"), "añ b");
    EXPECT_EQ(Trim(" \n"), "");
    // A stray byte reads as U+FFFD, which isn't white space, so trimming stops there.
    EXPECT_EQ(Trim("\x80 a\x80"), "\x80 a\x80");
}

/*
 * Checks with many random masks that prefixes, longer words and deleted words aren't found.
 */
#include "spare/obfuscated_trie.h"

#include <gtest/gtest.h>

using namespace Kindrel;

// Each trie draws its masks at random, so the test makes many.
TEST(ObfuscatedTrie, FindsOnlyWholeWordsWithAnyMasks) {
    for (int i = 0; i < 300; ++i) {
        ObfuscatedTrie trie;
        EXPECT_FALSE(trie.Search(""));
        // CAR is inserted twice, yet one Delete removes it below, because a word's end is a flag
        // and not a count.
        for (auto word : {"CAT", "CARTS", "CAR", "CAR", "ÑANDÚ"}) trie.Insert(word);
        for (auto word : {"CAT", "CARTS", "CAR", "ÑANDÚ"}) EXPECT_TRUE(trie.Search(word)) << word;
        for (auto word : {"", "CA", "CART", "CATS", "COW", "AC", "ÑAND"}) {
            EXPECT_FALSE(trie.Search(word)) << word;
        }
        EXPECT_EQ(trie.Prefix("COW"), 1u);
        trie.Delete("CAR");
        EXPECT_FALSE(trie.Search("CAR"));
        EXPECT_TRUE(trie.Search("CARTS"));
    }
}

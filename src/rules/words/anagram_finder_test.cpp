/*
 * Runs the word finder on a small English word list and compares words, scores and order, then
 * counts the messages that a query's validation returns. Their wording isn't compared.
 */
#include "rules/words/anagram_finder.h"

#include <gmock/gmock.h>

#include "rules/words/testing.h"

using namespace Lexaro;
using testing::ElementsAre;

TEST(AnagramFinder, FindsWordsFromGivenLetters) {
    auto dawg = EnglishWords({"ace", "care", "race", "rat", "rats", "tar", "at", "tatar"});
    // Flattens the groups into "word score" strings in iteration order, so ElementsAre also checks
    // that longer words come first.
    auto find = [&](AnagramQuery query) {
        std::vector<std::string> words;
        for (auto& [length, results] : FindAnagrams(*dawg, query)) {
            for (auto& result : results) words.push_back(Concat(result.Word, " ", result.Score));
        }
        return words;
    };
    const GameLocale english = GameLocale::English_US;
    EXPECT_THAT(find({english, "acer"}), ElementsAre("care 6", "race 6", "ace 5"));
    // The t of "rat" comes from the "_" and still counts: 1 + 1 + 1 = 3.
    EXPECT_THAT(find({english, "ra_"}), ElementsAre("rat 3", "tar 3", "at 2"));
    EXPECT_THAT(find({.Locale = english, .Input = "acertts", .Starts = "ra", .Contains = "t", .Ends = "s"}),
        ElementsAre("rats 4"));
    EXPECT_THAT(find({.Locale = english, .Input = "acertts", .Length = 2}), ElementsAre("at 2"));
}

TEST(AnagramFinder, ReportsErrorsInAQuery) {
    auto errors = [](GameLocale locale, const Text& input) {
        return AnagramQuery{locale, input}.Errors().size();
    };
    EXPECT_EQ(errors(GameLocale::English_US, "a___"), 0u);
    EXPECT_EQ(errors(GameLocale::Spanish, "äñ"), 0u);
    EXPECT_EQ(errors(GameLocale::Italian, "kiwi"), 0u);
    EXPECT_EQ(errors(GameLocale::Unknown, "ab"), 1u);
    EXPECT_EQ(errors(GameLocale::Unknown, ""), 2u);
    EXPECT_EQ(errors(GameLocale::English_US, "7"), 2u);
    EXPECT_EQ(errors(GameLocale::English_US, "A b"), 1u);
    // These 30 characters exceed the default limit of 21, and four "_" are one more than the valid
    // query above has.
    EXPECT_EQ(errors(GameLocale::English_US, "____abcdefghijklmnopqrstuvwxyz"), 2u);
}

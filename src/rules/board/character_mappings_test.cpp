/*
 * Checks the letter tables of the locales and the conversions built on them. One test walks a
 * table of expected letter counts and point sums and confirms that a letter, its single character
 * and its id lead back to each other. The others pin scores, vowels, the Spanish conversions, two
 * exception messages and the locales on offer. No state passes between the tests, so they can run
 * in any order.
 */
#include "rules/board/character_mappings.h"

#include <gtest/gtest.h>

#include "rules/board/api/common_exception.h"

using namespace Lexaro;
using namespace CharacterMappings;

TEST(CharacterMappings, EveryAlphabetIsComplete) {
    struct {
        GameLocale locale;
        int count;  // letters, including the blank
        int sum;    // of the letters' values
    } expected[] = {
        {GameLocale::English_US, 27, 87},
        {GameLocale::English_GB, 27, 87},
        {GameLocale::English_NORVEX, 27, 87},
        {GameLocale::French, 27, 103},
        {GameLocale::Italian, 22, 83},
        {GameLocale::Italian_Radarevedo, 27, 117},
        {GameLocale::German, 30, 105},
        {GameLocale::Portuguese, 25, 69},
        {GameLocale::Spanish, 29, 102},
        {GameLocale::Spanish_MX, 29, 102},
        {GameLocale::Turkish, 30, 99},
    };
    for (auto [locale, count, sum] : expected) {
        SCOPED_TRACE(EnumName(locale));
        auto values = CharacterScoreMap(locale);
        EXPECT_EQ(LetterCount(locale), count);
        // Adds the points of one tile per letter, not of a whole bag, so a change to a single
        // letter's value changes the sum.
        EXPECT_EQ(std::accumulate(values.begin(), values.end(), 0), sum);

        EXPECT_EQ(CharacterMap(locale)[0], " ");
        EXPECT_EQ(values[0], 0);

        std::set<std::string_view> letters(CharacterMap(locale).begin(), CharacterMap(locale).end());
        // The set drops duplicates, so it reaches this size only if no letter occurs twice.
        EXPECT_EQ(letters.size(), size_t(count));
        // The 1 is the blank, which belongs to neither list.
        EXPECT_EQ(Consonants(locale).size() + Vowels(locale).size() + 1, size_t(count));

        for (int id = 0; id < count; ++id) {
            EXPECT_EQ(LetterId(locale, CharacterMap(locale)[id]), id);
            EXPECT_EQ(LetterId(locale, CharacterMapChar(locale)[id]), id);
        }
        EXPECT_EQ(ToGameLocale(ToIsoString(locale)), locale);
    }

    EXPECT_THROW(CharacterMap(GameLocale::Unknown), KeyNotFound);
    for (GameLocale locale : LocalesInUse()) {
        for (auto letter : CharacterMap(locale)) {
            EXPECT_EQ(std::ranges::count(AllUnique(), Text(letter)), 1) << EnumName(locale) << ": " << letter;
        }
    }
    EXPECT_EQ(std::ranges::count(AllUniqueUpper(), Text("I")), 2);  // the capital of "i" and of "ı"
}

TEST(CharacterMappings, GiveTheValuesAndVowelsOfALanguage) {
    EXPECT_EQ(GetScoreForLetter(GameLocale::Spanish, "ch"), 5);
    EXPECT_EQ(GetScoreForChar(GameLocale::Spanish, u'ä'), 5);
    // The text overload knows letters as players see them, so "ä" throws here although the
    // character overload above accepts it.
    EXPECT_THROW(GetScoreForLetter(GameLocale::Spanish, "ä"), OutOfRange);
    EXPECT_EQ(GetScoreForLetter(GameLocale::Turkish, "ı"), 1);
    EXPECT_EQ(GetScoreForLetter(GameLocale::Italian_Radarevedo, "k"), 1);
    // Letters are stored in lower case, and a lookup doesn't fold capitals.
    EXPECT_THROW(GetScoreForLetter(GameLocale::English_US, "E"), OutOfRange);

    EXPECT_TRUE(IsVowel(GameLocale::French, "y"));
    EXPECT_TRUE(IsVowel(GameLocale::Turkish, "ı"));
    EXPECT_FALSE(IsVowel(GameLocale::German, "ä"));
}

TEST(CharacterMappings, LettersOfTwoCharactersAreConverted) {
    EXPECT_EQ(ConvertAllMultiCharacters(GameLocale::Spanish, "chorro"), "äoöo");
    // Pairs are matched from the left: the first two characters become "ü" and the third stays.
    EXPECT_EQ(ConvertAllMultiCharacters(GameLocale::Spanish, "lll"), "ül");
    EXPECT_EQ(ConvertAllToMultiCharacters(GameLocale::Spanish, "äoöo"), "chorro");
    EXPECT_EQ(ConvertAllMultiCharacters(GameLocale::German, "chorrö"), "chorrö");

    auto ids = ToLetterIds(GameLocale::Spanish, "chorro");
    // Six characters give four ids, because "ch" is 4 and "rr" is 21.
    EXPECT_EQ(ids, (std::vector<uint8_t>{4, 17, 21, 17}));
    EXPECT_EQ(ToLetterIds(GameLocale::Spanish, "äoöo"), ids);
    EXPECT_EQ(GetWordFromLetterIndices(GameLocale::Spanish, *ids), "chorro");
    // A single character outside the alphabet, here "ï", voids the whole word.
    EXPECT_EQ(ToLetterIds(GameLocale::English_US, "naïve"), std::nullopt);

    // The message of the exception that `convert` throws.
    auto errorMessageOf = [](auto convert) {
        try {
            convert();
        } catch (const CommonException& e) {
            return e.Message();
        }
        // Reached when nothing was thrown. The empty text then fails the comparison with the
        // expected message.
        return std::string();
    };
    EXPECT_EQ(errorMessageOf([] { ConvertMultiCharacter(GameLocale::Spanish, "ñ"); }),
        "The supplied letters ñ in Spanish could not be converted to an other character");
    // Italian has no conversions at all, which is reported differently from a letter that merely
    // lacks one.
    EXPECT_EQ(errorMessageOf([] { ConvertToMultiCharacter(GameLocale::Italian, "ä"); }),
        "There's no available multi-character conversion for the locale Italian");
}

TEST(GameLocale, AllButMexicanSpanishAreOffered) {
    EXPECT_EQ(LocalesInUse().size(), EnumValues<GameLocale>().size() - 2);  // without Unknown and Spanish_MX
    EXPECT_FALSE(IsInUse(GameLocale::Spanish_MX));
    // Numbers outside the enum must be answered with false too.
    for (int number : {-1, 99}) EXPECT_FALSE(IsInUse(GameLocale(number)));

    EXPECT_EQ(ToGameLocale("en-norvex"), GameLocale::English_NORVEX);
    // Codes are compared with regard to case.
    EXPECT_EQ(ToGameLocale("EN-US"), GameLocale::Unknown);
    EXPECT_EQ(ToIsoString(GameLocale::Unknown), "");
    EXPECT_EQ(ToIsoString(GameLocale(99)), nullptr);
}

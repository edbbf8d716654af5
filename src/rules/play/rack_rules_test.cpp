/*
 * Runs racks written as strings through the rules of their language and compares the names of the
 * broken rules, and separately the result of IsPlayable, with a table of cases.
 */
#include "rules/play/rack_rules.h"

#include <gtest/gtest.h>

#include "base/strings.h"

using namespace Lexaro;

TEST(RackRules, SayWhatIsWrongWithARack) {
    using enum GameLocale;
    const std::tuple<GameLocale, const char*, const char*, bool> cases[] = {
        {English_US, "bcd", "vowels, value", false},
        {English_US, "aeio", "consonants, value", false},
        {English_US, "aei ", "value", true},  // the blank can be a vowel or a consonant
        {English_US, "ab", "", true},         // too few letters for a judgement
        {English_US, "qaei", "q and u", true},
        {English_US, "quaz", "", true},
        {English_US, "eessz", "pairs", true},
        {English_US, "eeezq", "of a kind, q and u", true},
        {Spanish, "bcd", "vowels, value", false},
        {German, "bcd", "", false},
        {German, "abcd", "", true},
    };
    for (auto& [locale, letters, brokenRules, isPlayable] : cases) {
        std::vector<Ref<Tile>> rack;
        for (char letter : std::string_view(letters)) {
            // Each char becomes one tile, so the table can only use letters of a single byte. A
            // space gives a blank.
            rack.push_back(Tile::CreateFromLocaleLetter({locale, std::string(1, letter)}));
        }
        std::vector<Text> names;
        for (auto& rule : RackRulesOf(locale)) {
            if (!rule.holds(locale, rack)) names.push_back(rule.name);
        }
        // The names are joined in the order of the rule table, so reordering that table changes
        // the expected strings.
        EXPECT_EQ(Join(names, ", "), brokenRules) << letters;
        EXPECT_EQ(IsPlayable(locale, rack), isPlayable) << letters;
    }
}

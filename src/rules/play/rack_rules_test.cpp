#include "rules/play/rack_rules.h"

#include <gtest/gtest.h>

#include "base/strings.h"

using namespace Lexaro;

TEST(RackRules, SayWhatIsWrongWithARack) {
    auto broken = [](GameLocale locale, std::string_view letters) {
        std::vector<Ref<Tile>> rack;
        for (char letter : letters) rack.push_back(Tile::CreateFromLocaleLetter({locale, std::string(1, letter)}));
        std::vector<Text> names;
        for (auto& rule : RackRulesOf(locale)) {
            if (!rule.holds(locale, rack)) names.push_back(rule.name);
        }
        EXPECT_EQ(IsPlayable(locale, rack), !std::ranges::count(names, Text("vowels")) && !std::ranges::count(names, Text("consonants"))) << letters;
        return Join(names, ", ");
    };
    using enum GameLocale;
    const std::tuple<GameLocale, const char*, const char*> cases[] = {
        {English_US, "bcd", "vowels, value"},
        {English_US, "aeio", "consonants, value"},
        {English_US, "aei ", "value"},        // the blank may be either
        {English_US, "ab", ""},               // too few to tell
        {English_US, "qaei", "q and u"},
        {English_US, "quaz", ""},
        {English_US, "eessz", "pairs"},
        {English_US, "eeezq", "of a kind, q and u"},
        {Spanish, "bcd", "vowels, value"},
        {German, "bcd", ""},
    };
    for (auto& [locale, letters, expected] : cases) EXPECT_EQ(broken(locale, letters), expected) << letters;
}

/*
 * Turns words into strings with one number for each tile. The constructor must fill its tables in
 * this order: letters with tiles, then accented ones that fall back to plain letters, then pairs,
 * which Spell() can only write once the letters have numbers.
 */
#include "wordgraph/speller.h"

#include "base/strings.h"
#include "base/unicode.h"
#include "rules/words/dawg.h"

namespace Lexaro {

static constexpr std::pair<const char*, const char*> accents[] = {{"a", "àáâãäå"}, {"ae", "æ"}, {"c", "ç"},
    {"e", "èéêë"}, {"i", "ìíîï"}, {"n", "ñ"}, {"o", "òóôõöø"}, {"oe", "œ"}, {"ss", "ß"}, {"u", "ùúûü"},
    {"y", "ýÿ"}};

Speller::Speller(GameLocale locale) {
    auto number = [&](std::string_view letter) {
        return std::string(1, char(Dawg::LetterToIndex(letter, locale)));
    };
    for (auto letter : CharacterMappings::CharacterMap(locale).subspan(1)) {
        if (!CharacterMappings::IsMultiCharacter(locale, letter)) {
            _numbers[CodePoints(letter)[0]] = number(letter);
        }
    }
    for (auto& [plain, accented] : accents) {
        std::string numbers;
        for (char c : std::string_view(plain)) numbers += _numbers[uint8_t(c)];
        for (char32_t c : CodePoints(accented)) {
            // Where "ñ" has its own tile, it keeps that and doesn't become "n".
            if (_numbers[c].empty()) _numbers[c] = numbers;
        }
    }
    for (auto& [letter, character] : CharacterMappings::CharacterConversion(locale)) {
        _pairs.emplace_back(*Spell(CodePoints(letter)), number(letter));
    }
}

std::optional<std::string> Speller::Spell(std::u32string_view word) const {
    std::string letters;
    for (char32_t c : word) {
        if (c >= _numbers.size() || _numbers[c].empty()) return std::nullopt;
        letters += _numbers[c];
    }
    // Pairs are merged last, when accents are gone. The numbers of "c" and "h" become the single
    // one of "ch".
    for (auto& [pair, letter] : _pairs) {
        if (letters.find(pair) != letters.npos) letters = Replace(letters, pair, letter);
    }
    return letters;
}

}

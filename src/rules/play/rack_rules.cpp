/*
 * Judges a rack by simple rules, each a function with the same signature that looks only at the
 * locale and the tiles. RackRulesOf hands out the whole table or an empty span, depending on the
 * language, while IsPlayable calls two of the rules directly for any language. The table is
 * static, so the span stays valid.
 */
#include "rules/play/rack_rules.h"

#include "rules/board/character_mappings.h"

namespace Lexaro {

namespace {

using RackTiles = std::span<const Ref<Tile>>;

Text LetterOf(GameLocale locale, const Tile& tile) {
    if (tile.IsBlank) return Tile::BLANK_LETTER;
    auto letter = Tile::GetLetterForFlag(locale, tile.Flags());
    if (!letter) throw InvalidOperation("Can't get rack letter");
    return *letter;
}

// A blank passes any test, since it can stand for the wanted letter. So "aei " has both a vowel
// and a consonant.
template <class Test>
bool HasLetter(GameLocale locale, RackTiles rack, Test test) {
    return std::ranges::any_of(rack, [&](auto& tile) {
        const Text letter = LetterOf(locale, *tile);
        return letter == Text(Tile::BLANK_LETTER) || test(letter);
    });
}

// The number of copies of each tile. All blanks count as the same tile.
std::map<uint8_t, int> CountCopies(RackTiles rack) {
    std::map<uint8_t, int> copies;
    for (auto& tile : rack) ++copies[tile->Flags()];
    return copies;
}

// Several rules don't apply to racks with only a few tiles.
bool HasVowel(GameLocale locale, RackTiles rack) {
    return rack.size() < 3 ||
        HasLetter(locale, rack, [&](auto& letter) { return CharacterMappings::IsVowel(locale, letter); });
}

bool HasConsonant(GameLocale locale, RackTiles rack) {
    return rack.size() < 4 ||
        HasLetter(locale, rack, [&](auto& letter) { return !CharacterMappings::IsVowel(locale, letter); });
}

bool HasNoTriples(GameLocale, RackTiles rack) {
    return std::ranges::all_of(CountCopies(rack), [](auto& tile) { return tile.second <= 2; });
}

// Unlike in HasLetter, a blank doesn't count as the "u" here, because letters are compared
// exactly.
bool HasUForQ(GameLocale locale, RackTiles rack) {
    auto hasLetter = [&](const char* wanted) {
        return std::ranges::any_of(rack, [&](auto& tile) { return LetterOf(locale, *tile) == Text(wanted); });
    };
    return !hasLetter("q") || hasLetter("u");
}

bool IsValuableEnough(GameLocale locale, RackTiles rack) {
    static constexpr int MinValue = 11;
    int value = 0;
    for (auto& tile : rack) {
        value += tile->IsBlank ? 0 : CharacterMappings::GetScoreForLetter(locale, LetterOf(locale, *tile));
    }
    return rack.size() < 3 || value >= MinValue;
}

// Counts the letters that occur more than once, not the copies. "eessz" has two of them and fails,
// while "eeezq" has one and passes, although it breaks the rule about triples.
bool HasOnePairAtMost(GameLocale, RackTiles rack) {
    return rack.size() < 3 ||
        std::ranges::count_if(CountCopies(rack), [](auto& tile) { return tile.second > 1; }) < 2;
}

constexpr RackRule RackRules[] = {
    {"vowels", HasVowel},
    {"consonants", HasConsonant},
    {"of a kind", HasNoTriples},
    {"q and u", HasUForQ},
    {"value", IsValuableEnough},
    {"pairs", HasOnePairAtMost},
};

}

std::span<const RackRule> RackRulesOf(GameLocale locale) {
    using enum GameLocale;
    static constexpr auto localesWithRules = {English_US, English_GB, English_NORVEX, Spanish, Spanish_MX};
    return std::ranges::count(localesWithRules, locale) ? std::span(RackRules) : std::span<const RackRule>();
}

// Racks that are too short for a rule pass it: two tiles always pass, and three need only a vowel.
bool IsPlayable(GameLocale locale, RackTiles rack) {
    return HasVowel(locale, rack) && HasConsonant(locale, rack);
}

}

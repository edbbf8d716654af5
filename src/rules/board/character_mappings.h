// The letters of each locale. A letter's id is its position in the alphabet. Tiles, bags and letter sets
// store ids, and word graphs number their letters by id − 1. Id 0 is the blank, " ". All functions may be
// called from any thread. A locale without letters throws KeyNotFound.
#pragma once
#include "base/text.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

Text ToIsoString(GameLocale locale);  // "en-us"; absent for a value without a code
GameLocale ToGameLocale(const Text& code);  // Unknown for a code that no locale has
bool IsInUse(GameLocale locale);  // offered to players
std::span<const GameLocale> LocalesInUse();

namespace CharacterMappings {

// Spanish has letters of two characters. Where each letter must be a single character, another one replaces
// them: "ä" stands for "ch".
struct Conversion {
    std::string_view letter;
    std::string_view character;
};

// These lists are indexed by letter id.
std::span<const std::string_view> CharacterMap(GameLocale locale);  // as players see them: "ch"
std::span<const char16_t> CharacterMapChar(GameLocale locale);      // as single characters: "ä"
std::span<const uint8_t> CharacterScoreMap(GameLocale locale);      // points
int LetterCount(GameLocale locale);                                 // including the blank

std::span<const std::string_view> Vowels(GameLocale locale);
std::vector<std::string_view> Consonants(GameLocale locale);  // every letter but the vowels and the blank
bool IsVowel(GameLocale locale, std::string_view letter);
// Also true for the blank.
inline bool IsConsonant(GameLocale locale, std::string_view letter) {
    return !IsVowel(locale, letter);
}

std::optional<uint8_t> LetterId(GameLocale locale, std::string_view letter);
std::optional<uint8_t> LetterId(GameLocale locale, char16_t character);
// These two throw OutOfRange for a letter that the locale doesn't have.
int GetScoreForLetter(GameLocale locale, std::string_view letter);
int GetScoreForChar(GameLocale locale, char16_t character);

// Converts a word to letter ids. In Spanish, "ch" and "ä" both give the id of the same letter. Returns
// nullopt if the locale lacks one of the characters.
std::optional<std::vector<uint8_t>> ToLetterIds(GameLocale locale, std::string_view word);
std::string GetWordFromLetterIndices(GameLocale locale, std::span<const uint8_t> ids);

std::span<const Conversion> CharacterConversion(GameLocale locale);  // empty for most locales
inline bool IsMultiCharacter(GameLocale locale) {
    return !CharacterConversion(locale).empty();
}
bool IsMultiCharacter(GameLocale locale, std::string_view letter);
bool IsConversionCharacter(GameLocale locale, std::string_view character);
std::string ConvertAllMultiCharacters(GameLocale locale, std::string_view word);  // "chorro" to "äoöo"
std::string ConvertAllToMultiCharacters(GameLocale locale, std::string_view word);  // and back
// These two convert a single letter. If it has no conversion, they throw CommonException.
std::string_view ConvertMultiCharacter(GameLocale locale, std::string_view letter);
std::string_view ConvertToMultiCharacter(GameLocale locale, std::string_view character);

// The letters of all locales, each of them once. The blank comes first.
const std::vector<Text>& AllUnique();
const std::vector<Text>& AllUniqueUpper();

}
}

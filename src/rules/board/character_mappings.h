// The letters of each word-list locale. A letter's place in its alphabet is its id: tiles, bags and letter sets store ids,
// and word graphs number their letters by id − 1. Id 0 is the blank, " ". Everything here is constant and may be read
// from any thread; a locale without letters throws KeyNotFound.
#pragma once
#include "base/text.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

Text ToIsoString(GameLocale locale);  // "en-us"; absent for a value without a code
GameLocale ToGameLocale(const Text& code);  // Unknown for a code that no locale has
bool IsInUse(GameLocale locale);  // offered to players
std::span<const GameLocale> LocalesInUse();

namespace CharacterMappings {

// Spanish has letters of two characters. Where each letter must be one character, another stands for it: "ch" is "ä".
struct Conversion {
    std::string_view letter;
    std::string_view character;
};

// By letter id.
std::span<const std::string_view> CharacterMap(GameLocale locale);  // as players read them
std::span<const char16_t> CharacterMapChar(GameLocale locale);  // one character a letter
std::span<const uint8_t> CharacterScoreMap(GameLocale locale);  // what each is worth
int LetterCount(GameLocale locale);  // the blank included

std::span<const std::string_view> Vowels(GameLocale locale);
std::vector<std::string_view> Consonants(GameLocale locale);  // every letter but the vowels and the blank
bool IsVowel(GameLocale locale, std::string_view letter);
// so is the blank
inline bool IsConsonant(GameLocale locale, std::string_view letter) {
    return !IsVowel(locale, letter);
}

std::optional<uint8_t> LetterId(GameLocale locale, std::string_view letter);
std::optional<uint8_t> LetterId(GameLocale locale, char16_t character);
// these two throw OutOfRange for a foreign letter
int GetScoreForLetter(GameLocale locale, std::string_view letter);
int GetScoreForChar(GameLocale locale, char16_t character);

// A word as letter ids, "ch" and "ä" each as the one letter they are; nothing when it has a foreign character.
std::optional<std::vector<uint8_t>> GetLetterIndices(GameLocale locale, std::string_view word);
std::string GetWordFromLetterIndices(GameLocale locale, std::span<const uint8_t> ids);

std::span<const Conversion> CharacterConversion(GameLocale locale);  // none in most locales
inline bool IsMultiCharacter(GameLocale locale) {
    return !CharacterConversion(locale).empty();
}
bool IsMultiCharacter(GameLocale locale, std::string_view letter);
bool IsConversionCharacter(GameLocale locale, std::string_view character);
std::string ConvertAllMultiCharacters(GameLocale locale, std::string_view word);  // "chorro" to "äoöo"
std::string ConvertAllToMultiCharacters(GameLocale locale, std::string_view word);  // and back
// one letter; these two throw
std::string_view ConvertMultiCharacter(GameLocale locale, std::string_view letter);
// CommonException for others
std::string_view ConvertToMultiCharacter(GameLocale locale, std::string_view character);

// Every letter of any locale once, the blank first.
const std::vector<Text>& AllUnique();
const std::vector<Text>& AllUniqueUpper();

}
}

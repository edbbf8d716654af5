#include "rules/board/character_mappings.h"

#include "base/strings.h"
#include "base/unicode.h"
#include "rules/board/api/common_exception.h"

namespace Lexaro {

namespace {

using CharacterMappings::Conversion;

// The three arrays run in parallel: the same id leads to the letter as written, its single
// character and its value. Only the first `count` entries are in use. The views point to string
// literals, which live as long as the program.
struct Alphabet {
    std::array<std::string_view, 31> letters;
    std::array<char16_t, 31> characters{};
    std::array<uint8_t, 31> values{};
    size_t count;
    std::span<const std::string_view> vowels;
    std::span<const Conversion> conversions;

    // `text` contains one character for each letter, in the order of their ids.
    consteval Alphabet(std::string_view text, std::initializer_list<uint8_t> values,
        std::span<const std::string_view> vowels, std::span<const Conversion> conversions = {})
        : count(values.size()), vowels(vowels), conversions(conversions) {
        std::ranges::copy(values, this->values.begin());
        for (size_t i = 0; i < count; ++i) {
            // One or two bytes are enough, because none of the letters used here lies beyond
            // U+07FF.
            const bool hasTwoBytes = uint8_t(text[0]) >= 0x80;  // in UTF-8
            letters[i] = text.substr(0, hasTwoBytes ? 2 : 1);
            // The first of two bytes gives the upper bits and the second the lower six. For ä, C3
            // A4, this is 0x03 << 6 | 0x24 = 0xE4.
            characters[i] =
                hasTwoBytes ? char16_t((text[0] & 0x1F) << 6 | (text[1] & 0x3F)) : char16_t(text[0]);
            for (auto& conversion : conversions) {
                if (conversion.character == letters[i]) letters[i] = conversion.letter;
            }
            text.remove_prefix(hasTwoBytes ? 2 : 1);
        }
        // The constructor runs at compile time, so this throw stops the build when the text has
        // more letters than there are values.
        if (!text.empty()) throw "a letter without a value";
    }
};

constexpr std::string_view CommonVowels[] = {"a", "e", "i", "o", "u"};
constexpr std::string_view FrenchVowels[] = {"a", "e", "i", "o", "u", "y"};
// The dotted and the dotless i are separate letters, each with its own id.
constexpr std::string_view TurkishVowels[] = {"a", "e", "ı", "i", "o", "ö", "u", "ü"};
constexpr Conversion SpanishConversions[] = {{"ch", "ä"}, {"ll", "ü"}, {"rr", "ö"}};

// In each alphabet, the values follow the order of the text, and the leading 0 belongs to the
// space. Inserting a letter shifts the ids of all that come after it.
constexpr Alphabet EnglishAlphabet(" abcdefghijklmnopqrstuvwxyz",
    {0, 1, 3, 3, 2, 1, 4, 2, 4, 1, 8, 5, 1, 3, 1, 1, 3, 10, 1, 1, 1, 1, 4, 4, 8, 4, 10}, CommonVowels);
constexpr Alphabet FrenchAlphabet(" abcdefghijklmnopqrstuvwxyz",
    {0, 1, 3, 3, 2, 1, 4, 2, 4, 1, 8, 10, 1, 2, 1, 1, 3, 8, 1, 1, 1, 1, 4, 10, 10, 10, 10}, FrenchVowels);
// Without j and k, l has the id 10 here, but 12 in English.
constexpr Alphabet ItalianAlphabet(" abcdefghilmnopqrstuvz",
    {0, 1, 5, 2, 5, 1, 5, 8, 8, 1, 3, 3, 3, 1, 5, 10, 2, 2, 2, 3, 5, 8}, CommonVowels);
constexpr Alphabet RadarevedoAlphabet(" abcdefghijklmnopqrstuvwxyz",
    {0, 1, 5, 2, 5, 1, 5, 8, 8, 5, 5, 1, 3, 3, 3, 1, 5, 10, 2, 2, 2, 3, 5, 8, 8, 8, 8}, CommonVowels);
constexpr Alphabet GermanAlphabet(" abcdefghijklmnopqrstuvwxyzäüö",
    {0, 1, 3, 4, 1, 1, 4, 2, 2, 1, 6, 4, 2, 3, 1, 2, 4, 10, 1, 1, 1, 1, 6, 3, 8, 10, 3, 6, 6, 8},
    CommonVowels);
constexpr Alphabet PortugueseAlphabet(" abcçdefghijlmnopqrstuvxz",
    {0, 1, 3, 2, 3, 2, 1, 4, 4, 4, 1, 5, 2, 1, 3, 1, 2, 6, 1, 1, 1, 1, 4, 8, 8}, CommonVowels);
constexpr Alphabet SpanishAlphabet(" abcädefghijlümnñopqröstuvxyz",
    {0, 1, 3, 3, 5, 2, 1, 4, 2, 4, 1, 8, 1, 8, 3, 1, 8, 1, 3, 5, 1, 8, 1, 1, 1, 4, 8, 4, 10}, CommonVowels,
    SpanishConversions);
constexpr Alphabet TurkishAlphabet(" abcdefghijklmnoprstuvyzıüçşöğ",
    {0, 1, 3, 4, 2, 1, 7, 5, 5, 2, 10, 1, 1, 2, 1, 2, 5, 1, 2, 1, 2, 7, 3, 4, 1, 3, 4, 4, 7, 8},
    TurkishVowels);

struct LocaleInfo {
    const char* code;
    const Alphabet* alphabet;
};
// The position is the key, so an entry must not be moved without the enum. Locales can share an
// alphabet. The first entry has none.
constexpr LocaleInfo Locales[] = {  // indexed by GameLocale
    {"", nullptr}, {"en-us", &EnglishAlphabet}, {"en-gb", &EnglishAlphabet}, {"es-es", &SpanishAlphabet},
    {"es-mx", &SpanishAlphabet}, {"pt-br", &PortugueseAlphabet}, {"it-it", &ItalianAlphabet},
    {"de-de", &GermanAlphabet}, {"tr-tr", &TurkishAlphabet}, {"fr-fr", &FrenchAlphabet},
    {"en-norvex", &EnglishAlphabet}, {"it-dazu", &RadarevedoAlphabet}};

// Gives null for a number outside the table. An entry that is found can still lack an alphabet, so
// callers check both.
const LocaleInfo* FindLocale(GameLocale locale) {
    return size_t(locale) < std::size(Locales) ? &Locales[size_t(locale)] : nullptr;
}

const Alphabet& AlphabetOf(GameLocale locale) {
    const LocaleInfo* info = FindLocale(locale);
    if (!info || !info->alphabet) {
        throw KeyNotFound(Concat("No alphabet for the locale ", EnumName(locale)));
    }
    return *info->alphabet;
}

template <class T>
std::optional<uint8_t> IndexOf(std::span<const T> letters, const T& letter) {
    auto found = std::ranges::find(letters, letter);
    // The position fits into a byte, since an alphabet has room for only 31 letters.
    return found == letters.end() ? std::nullopt : std::optional(uint8_t(found - letters.begin()));
}

}

Text ToIsoString(GameLocale locale) {
    const LocaleInfo* info = FindLocale(locale);
    // A locale outside the table has a null text as its code.
    return info ? info->code : nullptr;
}

GameLocale ToGameLocale(const Text& code) {
    if (code == nullptr) throw InvalidArgument("A locale code is missing");
    // The code must match exactly, including its case, or the locale is Unknown.
    auto found = std::ranges::find(Locales, code.View(), [](auto& l) { return std::string_view(l.code); });
    return found == std::end(Locales) ? GameLocale::Unknown : GameLocale(found - Locales);
}

bool IsInUse(GameLocale locale) {
    const LocaleInfo* info = FindLocale(locale);
    // Mexican Spanish has an alphabet and can be looked up, but is left out here.
    return info && info->alphabet && locale != GameLocale::Spanish_MX;
}

std::span<const GameLocale> LocalesInUse() {
    // Filtered once, on the first call. The list is static, so the span that is returned stays
    // valid.
    static const std::vector<GameLocale> inUse = [] {
        auto usedLocales = EnumValues<GameLocale>();
        std::erase_if(usedLocales, [](GameLocale locale) { return !IsInUse(locale); });
        return usedLocales;
    }();
    return inUse;
}

namespace CharacterMappings {

std::span<const std::string_view> CharacterMap(GameLocale locale) {
    // Cuts off the unused end of the array. Otherwise a search for an empty letter would find the
    // first unused entry. The two functions below do the same.
    return std::span(AlphabetOf(locale).letters).first(AlphabetOf(locale).count);
}
std::span<const char16_t> CharacterMapChar(GameLocale locale) {
    return std::span(AlphabetOf(locale).characters).first(AlphabetOf(locale).count);
}
std::span<const uint8_t> CharacterScoreMap(GameLocale locale) {
    return std::span(AlphabetOf(locale).values).first(AlphabetOf(locale).count);
}
int LetterCount(GameLocale locale) {
    return int(AlphabetOf(locale).count);
}

std::span<const std::string_view> Vowels(GameLocale locale) {
    return AlphabetOf(locale).vowels;
}
bool IsVowel(GameLocale locale, std::string_view letter) {
    return std::ranges::count(Vowels(locale), letter) > 0;
}

std::vector<std::string_view> Consonants(GameLocale locale) {
    std::vector<std::string_view> consonants;
    // Skips the space, which is no vowel and would otherwise be listed as a consonant.
    for (auto letter : CharacterMap(locale).subspan(1)) {
        if (!IsVowel(locale, letter)) consonants.push_back(letter);
    }
    return consonants;
}

std::optional<uint8_t> LetterId(GameLocale locale, std::string_view letter) {
    return IndexOf(CharacterMap(locale), letter);
}
std::optional<uint8_t> LetterId(GameLocale locale, char16_t character) {
    return IndexOf(CharacterMapChar(locale), character);
}

int GetScoreForLetter(GameLocale locale, std::string_view letter) {
    // The id is checked before it is used, because 0 is a valid id, too.
    if (auto id = LetterId(locale, letter)) return CharacterScoreMap(locale)[*id];
    throw OutOfRange(Concat("No letter of ", EnumName(locale), ": ", letter));
}

int GetScoreForChar(GameLocale locale, char16_t character) {
    if (auto id = LetterId(locale, character)) return CharacterScoreMap(locale)[*id];
    throw OutOfRange(Concat("No letter of ", EnumName(locale), ": U+", int(character)));
}

std::optional<std::vector<uint8_t>> ToLetterIds(GameLocale locale, std::string_view word) {
    std::vector<uint8_t> ids;
    std::string converted = ConvertAllMultiCharacters(locale, word);
    for (std::string_view rest = converted; !rest.empty();) {
        char32_t character = TakeCodePoint(rest);
        // A character beyond U+FFFF would be cut down by the cast and could then pass for another
        // letter.
        auto id = character <= 0xFFFF ? LetterId(locale, char16_t(character)) : std::nullopt;
        // One unknown character refuses the whole word. An empty word is no failure and gives an
        // empty list.
        if (!id) return std::nullopt;
        ids.push_back(*id);
    }
    return ids;
}

std::string GetWordFromLetterIndices(GameLocale locale, std::span<const uint8_t> ids) {
    auto letters = CharacterMap(locale);
    std::string word;
    for (uint8_t id : ids) {
        if (id >= letters.size()) {
            throw OutOfRange(Concat("No letter of ", EnumName(locale), " has the id ", id));
        }
        // Adds the letter as written, so id 4 in Spanish comes back as "ch", even if the word was
        // given with ä.
        word += letters[id];
    }
    return word;
}

std::span<const Conversion> CharacterConversion(GameLocale locale) {
    const LocaleInfo* info = FindLocale(locale);
    // Does not throw for a locale without an alphabet, so the functions that convert whole words
    // return such text unchanged.
    return info && info->alphabet ? info->alphabet->conversions : std::span<const Conversion>();
}

bool IsMultiCharacter(GameLocale locale, std::string_view letter) {
    return std::ranges::count(CharacterConversion(locale), letter, &Conversion::letter) > 0;
}
bool IsConversionCharacter(GameLocale locale, std::string_view character) {
    return std::ranges::count(CharacterConversion(locale), character, &Conversion::character) > 0;
}

std::string ConvertAllMultiCharacters(GameLocale locale, std::string_view word) {
    std::string converted(word);
    // The order of the pairs does not matter, as no replacement produces text that another one
    // looks for. The same holds in the other direction.
    for (auto& [letter, character] : CharacterConversion(locale)) {
        converted = Replace(converted, letter, character);
    }
    return converted;
}
std::string ConvertAllToMultiCharacters(GameLocale locale, std::string_view word) {
    std::string converted(word);
    for (auto& [letter, character] : CharacterConversion(locale)) {
        converted = Replace(converted, character, letter);
    }
    return converted;
}

// Separates two errors: a locale that has no conversions at all, and a letter that is not among
// those of its locale.
static void RequireConversions(GameLocale locale) {
    if (!IsMultiCharacter(locale)) {
        throw CommonException(
            Concat("There's no available multi-character conversion for the locale ", EnumName(locale)));
    }
}

std::string_view ConvertMultiCharacter(GameLocale locale, std::string_view letter) {
    RequireConversions(locale);
    for (auto& conversion : CharacterConversion(locale)) {
        // The view points into the static table, not to the argument, so it stays valid.
        if (conversion.letter == letter) return conversion.character;
    }
    // Ordinary letters such as "a" end here as well. To convert a word that may contain them, use
    // ConvertAllMultiCharacters, which leaves them as they are.
    throw CommonException(Concat("The supplied letters ", letter, " in ", EnumName(locale),
        " could not be converted to an other character"));
}

std::string_view ConvertToMultiCharacter(GameLocale locale, std::string_view character) {
    RequireConversions(locale);
    for (auto& conversion : CharacterConversion(locale)) {
        if (conversion.character == character) return conversion.letter;
    }
    throw CommonException(Concat("The supplied conversion ", character, " in ", EnumName(locale),
        " could not be converted into a multi-character"));
}

static std::vector<Text> CollectLetters(bool inCapitals) {
    OrderedSet<std::string_view> letters;
    // The other alphabets contain no further letters.
    for (auto* alphabet :
        {&EnglishAlphabet, &GermanAlphabet, &PortugueseAlphabet, &SpanishAlphabet, &TurkishAlphabet}) {
        // Starts at id 0, so the space is included. The set drops the letters that the alphabets
        // share.
        for (size_t id = 0; id < alphabet->count; ++id) letters.Add(alphabet->letters[id]);
    }
    std::vector<Text> texts;
    // Capitals are made only now, from letters that are already unique.
    for (auto letter : letters) texts.push_back(inCapitals ? ToUpper(letter) : std::string(letter));
    return texts;
}
const std::vector<Text>& AllUnique() {
    // Collected on the first call and then kept, so callers may hold on to the reference.
    static const std::vector<Text> letters = CollectLetters(false);
    return letters;
}
const std::vector<Text>& AllUniqueUpper() {
    static const std::vector<Text> letters = CollectLetters(true);
    return letters;
}

}
}

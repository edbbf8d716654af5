/*
 * Reads lists of words and tells whether a word is on them, for two uses. One list covers all
 * languages and serves names and chats: lookups there undo disguises such as dots, digits and
 * accents, and RunFilter masks what they find. Computer players have a further list for each
 * language, which is asked before the registered filter. The lists are filled in the constructors
 * and only read afterwards.
 */
#include "rules/word_filter/all_language_bad_word_filter.h"

#include "base/files.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/random.h"
#include "rules/board/character_mappings.h"

namespace Lexaro {

// RunFilter picks one by its index, so each must be a single byte. None is a letter or digit, so
// the second pass of SymbolicFilter takes masked words for separators.
static constexpr std::string_view SYMBOL_REPLACEMENTS = "@#$%&*";
// Applied from top to bottom, each row to the result of the rows before. No replacement contains a
// symbol of the table, so the order of the rows doesn't change the result.
static constexpr std::pair<std::string_view, std::string_view> SYMBOL_CONVERSION[] = {
    {"$", "s"},
    {"#", "h"},
    {"@", "a"},
    {"&", "and"},
    {"!", "i"},
    {"+", "t"},
    {"/", "l"},
    {"\\", "l"},
    {"()", "o"},
    {"1", "l"},
    {"8", "ate"},
    {"5", "s"},
    {"0", "o"},
    {"3", "e"},
    {"ç", "c"},
    {"é", "e"},
    {"â", "a"},
    {"ê", "e"},
    {"î", "i"},
    {"ô", "o"},
    {"û", "u"},
    {"à", "a"},
    {"è", "e"},
    {"ì", "i"},
    {"ò", "o"},
    {"ù", "u"},
    {"á", "a"},
    {"í", "i"},
    {"ó", "o"},
    {"ú", "u"},
    {"Á", "a"},
    {"É", "e"},
    {"Í", "i"},
    {"Ó", "o"},
    {"Ú", "u"},
    {"Â", "a"},
    {"Ê", "e"},
    {"Î", "i"},
    {"Ô", "o"},
    {"Û", "u"},
    {"Ñ", "n"},
    {"ä", "a"},
    {"ö", "o"},
    {"ü", "u"},
    {"ñ", "n"},
};

// Returns the lines that aren't comments.
static std::vector<Text> ReadList(const std::filesystem::path& list) {
    auto file = ReadFile(list);
    // A list that can't be read must not pass for an empty one, which would let its words through.
    if (!file) throw IoError("cannot read the list of bad words, " + list.string());
    std::vector<Text> entries;
    for (auto line : SplitLines(AsChars(*file))) {
        if (!line.starts_with('#')) entries.emplace_back(line);
    }
    return entries;
}

// ---- Entries ----

// "kiss/es/ing" adds "kiss", "kisses" and "kissing". "kiss-/es" adds only "kisses".
void WordEntries::Add(std::string_view entries) {
    for (auto& entry : Split(Trim(entries), " ", true)) {
        auto parts = Split(entry, "/");
        std::string stem = parts.front().Str();
        // The beginning covers every ending, so parts after a slash are dropped here.
        if (stem.ends_with('*')) {
            stem.pop_back();
            AddBeginning(stem);
            continue;
        }
        if (stem.ends_with('-')) {
            stem.pop_back();
        } else {
            _words.insert(stem);
        }
        for (size_t i = 1; i < parts.size(); ++i) _words.insert(stem + parts[i].Str());
    }
}

void WordEntries::AddBeginning(std::string_view beginning) {
    if (BeginsWithEntry(beginning)) return;
    // Keeps the rule that no beginning begins with another one. If "sunf" stayed beside "sun", the
    // lookup of "sunset" would land on "sunf", the nearest one before it, and miss "sun".
    std::erase_if(_beginnings, [&](auto& longer) { return longer.starts_with(beginning); });
    _beginnings.emplace(beginning);
}

bool WordEntries::BeginsWithEntry(std::string_view word) const {
    // Whatever lies between a beginning and the word also has this beginning, so it isn't in the list.
    auto next = _beginnings.upper_bound(word);
    // The entry before `next` is the last one that doesn't sort after the word. If `next` is the
    // first entry, or the set is empty, there is none, and std::prev would be undefined.
    return next != _beginnings.begin() && word.starts_with(*std::prev(next));
}

// ---- Names and chats ----

AllLanguageBadWordFilter::AllLanguageBadWordFilter(const std::filesystem::path& list) {
    for (auto& line : ReadList(list)) _badWords.Add(line);
}

std::string AllLanguageBadWordFilter::ConvertSymbolsInWord(std::string_view text) {
    std::string converted(text);
    for (auto [symbol, letters] : SYMBOL_CONVERSION) {
        if (converted.find(symbol) != std::string::npos) converted = Replace(converted, symbol, letters);
    }
    return converted;
}

bool AllLanguageBadWordFilter::IsBadWord(std::string_view word) const {
    // Computer players ask this for thousands of moves, and most of these words need no conversion.
    if (std::ranges::all_of(word, [](char c) { return c >= 'a' && c <= 'z'; })) {
        return _badWords.Contains(word);
    }

    const std::string lower = ToLower(word);
    auto letters = CodePoints(lower);
    std::erase_if(letters, [](char32_t c) { return !IsLetter(c); });
    // The two disguises are undone separately. "s.h.i.t" needs its dots dropped, while "wh0r3"
    // needs its digits converted, not dropped. The first lookup also keeps accents, so the list
    // can hold "coño" without making "cono" a bad word.
    return _badWords.Contains(FromCodePoints(letters)) || _badWords.Contains(ConvertSymbolsInWord(lower));
}

bool AllLanguageBadWordFilter::ContainsBadWord(std::string_view phrase) const {
    return std::ranges::any_of(Split(phrase, " ", true), [this](auto& piece) { return IsBadWord(piece); });
}

bool AllLanguageBadWordFilter::IsBadOrPlural(std::string_view word) const {
    const std::string lower = ToLower(word);
    // "kisses" is tried as "kisses", "kisse" and "kiss". The empty ending stands for the word
    // itself.
    for (std::string_view ending : {"", "s", "es"}) {
        if (!lower.ends_with(ending)) continue;
        const std::string stem = lower.substr(0, lower.size() - ending.size());
        // Converting first and letting IsBadWord drop the rest also finds words that mix both
        // disguises, such as "$.h.i.t".
        if (IsBadWord(stem) || IsBadWord(ConvertSymbolsInWord(stem))) return true;
    }
    return false;
}

std::string AllLanguageBadWordFilter::RunFilter(std::string_view input, bool atPunctuation) const {
    // Works on code points, not bytes, so that "ñ" is replaced by one symbol and the text keeps
    // its length in characters.
    auto text = CodePoints(input);
    auto isSeparator = [atPunctuation](
                           char32_t c) { return atPunctuation ? !IsLetterOrDigit(c) : c == U' '; };
    auto randomSymbol = [] {
        const int index = ThreadSafeRandom::Random().Next(int(SYMBOL_REPLACEMENTS.size()));
        return char32_t(SYMBOL_REPLACEMENTS[index]);
    };
    // After the first round `begin` is at the start of a word or at the end. If the text starts
    // with separators, the first word is empty and the round only skips them.
    for (auto begin = text.begin(); begin != text.end();) {
        auto end = std::find_if(begin, text.end(), isSeparator);
        if (IsBadOrPlural(FromCodePoints({begin, end}))) std::generate(begin, end, randomSymbol);
        begin = std::find_if_not(end, text.end(), isSeparator);
    }
    return FromCodePoints(text);
}

// ---- Computer players ----

UnplayedWords::UnplayedWords(const std::filesystem::path& folder) {
    std::map<std::string, Ref<WordEntries>> languages;
    for (GameLocale locale : LocalesInUse()) {
        // English_US and English_GB share english.txt.
        const std::string name = ToLower(Split(EnumName(locale), "_").front());
        // A reference to the slot in the map, null until the file is read. Locales that share a
        // file also share the tile spellings of whichever comes first.
        auto& words = languages[name];
        if (!words) words = ReadWords(folder / (name + ".txt"), locale);
        _languages[locale] = words;
    }
}

Ref<WordEntries> UnplayedWords::ReadWords(const std::filesystem::path& file, GameLocale locale) {
    auto words = Make<WordEntries>();
    for (auto& line : ReadList(file)) {
        words->Add(line);
        // Moves on Spanish boards have "ä" for "ch". Puzzles have "ch".
        if (CharacterMappings::IsMultiCharacter(locale)) {
            words->Add(CharacterMappings::ConvertAllMultiCharacters(locale, line));
        }
    }
    return words;
}

bool UnplayedWords::Contains(GameLocale locale, std::string_view word) const {
    // The list of the language is matched exactly, without lower-casing or conversion. Only the
    // filter does these. A locale that isn't in use makes at() throw.
    return _languages.at(locale)->Contains(word) || Service<IBadWordFilter>()->IsBadWord(word);
}

bool IsOffensiveWord(GameLocale locale, std::string_view word) {
    return Service<UnplayedWords>()->Contains(locale, word);
}

}

// Finds offensive words in names and chats, and words that computer players don't use.
#pragma once
#include "base/object.h"
#include "base/text.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/word_filter/api/bad_word_filter.h"

namespace Lexaro {

// A list of words. Most of its entries match only whole words. An entry with a star matches all words that
// begin with it. The top of content/rules/bad_words.txt describes the other forms.
class WordEntries {
public:
    void Add(std::string_view entries);  // separated by spaces
    bool Contains(std::string_view word) const { return _words.contains(word) || BeginsWithEntry(word); }

private:
    void AddBeginning(std::string_view beginning);
    bool BeginsWithEntry(std::string_view word) const;

    std::set<std::string, std::less<>> _words;
    std::set<std::string, std::less<>> _beginnings;  // none of them begins with another one
};

// Finds offensive words of all languages, even if symbols, digits or accents disguise them.
class AllLanguageBadWordFilter : public IBadWordFilter {
public:
    // The filter doesn't change after this, so any thread may use it.
    explicit AllLanguageBadWordFilter(const std::filesystem::path& list);

    bool IsBadWord(std::string_view word) const override;
    bool ContainsBadWord(std::string_view phrase) const override;  // checks each word between spaces

    // Returns the text with random symbols in place of bad words and their plurals. Words are separated by
    // spaces, or with `atPunctuation` by all characters that aren't letters or digits.
    std::string RunFilter(std::string_view input, bool atPunctuation) const;
    std::string SymbolicFilter(std::string_view input) const {
        return RunFilter(RunFilter(input, /*atPunctuation=*/false), /*atPunctuation=*/true);
    }

    static std::string ConvertSymbolsInWord(std::string_view text);  // "h3ll0" to "hello"

private:
    bool IsBadOrPlural(std::string_view word) const;

    WordEntries _badWords;
};

// The words that opponents, hints and puzzles don't use: those of the registered filter, and for each
// language further ones that names and chats may contain.
class UnplayedWords {
public:
    explicit UnplayedWords(const std::filesystem::path& folder);  // has a file for each language
    bool Contains(GameLocale locale, std::string_view word) const;  // the word is spelled as on tiles

private:
    static Ref<WordEntries> ReadWords(const std::filesystem::path& file, GameLocale locale);

    std::map<GameLocale, Ref<WordEntries>> _languages;
};

bool IsOffensiveWord(GameLocale locale, std::string_view word);  // asks the registered UnplayedWords

}

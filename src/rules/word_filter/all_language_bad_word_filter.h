// Finds offensive words of all languages, even if symbols, digits or accents disguise them. Most entries of
// the list match only whole words. An entry with a star matches all words that begin with it.
#pragma once
#include "base/text.h"
#include "rules/word_filter/api/bad_word_filter.h"

namespace Lexaro {

class AllLanguageBadWordFilter : public IBadWordFilter {
public:
    // The top of content/rules/bad_words.txt describes the form of the list. The filter doesn't change
    // after this, so any thread may use it.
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
    void AddEntry(std::string_view entry);
    bool IsListed(std::string_view word) const;
    bool IsBadOrPlural(std::string_view word) const;

    std::set<std::string, std::less<>> _badWords;
    std::vector<std::string> _badBeginnings;  // the beginnings of bad words, from entries with a star
};

// Further words that computer players don't play, although names and chats may contain them.
struct UnplayedWords : AllLanguageBadWordFilter {
    using AllLanguageBadWordFilter::AllLanguageBadWordFilter;
};

// Whether one of the two registered filters has the word. Opponents, hints and puzzles don't use such a word.
bool IsOffensiveWord(std::string_view word);

}

// Knows offensive words of all languages, also where symbols, digits or accents disguise them. Whole words match, and of an
// entry with a star all that begin so.
#pragma once
#include "base/text.h"
#include "rules/word_filter/api/bad_word_filter.h"

namespace Lexaro {

class AllLanguageBadWordFilter : public IBadWordFilter {
public:
    // The list's form is told at the top of content/rules/bad_words.txt. Only read afterwards, so any thread may ask.
    explicit AllLanguageBadWordFilter(const std::filesystem::path& list);

    bool IsBadWord(std::string_view word) const override;
    bool ContainsBadWord(std::string_view phrase) const override;  // in any of its pieces between blanks

    // The text with random symbols in place of bad words and their plurals. Words end at blanks, or at all but letters and digits.
    std::string RunFilter(std::string_view input, bool atPunctuation) const;
    std::string SymbolicFilter(std::string_view input) const {
        return RunFilter(RunFilter(input, false), true);
    }

    static std::string ConvertSymbolsInWord(std::string_view text);  // "h3ll0" to "hello"

private:
    void Add(std::string_view entry);
    bool Has(std::string_view word) const;
    bool IsBadOrPlural(std::string_view word) const;

    std::set<std::string, std::less<>> _badWords;
    std::vector<std::string> _families;  // how their words begin
};

// What computer players leave out as well, though names and chats may have it.
struct UnplayedWords : AllLanguageBadWordFilter {
    using AllLanguageBadWordFilter::AllLanguageBadWordFilter;
};

// No opponent, hint or puzzle has such a word: asks both of the registered lists.
bool IsOffensiveWord(std::string_view word);

}

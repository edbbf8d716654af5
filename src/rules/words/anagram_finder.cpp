/*
 * Finds the words that can be laid with some letters and wildcards. FindAnagrams counts the input
 * by letter number, then Finder walks the word graph depth-first, taking a letter on the way down
 * and giving it back on the way up. AddWord keeps the words that fit the query, grouped by length.
 * FindAnagrams doesn't call Errors, so checking the query is up to the caller.
 */
#include "rules/words/anagram_finder.h"

#include "base/unicode.h"

namespace Lexaro {

// A wildcard lets the search follow every letter of a list, so each further one multiplies the
// work.
constexpr int MaxWildcards = 3, MinWordLength = 2;

std::vector<Text> AnagramQuery::Errors() const {
    std::vector<Text> errors;
    if (!IsInUse(Locale)) errors.push_back("Invalid locale");
    // Returns at once, since an empty input would also be reported as too short. The other errors
    // can appear together.
    if (Input.Empty()) {
        errors.push_back("Input was empty");
        return errors;
    }
    auto letters = CodePoints(Input);
    if (letters.size() < MinWordLength) {
        errors.push_back(Concat("Too few input letters. Need at least ", MinWordLength, " characters"));
    }
    if (std::ssize(letters) > MaxLetters) {
        errors.push_back(Concat("Too many input letters. Only ", MaxLetters, " characters allowed"));
    }
    if (std::ranges::count(letters, U'_') > MaxWildcards) {
        errors.push_back(Concat("Too many wildcards. Only ", MaxWildcards, " wildcards allowed"));
    }
    // A letter that only other languages have is no mistake. No word uses it.
    auto isLetter = [](char32_t c) {
        const Text letter = FromCodePoints({&c, 1});
        return c == U'_' || (c != U' ' && std::ranges::count(CharacterMappings::AllUnique(), letter) > 0);
    };
    if (!std::ranges::all_of(letters, isLetter)) errors.push_back("Input contain invalid chars");
    return errors;
}

namespace {

struct Finder {
    const Dawg& dawg;
    const AnagramQuery& query;
    std::array<int, 32> lettersLeft{};  // how many of each letter are left, by letter number
    int wildcardsLeft = 0;
    std::vector<uint8_t> letters{};
    WordsBySize words{};

    void Search(Dawg::List list, int score) {
        // Each set bit is a letter that may come next. `rest & (rest - 1)` clears the lowest one:
        // 1010 gives letter 1, then 1000 gives letter 3, then 0 ends the loop.
        for (uint32_t rest = list.letters; rest; rest &= rest - 1) {
            int letter = std::countr_zero(rest);
            // A wildcard is spent only when the letter itself has run out, so each word is found
            // once, not again with a wildcard in its place. The reference matters: after the
            // decrement, choosing again could give the letter back to the wrong counter.
            int& source = lettersLeft[letter] > 0 ? lettersLeft[letter] : wildcardsLeft;
            if (source == 0) continue;
            --source;
            letters.push_back(uint8_t(letter));
            // The score map is shifted by one against the letter numbers. A wildcard scores as
            // much as the letter it stands for.
            int sum = score + CharacterMappings::CharacterScoreMap(dawg.Locale())[letter + 1];
            if (dawg.CompletesWord(list, letter)) AddWord(sum);
            // Goes on even after a complete word, because longer words may begin with it.
            Search(dawg.Next(list, letter), sum);
            letters.pop_back();
            ++source;
        }
    }

    void AddWord(int score) {
        int length = int(letters.size());
        // Counts letters of the graph, which can differ from the characters of the text. A query
        // length of 0 allows any length.
        if (length < MinWordLength || (query.Length > 0 && length != query.Length)) return;
        std::string word = dawg.ToText(letters);
        // Empty parts of the query match every word. The parts may overlap: "aba" both starts with
        // "ab" and ends with "ba".
        const bool matchesQuery = word.starts_with(query.Starts.View()) &&
            word.ends_with(query.Ends.View()) && word.find(query.Contains.View()) != word.npos;
        if (matchesQuery) words[length].push_back({score, std::move(word)});
    }
};

}

WordsBySize FindAnagrams(const Dawg& dawg, const AnagramQuery& query) {
    Finder finder{dawg, query};
    for (char32_t letter : CodePoints(query.Input)) {
        int number = Dawg::LetterToIndex(FromCodePoints({&letter, 1}), dawg.Locale());
        if (letter == U'_') ++finder.wildcardsLeft;
        // A letter that this language lacks has a negative number and is left out, so the search
        // goes on with the others.
        if (number >= 0) ++finder.lettersLeft[number];
    }
    finder.Search(dawg.Root(), 0);
    // A member of a local object isn't moved by itself on return, so without std::move the lists
    // would be copied.
    return std::move(finder.words);
}

}

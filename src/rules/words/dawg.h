// A word list as a graph, in which words share their beginnings and endings. A graph doesn't change once it
// is loaded, so all threads can use the same one.
//
// Letters are numbered by their id minus 1: "a" is 0. Texts are in lower case and have one character for
// each letter, such as "ä" for the Spanish "ch".
#pragma once
#include "base/object.h"
#include "rules/words/dawg_file.h"

namespace Lexaro {

class Dawg {
public:
    Dawg(std::span<const uint8_t> file, GameLocale locale);  // throws FormatError if the file is invalid

    using Loader = std::function<Bytes(const DawgFile&)>;
    // Returns the graph of a file. The whole process shares one graph for each file. If the graph isn't
    // loaded yet, `load` reads the file. If `load` is empty, the result is null in this case.
    static Ref<Dawg> GetOrCreateCache(const DawgFile& file, const Loader& load);
    static void ClearCache();

    GameLocale Locale() const { return _locale; }
    int CharsetSize() const { return _charsetSize; }

    bool HasWord(std::string_view word) const;
    bool HasPrefix(std::string_view prefix) const;
    // The letters that turn the prefix into a word when they are appended.
    std::vector<std::string> GetAllOneTileSuffixesFor(std::string_view prefix) const;
    // Calls `visit` for each word until it returns false.
    void GetAllWords(const std::function<bool(const std::string& word)>& visit) const;
    // The same for the words that begin with the prefix, shortest first. An empty prefix finds nothing.
    void FindWordsPrefixedBy(
        std::string_view prefix, const std::function<bool(const std::string& word)>& visit) const;

    // ---- Walking letter by letter ----

    // The letters that may follow a prefix.
    struct List {
        uint32_t letters = 0;  // a bit for each letter
        uint32_t position = 0;       // where the list begins in _lists
        bool Has(int letter) const { return letters >> letter & 1; }
    };
    List Root() const { return _root; }
    // The letters of the list that complete a word.
    uint32_t WordEnds(List list) const { return _lists[list.position]; }
    bool CompletesWord(List list, int letter) const { return WordEnds(list) >> letter & 1; }
    // The letters that may follow `letter`, which must be in the list.
    List Next(List list, int letter) const {
        const uint32_t* next =
            &_lists[list.position + 1 + 2 * std::popcount(list.letters & ((1u << letter) - 1))];
        return {next[0], next[1]};
    }

    // ---- Letters ----

    static constexpr int Blank = -1;
    static constexpr int Foreign = -999;  // not a letter of the language
    // The number of a letter, in either form: "ch" or "ä". Both " " and "?" are blanks.
    static int LetterToIndex(std::string_view letter, GameLocale locale);
    // The letter as one character, "?" for a blank, "!" for an invalid number.
    static std::string IndexToLetter(int index, GameLocale locale);
    std::string ToText(std::span<const uint8_t> letters) const;

private:
    List Load(std::span<const uint32_t> edges, uint32_t firstEdge, std::vector<List>& loadedLists, int depth);
    int ReadLetter(std::string_view& rest) const;
    std::optional<List> FindList(std::string_view prefix) const;
    bool VisitWords(List list, std::string& word, const std::function<bool(const std::string&)>& visit) const;

    GameLocale _locale;
    int _charsetSize = 0;
    // All lists, one behind the other. A list begins with its WordEnds(). Then each of its letters, the
    // lowest number first, has two entries: the List that follows this letter. So a search sees which letters
    // may follow without reading the next list. Index 0 is the empty list.
    std::vector<uint32_t> _lists{0};
    List _root;
    std::vector<std::string> _characters;  // the character of each letter, by number
    std::array<int16_t, 0x180> _letterNumbers;  // the number of each letter, by character; Foreign for others
};

}

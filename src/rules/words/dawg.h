// A word list as a graph in which words share their beginnings and their endings. Constant once loaded, so one graph serves
// every thread. Letters go by number here, their id less one: "a" is 0. In texts each letter is one character ("ä" for
// the Spanish "ch"), in lower case.
#pragma once
#include "base/object.h"
#include "rules/words/dawg_file.h"

namespace Lexaro {

class Dawg {
public:
    Dawg(std::span<const uint8_t> file, GameLocale locale);  // throws FormatError when the file is not sound

    // One graph a file for the whole process. Null when it is not loaded yet and there is no loader.
    using Loader = std::function<Bytes(const DawgFile&)>;
    static Ref<Dawg> GetOrCreateCache(const DawgFile& file, const Loader& load);
    static void ClearCache();

    GameLocale Locale() const { return _locale; }
    int CharsetSize() const { return _charsetSize; }

    bool HasWord(std::string_view word) const;
    bool HasPrefix(std::string_view prefix) const;
    // letters that complete a word
    std::vector<std::string> GetAllOneTileSuffixesFor(std::string_view prefix) const;
    // until `take` returns false
    void GetAllWords(const std::function<bool(const std::string& word)>& take) const;
    // The same for those that begin so, the shortest first; none for an empty prefix.
    void FindWordsPrefixedBy(
        std::string_view prefix, const std::function<bool(const std::string& word)>& take) const;

    // ---- Walking letter by letter ----

    // Where a prefix leads.
    struct List {
        uint32_t letters = 0;  // that may follow: a bit a letter
        uint32_t at = 0;
    };
    List Root() const { return _root; }
    uint32_t Ends(List list) const { return _lists[list.at]; }  // those of its letters that complete a word
    List Next(List list, int letter) const {  // `letter` is one of them
        const uint32_t* next = &_lists[list.at + 1 + 2 * std::popcount(list.letters & ((1u << letter) - 1))];
        return {next[0], next[1]};
    }

    // ---- Letters ----

    static constexpr int Blank = -1;
    static constexpr int Foreign = -999;  // no letter of the language
    // in either form; " " and "?" are blanks
    static int LetterToIndex(std::string_view letter, GameLocale locale);
    // "?" for a blank, "!" for no letter
    static std::string IndexToLetter(int index, GameLocale locale);
    std::string ToText(std::span<const uint8_t> letters) const;

private:
    List Load(std::span<const uint32_t> edges, uint32_t first, std::vector<List>& loaded, int depth);
    int TakeLetter(std::string_view& rest) const;
    std::optional<List> Follow(std::string_view prefix) const;
    bool Visit(List list, std::string& word, const std::function<bool(const std::string&)>& take) const;

    GameLocale _locale;
    int _charsetSize = 0;
    // Each list: its ends, then for each of its letters, lowest first, the List that follows. So a walk sees what may follow
    // a letter without going there.
    std::vector<uint32_t> _lists{0};
    List _root;
    std::vector<std::string> _letters;
    std::array<int16_t, 0x180> _numbers;  // of the letters, by character
};

}

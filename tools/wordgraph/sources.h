// Where words come from: word lists and spelling dictionaries.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/text.h"

namespace Lexaro {

std::vector<std::string> ReadLines(const std::string& path);  // throws FormatError if they aren't UTF-8

// Short words decide games, so people choose them. Rules may only make longer ones.
inline bool IsLong(std::u32string_view word) {
    return word.size() > 4;
}

// A dictionary of Hunspell: stems, and rules that make forms from them.
class SpellingDictionary {
public:
    // Such as "cant/RS".
    struct Entry {
        explicit Entry(std::string_view line);

        std::u32string stem;
        std::string flags;  // the names of the rules for this stem
        // Begins with the part of speech, such as "v" for a verb. Only French entries have it.
        std::string kind;
    };

    SpellingDictionary() = default;
    // `path` is that of a .dic file. The rules are in the .aff file beside it.
    explicit SpellingDictionary(const std::string& path);

    const std::vector<Entry>& Entries() const { return _entries; }
    // Returns the stem, its forms with endings, and then the same with each beginning, if they are long.
    std::vector<std::u32string> Forms(const Entry& entry) const;

    // These remove rules that make wrong words.
    void RemoveEndingsIn(std::u32string_view end);
    void RemoveBeginnings() { _beginnings.clear(); }

private:
    struct CharacterSet {
        std::u32string characters;
        bool others;  // the set has all characters except these
        bool Has(char32_t c) const { return (characters.find(c) != characters.npos) != others; }
    };
    // Adds an ending or a beginning to a stem: "posible" becomes "imposible".
    struct Rule {
        std::u32string cut, add;  // an ending replaces `cut`
        std::vector<CharacterSet> beside;  // what the stem must have there
        // Endings that can follow this one: "torta" becomes "tortilla", and this becomes "tortillas".
        std::string flags;
    };
    using Rules = std::unordered_map<std::string, std::vector<Rule>>;  // by their flags

    static std::vector<CharacterSet> Pattern(std::u32string_view text);
    std::vector<const Rule*> Named(std::string_view flags, const Rules& rules) const;
    std::string TakeFlag(std::string_view& flags) const;
    void AddForms(const std::u32string& stem, std::string_view flags, bool canGrowOn,
        std::vector<std::u32string>& forms) const;

    std::vector<Entry> _entries;
    Rules _endings, _beginnings;
    // How flags are written: as numbers ("12,7") or pairs of characters ("S.a0"). Otherwise each flag is one
    // character.
    bool _numbered = false, _paired = false;
};

// What a list is made from.
struct Sources {
    // Reads the files. Their names tell what they are.
    explicit Sources(std::span<char*> paths);

    std::vector<std::vector<std::string>> texts;  // the lines of each one. Most have one word in a line
    SpellingDictionary spelling;
    std::optional<Bytes> fullList;  // if the new list is a shorter one
    // What the corrections tell the grammar. Only German words have a second part.
    std::vector<std::pair<std::u32string, std::u32string>> hints;
};

}

// A set of words whose letters are scrambled in memory, so that a puzzle's answers can't be read there. It
// isn't thread-safe.
#pragma once
#include "base/text.h"

namespace Kindrel {
using namespace Base;

class ObfuscatedTrie {
public:
    ObfuscatedTrie();
    void Insert(std::string_view word);
    void Delete(std::string_view word);
    bool Search(std::string_view word) const { return Follow(word).endsWord; }  // whole words only
    // How many of the word's first letters are also the beginning of an inserted word.
    size_t Prefix(std::string_view word) const { return Follow(word).letters; }

private:
    // A letter of one or more words. It is scrambled with one of two masks, depending on its position.
    struct Node {
        char32_t letter;
        bool endsWord = false;
        // Indexes in _nodes. 0 means none, because that is the root.
        int child = 0;  // the first of the letters that can follow
        int sibling = 0;  // the next letter that can stand in this one's place
    };
    char32_t Scramble(char32_t letter, size_t position) const {
        return letter ^ char32_t(position + _masks[position % 2]);
    }
    int Child(int node, char32_t letter) const;
    // How far a word can be followed, beginning at the root.
    struct Way {
        size_t letters;
        int node;
        bool endsWord;
    };
    Way Follow(std::string_view word) const;

    std::array<uint8_t, 2> _masks;
    std::vector<Node> _nodes{{}};
};

}

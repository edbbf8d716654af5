// A set of words whose letters do not stand in memory as they are, so that a puzzle's answers are not simply read there.
// Shared between threads only under its owner's lock.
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
    // how many of its letters are known
    size_t Prefix(std::string_view word) const { return Follow(word).letters; }

private:
    // A letter at its depth, scrambled by a mask that alternates from letter to letter.
    struct Node {
        char32_t letter;
        bool endsWord = false;
        int child = 0;  // first letter that may follow
        int sibling = 0;  // next alternative to this one; 0, the root, stands for none
    };
    char32_t Scramble(char32_t letter, size_t position) const {
        return letter ^ char32_t(position + _masks[position % 2]);
    }
    int Child(int node, char32_t letter) const;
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

/*
 * Stores words as paths of scrambled letters in one vector of nodes, linked by index. Insert and
 * Follow both count positions from 0 at the root, so siblings share a mask and their scrambled
 * letters match exactly when the plain ones do.
 */
#include "spare/obfuscated_trie.h"

#include "base/unicode.h"
#include "platform/foundation/random.h"

namespace Kindrel {

ObfuscatedTrie::ObfuscatedTrie() {
    ThreadSafeRandom::Random().NextBytes(_masks);
}

int ObfuscatedTrie::Child(int node, char32_t letter) const {
    int child = _nodes[node].child;
    while (child && _nodes[child].letter != letter) child = _nodes[child].sibling;
    return child;
}

void ObfuscatedTrie::Insert(std::string_view word) {
    int node = 0;
    for (size_t position = 0; !word.empty(); ++position) {
        char32_t letter = Scramble(TakeCodePoint(word), position);
        int next = Child(node, letter);
        if (!next) {
            next = int(_nodes.size());
            // The new node goes to the front of its parent's list, so it takes over the former
            // first child as its sibling. Links are indexes because push_back can move the nodes.
            _nodes.push_back({letter, false, 0, _nodes[node].child});
            _nodes[node].child = next;
        }
        node = next;
    }
    _nodes[node].endsWord = true;
}

void ObfuscatedTrie::Delete(std::string_view word) {
    // The nodes of the word's letters are kept.
    if (auto way = Follow(word); way.endsWord) _nodes[way.node].endsWord = false;
}

ObfuscatedTrie::Way ObfuscatedTrie::Follow(std::string_view word) const {
    Way way{0, 0, false};
    for (; !word.empty(); ++way.letters) {
        const int next = Child(way.node, Scramble(TakeCodePoint(word), way.letters));
        if (!next) return way;
        way.node = next;
    }
    way.endsWord = _nodes[way.node].endsWord;
    return way;
}

}

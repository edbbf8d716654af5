// One types a word where one otherwise draws it from tile to tile.
#pragma once
#include "base/function.h"
#include "base/signal.h"
#include "engine/input.h"

namespace Engine {
class Node;
}

namespace Lexaro {

// Keys that come while a finger could touch the node: a popup or a curtain before it keeps them away, as it does hands.
[[nodiscard]] Connection OnTyped(Node& node, Function<void(const Keystroke&)> press);

class WordTyping {
public:
    using Word = std::vector<int>;  // of tiles, by their index
    using Neighbours = Callee<bool(int tile, int next)>;

    // The word after the key. None for a letter that no tile continues it with, and for keys that write nothing.
    // `letters` are as the tiles show them; "" for one that can't be taken.
    std::optional<Word> Press(const Keystroke& key, const Word& laid, const std::vector<Text>& letters, const Text& typed, Neighbours areNeighbours);
    // Asked at Enter: more was typed than the tiles could spell, and what they do spell was not meant.
    bool WasCutShort(const Word& laid) { return std::exchange(_isCutShort, false) && laid == _word; }

private:
    Word _word;
    std::string _typed;  // it may be shorter than the word: a tile may have two letters
    bool _isCutShort = false;
};

}

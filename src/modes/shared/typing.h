// One types a word where one otherwise draws it from tile to tile.
#pragma once
#include "base/function.h"
#include "base/routine.h"
#include "base/signal.h"
#include "engine/input.h"
#include "rules/board/api/enums/game_locale.h"

namespace Engine {
class Node;
}

namespace Lexaro {

// Keys that come while a finger could touch the node: a popup or a curtain before it keeps them away, as it does hands. That is
// tried in the middle of `place`, if the node's own may be empty. What is written comes one character at a time.
[[nodiscard]] Connection OnTyped(Node& node, Function<void(const Keystroke&)> press, Node* place = nullptr);

// Keys that come while tiles move, or a hand holds something, are not lost: they wait, in their order.
class AwaitingKeys {
public:
    AwaitingKeys(Function<bool()> isFree, Function<void(const Keystroke&)> take)
        : _isFree(std::move(isFree)), _take(std::move(take)) {}

    void Press(const Keystroke& key);
    void Drop() { _keys.clear(); }

private:
    Routine Take();

    Function<bool()> _isFree;
    Function<void(const Keystroke&)> _take;
    std::deque<Keystroke> _keys;
    RoutineHandle _taking;
    Routines _routines;
};

class WordTyping {
public:
    using Word = std::vector<int>;  // of tiles, by their index
    using Neighbours = Callee<bool(int tile, int next)>;
    using Worth = Callee<int(const Word& word)>;

    // The word after the key: of those that spell it, the dearest. Tiles that were laid by hand stay if they can. None for a
    // letter that no tile continues it with: the player is to feel it.
    // `letters` are as the tiles show them; "" for one that can't be taken. Beyond `room` tiles no word grows.
    std::optional<Word> Press(const Keystroke& key, const Word& laid, const std::vector<Text>& letters,
        GameLocale locale, Neighbours areNeighbours, Worth worth, size_t room = std::string::npos);
    // Asked at Enter: more was typed than the tiles could spell, and what they do spell was not meant.
    bool WasCutShort(const Word& laid) { return std::exchange(_isCutShort, false) && laid == _word; }

private:
    Word _word;
    std::string _typed;  // it may be shorter than the word: a tile may have two letters
    size_t _byHand = 0;  // so many of the word's first tiles were not typed
    bool _isCutShort = false;
};

}

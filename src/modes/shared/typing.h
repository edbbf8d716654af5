// Lets the player type words on screens where tiles are selected by hand.
#pragma once
#include "base/function.h"
#include "base/record.h"
#include "base/routine.h"
#include "base/signal.h"
#include "engine/input.h"
#include "rules/board/api/enums/game_locale.h"

namespace Engine {
class Node;
}

namespace Lexaro {

// Calls `onKey` for each key, unless a popup or a curtain covers the node. This is checked in the middle of
// `place`, which is needed if there may be nothing in the middle of the node itself. Typed text is passed on
// one character at a time, and in Latin letters.
[[nodiscard]] Connection SubscribeToKeystrokes(
    Node& node, Function<void(const Keystroke&)> onKey, Node* place = nullptr);

// Keeps the keys that the player presses while tiles are moving or being dragged, and passes them on
// afterwards.
class AwaitingKeys {
public:
    AwaitingKeys(Function<bool()> isFree, Function<void(const Keystroke&)> processKey)
        : _isFree(std::move(isFree)), _processKey(std::move(processKey)) {}

    void Add(const Keystroke& key);
    void Clear() { _keys.clear(); }

private:
    Routine ProcessKeys();

    Function<bool()> _isFree;
    Function<void(const Keystroke&)> _processKey;
    std::deque<Keystroke> _keys;
    RoutineHandle _processing;
    Routines _routines;
};

// Finds the tiles that spell what the player types.
class WordTyping {
public:
    using Word = std::vector<int>;  // the indexes of its tiles
    using Neighbours = Callee<bool(int tile, int next)>;
    using WordRating = Callee<int(const Word& word)>;

    // Returns the word after the key was pressed. If there are several ways to spell it, the one that
    // `rateWord` rates highest is returned. Tiles that were laid by hand are kept if possible. Returns
    // nothing if no tile continues the word with the typed letter. The caller should then let the player
    // notice that.
    //
    // `laid` is the word so far, and `letters` are the letters on all tiles, or "" for tiles that can't be
    // selected. The word has at most `maxLength` tiles.
    std::optional<Word> ApplyKey(const Keystroke& key, const Word& laid, const std::vector<Text>& letters,
        GameLocale locale, Neighbours areNeighbours, WordRating rateWord,
        size_t maxLength = std::string::npos);
    // Called when the player presses Enter. Returns true if the tiles spell only a part of what the player
    // has typed, so that `laid` isn't the intended word. If the tiles stay there, a second Enter submits
    // them.
    bool RejectIncompleteWord(const Word& laid) {
        const bool isCutShort = std::exchange(_isCutShort, false);
        return isCutShort && laid == _lastWord;
    }

private:
    Word _lastWord;
    std::string _typedLetters;  // can be shorter than the word, because a tile can have two letters
    size_t _handLaidCount = 0;  // how many tiles at the beginning of the word were laid by hand
    bool _isCutShort = false;  // the tiles couldn't spell the letter that was typed last
};

}

// A word as a player types it, letter by letter, on a board where other words lie: all that is remembered are his keys. Where his
// tiles lie, and which letters are missing, is read anew with each, from all of them.
//
//   TypedWord typed{.near = star};
//   for (char32_t key : U"party") Show(TypeLetter(typed, key, board).tiles);
#pragma once
#include "base/text.h"
#include "rules/board/api/records/board_layout.h"
#include "rules/board/api/records/board_state.h"
#include "rules/play/dictionary_manager.h"

namespace Lexaro {

// All that the player has said of his word.
struct TypedWord {
    std::u32string keys{};  // as tiles spell them, in small letters; also those that can't be laid
    size_t refused = 0;  // so many were there at the last Enter that played nothing
    bool isNamed = false;  // that Enter has named the last missing one: Backspace is about it

    static constexpr int Nowhere = -2;
    int square = -1;  // where he wants it to begin; -1: where it brings most
    bool isDown = false;
    int near = -1;  // of equal places, the nearest to this one
};

// Without the tiles that were typed.
struct TypingBoard {
    const BoardLayout& layout;
    BoardState& state;
    const DictionaryManager& words;
    std::map<int, Text> byHand;  // his other tiles, by their squares
    std::vector<int> closed;  // squares that nobody can play
    std::vector<Text> rack;  // the typed tiles, too, but none that can't be touched; " " for a blank
};

struct TypedReading {
    struct Tile {
        int square;
        Text letter;
        bool isBlank;
        size_t from;  // the first of its keys
    };
    struct Missing {
        size_t key;
        bool lacksRoom;  // he has a tile for it
    };
    std::vector<Tile> tiles;  // of his rack, in the order of the word
    bool isDown = false;
    std::vector<Missing> missing;
    // slips, and a refused word that gave way: these keys are to leave the list
    std::vector<size_t> forgotten;
    Text word;  // with letters of the board, and those that only lack room
    bool isWord = false, canBecomeWord = false;
    bool hasPlace = false;  // where it is valid
};

TypedReading ReadTyped(const TypedWord& typed, const TypingBoard& board);
bool IsLastKeyMissing(const TypedWord& typed, const TypedReading& reading);

// ---- What keys do to the list. Each answers how the word lies then. ----

TypedReading ReadAgain(TypedWord& typed, const TypingBoard& board);  // what is forgotten leaves the list
TypedReading TypeLetter(TypedWord& typed, char32_t letter, const TypingBoard& board);
// The missing letter that was typed last, or that Enter has named; else the last tile, with all that was typed since.
TypedReading TakeBackLetter(TypedWord& typed, const TypingBoard& board);
void RefuseWord(TypedWord& typed, const TypedReading& reading);  // Enter has played nothing

}

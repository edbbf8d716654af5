// A word that the player types, letter by letter, on a board with other words. Only the typed keys are
// remembered. With each new one, all of them are read again to find out where the tiles lie and which letters
// are missing.
//
//   TypedWord typed{.nearSquare = star};
//   for (char32_t key : U"party") Show(TypeLetter(typed, key, board).tiles);
#pragma once
#include "base/text.h"
#include "rules/board/api/records/board_layout.h"
#include "rules/board/api/records/board_state.h"
#include "rules/play/dictionary_manager.h"

namespace Lexaro {

// What the player has typed, and where the word should lie.
struct TypedWord {
    // In small letters, as tiles spell them. Also those that can't be laid.
    std::u32string keys{};
    size_t refusedKeyCount = 0;  // the number of keys when Enter last failed to play the word
    // Enter has told the player about the last missing letter. Backspace takes back that letter then.
    bool isMissingLetterNamed = false;

    static constexpr int Nowhere = -2;
    int startSquare = -1;  // where the word should begin; -1: wherever it scores most
    bool isDown = false;
    int nearSquare = -1;  // of equally good places, the word takes the one nearest to this square
};

// The board on which the player types, without the typed tiles.
struct TypingBoard {
    const BoardLayout& layout;
    BoardState& state;
    const DictionaryManager& dictionary;
    std::map<int, Text> tilesLaidByHand;  // tiles that the player has laid without typing, by square
    std::vector<int> closedSquares;  // squares on which no tile can be laid
    // The player's tiles, including the typed ones, but not those that can't be moved now. " " is a blank.
    std::vector<Text> rack;
};

// What the typed keys have come to.
struct TypedReading {
    struct Tile {
        int square;
        Text letter;
        bool isBlank;
        size_t keyIndex;  // the index of its first key
    };
    struct MissingLetter {
        size_t keyIndex;  // its index
        bool lacksRoom;  // the player has a tile for it, but it has no place
    };
    std::vector<Tile> tiles;  // the player's tiles, in the order of the word
    bool isDown = false;
    std::vector<MissingLetter> missingLetters;
    // Indexes of keys to be dropped: typing errors, or a refused word when the player has begun another one.
    std::vector<size_t> forgottenKeys;
    Text word;  // with letters on the board, and with those that only lack room
    bool isWord = false, canBecomeWord = false;
    bool hasValidPlace = false;  // there is a valid place for the word
};

TypedReading ReadTypedWord(const TypedWord& typed, const TypingBoard& board);
bool IsLastKeyMissing(const TypedWord& typed, const TypedReading& reading);

// ---- What keys do to the word. Each function returns how the word lies afterwards. ----

TypedReading RereadTypedWord(TypedWord& typed, const TypingBoard& board);  // also drops the forgotten keys
TypedReading TypeLetter(TypedWord& typed, char32_t letter, const TypingBoard& board);
// Takes back the missing letter that was typed last, or that Enter has named. If there is none, takes back
// the last tile, and everything that was typed after it.
TypedReading RemoveLastLetter(TypedWord& typed, const TypingBoard& board);
void RefuseWord(TypedWord& typed, const TypedReading& reading);  // when Enter can't play the word

}

// Whether tiles may be laid where a player has put them, which words they form, and what those score. The search for moves
// counts the same by itself, as it counts so often (rules/words/move_generator.cpp).
#pragma once
#include "rules/board/api/records/board.h"
#include "rules/play/dictionary_manager.h"

namespace Lexaro {

enum class BoardSubmitState : int32_t {
    OK = 0,
    ERROR_NON_LINEAR = 1,  // not in one row or column, or not on free squares
    ERROR_SINGLE_LETTER = 2,  // the first word has one letter
    ERROR_INVALID_WORD_FORMED = 3,
    ERROR_INVALID_START_POSITION = 4,  // the first word covers no start
    ERROR_NOT_BUILT_FROM_EXISTING_LETTERS = 5,  // it touches no tile on the board
    ERROR_GAPS_IN_PLACEMENT = 6,
    NO_PLACED_TILES = 7,
};
ENUM_NAMES(BoardSubmitState, OK, ERROR_NON_LINEAR, ERROR_SINGLE_LETTER, ERROR_INVALID_WORD_FORMED,
    ERROR_INVALID_START_POSITION, ERROR_NOT_BUILT_FROM_EXISTING_LETTERS, ERROR_GAPS_IN_PLACEMENT,
    NO_PLACED_TILES)

// A word that a play forms.
struct TilePlacedEventArgs {
    std::vector<Ref<Tile>> ActivatedTiles;  // in reading order, those that lay there already among them
    // indexes of all squares covered by this play, also by its other words
    std::vector<int> ActivatedSquares;
    Text Word;  // one character a letter
    int WordScore = 0;
    int StartIndex = 0;  // squares of its first and last letter
    int EndIndex = 0;
    bool IsBingo = false;  // valid, and the bonus for a whole rack is in its score
    bool IsPotentialBingo = false;  // the same, valid or not

    Ref<PlayedWord> GetPlayedWord(const BoardLayout& layout) const;
};

struct TilePlacement {
    BoardSubmitState State = BoardSubmitState::OK;
    std::vector<TilePlacedEventArgs> Success;  // valid words, in the order of their tiles, across before down
    std::vector<TilePlacedEventArgs> Failure;  // the others
};

// `tiles` stand on their BoardIndex and have letter and score (DictionaryManager::SetupTiles). Without a dictionary every
// word is valid. They join the board when all is well and `commit` is set.
TilePlacement PlaceTiles(const BoardLayout& layout, BoardState& board, std::span<const Ref<Tile>> tiles,
    const DictionaryManager* dictionary, bool commit);

// What the words that they form would score, be they right or wrong, without the bonus for a whole rack. `tiles` as above.
int GetPotentialScore(const BoardLayout& layout, const BoardState& board, std::span<const Ref<Tile>> tiles);

}

// Checks whether tiles may be laid where a player has put them, finds the words that they form, and
// computes the scores of these words. The search for moves has faster code for the scores
// (rules/words/move_generator.cpp), which must agree with this.
#pragma once
#include "rules/board/api/records/board.h"
#include "rules/play/dictionary_manager.h"

namespace Lexaro {

enum class BoardSubmitState : int32_t {
    OK = 0,
    ERROR_NON_LINEAR = 1,  // not in one row or column, or not on free squares
    ERROR_SINGLE_LETTER = 2,  // the first word has one letter
    ERROR_INVALID_WORD_FORMED = 3,
    ERROR_INVALID_START_POSITION = 4,           // the first word doesn't cover a start square
    ERROR_NOT_BUILT_FROM_EXISTING_LETTERS = 5,  // the tiles touch no tile on the board
    ERROR_GAPS_IN_PLACEMENT = 6,
    NO_PLACED_TILES = 7,
};
ENUM_NAMES(BoardSubmitState, OK, ERROR_NON_LINEAR, ERROR_SINGLE_LETTER, ERROR_INVALID_WORD_FORMED,
    ERROR_INVALID_START_POSITION, ERROR_NOT_BUILT_FROM_EXISTING_LETTERS, ERROR_GAPS_IN_PLACEMENT,
    NO_PLACED_TILES)

// A word that a play forms.
struct TilePlacedEventArgs {
    std::vector<Ref<Tile>> ActivatedTiles;  // all tiles of the word, in reading order
    // The indexes of all squares on which the player has put tiles, including those outside this word.
    std::vector<int> ActivatedSquares;
    Text Word;  // with one character for each letter
    int WordScore = 0;
    int StartIndex = 0;  // the square of the first letter
    int EndIndex = 0;    // the square of the last letter
    bool IsBingo = false;  // the word is valid, and its score includes the bonus for a whole rack
    bool IsPotentialBingo = false;  // the same for a word that may be invalid

    Ref<PlayedWord> GetPlayedWord(const BoardLayout& layout) const;
};

struct TilePlacement {
    BoardSubmitState State = BoardSubmitState::OK;
    std::vector<TilePlacedEventArgs> ValidWords;  // valid words, ordered by their tiles, across before down
    std::vector<TilePlacedEventArgs> InvalidWords;  // invalid words
};

// Each tile needs its BoardIndex, letter and score (see DictionaryManager::SetupTiles). If `dictionary` is
// null, the words aren't looked up. With `commit`, the tiles are added to the board if the play is valid.
TilePlacement PlaceTiles(const BoardLayout& layout, BoardState& board, std::span<const Ref<Tile>> tiles,
    const DictionaryManager* dictionary, bool commit);

// The score of all words that the tiles form, valid or not, without the bonus for a whole rack. The tiles
// need a BoardIndex, a letter and a score here, too.
int GetPotentialScore(const BoardLayout& layout, const BoardState& board, std::span<const Ref<Tile>> tiles);

}

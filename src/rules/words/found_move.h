// The moves that the generator finds, and the interface for receiving them. Moves always come in the same
// order, rows before columns. This order decides between equal moves, and random choices depend on it.
#pragma once
#include "rules/board/api/records/board_layout.h"
#include "rules/board/move.h"
#include "rules/words/dawg.h"

namespace Lexaro {

// The squares that a word covers.
struct WordSquares {
    int x, y;  // column and row of the first letter
    int length;
    bool isVertical;
};

// Whether a closed border of the board lies between two of these squares. No word may cross it.
bool CrossesClosedBorder(const BoardLayout& layout, const WordSquares& word);

struct FoundMove : WordSquares {
    const Dawg& dawg;
    // The letter numbers of the whole word. They are valid only until Add() returns.
    std::span<const uint8_t> letters;
    int score;
    int blankBitMap;  // as in Move
    int rackLettersUsed;
    bool isBingo;

    std::string Word() const { return dawg.ToText(letters); }
    Move ToMove() const;
};

void SortByScore(std::vector<Move>& moves);  // best first; equal scores keep their order

// Receives each move that the generator finds.
class IDawgScannerMoveFilter {
public:
    virtual ~IDawgScannerMoveFilter() = default;
    virtual void Add(const FoundMove& move) = 0;
    // True ends the search early. The generator doesn't ask after every move, so a few more may come.
    virtual bool HasEnough() const { return false; }
};

// Keeps all moves except those that cross a closed border of the board.
class AllValidMovesFilter : public IDawgScannerMoveFilter {
public:
    explicit AllValidMovesFilter(const BoardLayout& layout) : _layout(layout) {}
    void Add(const FoundMove& move) override;
    std::vector<Move> Moves;

private:
    const BoardLayout& _layout;
};

}

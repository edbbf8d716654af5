// What the search for moves hands on, and to whom. Moves come in a fixed order, by which ties and draws are settled: rows
// before columns.
#pragma once
#include "rules/board/api/records/board_layout.h"
#include "rules/board/move.h"
#include "rules/words/dawg.h"

namespace Lexaro {

// Where a word lies.
struct WordSquares {
    int x, y;  // column and row of its first letter
    int length;
    bool isVertical;
};

struct FoundMove : WordSquares {
    const Dawg& dawg;
    std::span<const uint8_t> letters;  // of the whole word, by number; they live until Add returns
    int score;
    int blankBitMap;
    int rackLettersUsed;
    bool isBingo;

    std::string Word() const { return dawg.ToText(letters); }
    Move ToMove() const;
};

void SortByScore(std::vector<Move>& moves);  // best first, equal ones as they were

class IDawgScannerMoveFilter {
public:
    virtual ~IDawgScannerMoveFilter() = default;
    virtual void Add(const FoundMove& move) = 0;
    virtual bool HasEnough() const { return false; }  // ends the search early
};

// All that cross no closed border of the board.
class AllValidMovesFilter : public IDawgScannerMoveFilter {
public:
    explicit AllValidMovesFilter(const BoardLayout& layout) : _layout(layout) {}
    void Add(const FoundMove& move) override;
    std::vector<Move> Moves;

private:
    const BoardLayout& _layout;
};

}

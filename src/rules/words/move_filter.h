// What becomes of the moves that a search finds. They come in a fixed order, the one that ties and draws are settled by: rows
// before columns.
#pragma once
#include "rules/board/api/records/board_layout.h"
#include "rules/words/dawg.h"
#include "rules/board/move.h"

namespace Lexaro {

// As the search has it; its letters live until Add returns.
struct FoundMove {
    const Dawg* dawg;
    std::span<const uint8_t> letters;  // of the whole word, by number
    int x, y;                          // column and row of the first
    bool isVertical;
    int score;
    int blankBitMap;
    int rackLettersUsed;
    bool isBingo;

    std::string Word() const { return dawg->ToText(letters); }
    Move ToMove() const;
};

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

#include "rules/words/found_move.h"

#include "rules/board/board_extra_features.h"

namespace Lexaro {

Move FoundMove::ToMove() const { return {Word(), x, y, blankBitMap, float(score), isVertical, isBingo, uint8_t(rackLettersUsed)}; }

void AllValidMovesFilter::Add(const FoundMove& move) {
    if (!CrossesDisabledConnection(_layout, move.x, move.y, move.length, move.isVertical)) Moves.push_back(move.ToMove());
}

}

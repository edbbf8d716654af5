/*
 * Collects found moves in the order they arrive, converting each at once because its letters live
 * only until Add returns.
 */
#include "rules/words/move_filter.h"

#include "rules/board/board_extra_features.h"

namespace Lexaro {

Move FoundMove::ToMove() const {
    return {Word(), x, y, blankBitMap, float(score), isVertical, isBingo, uint8_t(rackLettersUsed)};
}

void AllValidMovesFilter::Add(const FoundMove& move) {
    if (!CrossesDisabledConnection(_layout, move.x, move.y, int(move.letters.size()), move.isVertical)) Moves.push_back(move.ToMove());
}

}

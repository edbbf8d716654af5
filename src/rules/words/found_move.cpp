#include "rules/words/found_move.h"

#include "rules/board/board_extra_features.h"

namespace Lexaro {

Move FoundMove::ToMove() const { return {Word(), x, y, blankBitMap, float(score), isVertical, isBingo, uint8_t(rackLettersUsed)}; }

// Sorts numbers, as moves are large.
void SortByScore(std::vector<Move>& moves) {
    std::vector<uint32_t> order(moves.size());
    std::iota(order.begin(), order.end(), 0);
    std::ranges::stable_sort(order, std::greater(), [&](uint32_t i) { return moves[i].score; });
    std::vector<Move> sorted;
    sorted.reserve(moves.size());
    for (uint32_t i : order) sorted.push_back(std::move(moves[i]));
    moves = std::move(sorted);
}

void AllValidMovesFilter::Add(const FoundMove& move) {
    if (!CrossesDisabledConnection(_layout, move.x, move.y, move.length, move.isVertical)) Moves.push_back(move.ToMove());
}

}

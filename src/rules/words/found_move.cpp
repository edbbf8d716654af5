/*
 * Turns the generator's finds into moves that own their text, leaves out those that cross a closed
 * border, and sorts moves by score.
 */
#include "rules/words/found_move.h"

#include "rules/board/board_extra_features.h"

namespace Lexaro {

bool CrossesClosedBorder(const BoardLayout& layout, const WordSquares& word) {
    return CrossesDisabledConnection(layout, word.x, word.y, word.length, word.isVertical);
}

Move FoundMove::ToMove() const {
    return {Word(), x, y, blankBitMap, float(score), isVertical, isBingo, uint8_t(rackLettersUsed)};
}

// Sorts scores and indices instead of moves, which are large.
void SortByScore(std::vector<Move>& moves) {
    std::vector<std::pair<float, uint32_t>> order;  // negative score and index, so the best comes first
    order.reserve(moves.size());
    // Scores 10, 30, 30 give (-10, 0), (-30, 1), (-30, 2), which sort to the indices 1, 2, 0. The
    // index settles ties.
    for (auto& move : moves) order.emplace_back(-move.score, uint32_t(order.size()));
    std::ranges::sort(order);
    std::vector<Move> sorted;
    sorted.reserve(moves.size());
    // Each index occurs once, so no move is taken twice.
    for (auto& [score, i] : order) sorted.push_back(std::move(moves[i]));
    moves = std::move(sorted);
}

void AllValidMovesFilter::Add(const FoundMove& move) {
    if (!CrossesClosedBorder(_layout, move)) Moves.push_back(move.ToMove());
}

}

/*
 * Selects moves while a search runs: the best by score and then risk, or the squares that moves
 * would newly cover.
 */
#include "rules/words/move_filters.h"

namespace Lexaro {

void MaxValidMovesFilter::Add(const FoundMove& move) {
    // This comes first because it is the cheapest check.
    if (Move && float(move.score) < Move->score) return;
    if (CrossesClosedBorder(_layout, move) || !IsCandidate(move)) return;
    int risk = RiskOf(move);
    // Risk only settles ties: at 20 points each, risk 5 replaces risk 7, but a later 5 doesn't
    // replace the first.
    if (Move && float(move.score) == Move->score && risk >= _currentMoveRisk) return;
    Move = move.ToMove();
    _currentMoveRisk = risk;
}

int MaxValidMovesFilter::RiskOf(const FoundMove& move) const {
    std::vector<uint8_t> letterIds;
    // Letter numbers start at 0 but ids at 1, so "cab" changes from 2, 0, 1 to 3, 1, 2.
    for (uint8_t letter : move.letters) letterIds.push_back(letter + 1);
    return _riskEvaluator.TotalRisk(move, letterIds);
}

bool MaxValidMoveWithoutUndesiredTileFilter::IsCandidate(const FoundMove& move) const {
    if (_undesiredTile == Dawg::Blank) return move.blankBitMap == 0;
    auto squares = GenerateSquares(_layout, _state, move);
    for (size_t i = 0; i < squares.size(); ++i) {
        // The letter may still occur in the word where its tile is already on the board.
        if (squares[i].IsEmpty() && move.letters[i] == _undesiredTile) return false;
    }
    return true;
}

void MovesMapFilter::Add(const FoundMove& move) {
    if (CrossesClosedBorder(_layout, move)) return;
    for (auto& square : GenerateSquares(_layout, _state, move)) {
        if (square.IsEmpty()) Result[square.Index()] = true;
    }
}

}

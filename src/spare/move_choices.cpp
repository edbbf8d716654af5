/*
 * Chooses moves by their score in two ways. ScoreInRangeMoveFilter sees the moves one at a time
 * during a search and keeps only a few candidates, so it needs no list. The two scan functions
 * fetch the whole sorted list, best move first, and pick from it.
 */
#include "spare/move_choices.h"

#include "rules/board/board_extra_features.h"

namespace Lexaro {

// Only a reference to the layout is kept, so the layout must outlive the filter. The same seed and
// the same order of moves give the same selection.
ScoreInRangeMoveFilter::ScoreInRangeMoveFilter(const BoardLayout& layout, int randomSeed, int min, int max)
    : _layout(layout), _random(randomSeed), _min(min), _max(max) {
    if (max < min) throw InvalidArgument("Min cannot be bigger than Max");
}

void ScoreInRangeMoveFilter::Add(const FoundMove& move) {
    if (CrossesDisabledConnection(_layout, move.x, move.y, move.length, move.isVertical)) return;
    if (move.score < _min) {
        // The strict comparison keeps the first of several moves with the same score.
        if (!_nearestBelow || float(move.score) > _nearestBelow->score) _nearestBelow = move.ToMove();
    } else if (move.score > _max) {
        if (!_nearestAbove || float(move.score) < _nearestAbove->score) _nearestAbove = move.ToMove();
    } else {
        // Each move within the range has the same chance to be the selected one in the end.
        ++_count;
        // The third move replaces the selected one with a chance of 1/3. Each of the first two was
        // selected with 1/2 and survives with 2/3, which is 1/3 again.
        if (_count == 1 || _random.NextDouble() < 1.0 / _count) _selected = move.ToMove();
    }
}

std::optional<Move> ScoreInRangeMoveFilter::Selected() const {
    if (_selected) return _selected;
    // With moves on one side only, that side wins. With none at all, the result is empty.
    if (!_nearestBelow || !_nearestAbove) return _nearestBelow ? _nearestBelow : _nearestAbove;
    const float distanceBelow = float(_min) - _nearestBelow->score;
    const float distanceAbove = _nearestAbove->score - float(_max);
    return distanceBelow < distanceAbove ? _nearestBelow : _nearestAbove;
}

std::vector<Move> ScanHigherScoreMoves(const DawgBoardScanner& scanner, const BoardLayout& layout,
    const BoardState& state, Rack rack, size_t maxMoves, int maxOverlapTiles) {
    std::vector<Move> chosen;
    for (auto& move : scanner.GetSortedMoves(layout, state, rack)) {
        // At least one move is sought, even if `maxMoves` is 0.
        if (!chosen.empty() && chosen.size() >= maxMoves) break;
        if (GetMaxOverlapTiles(chosen, move, scanner.Locale()) <= maxOverlapTiles) chosen.push_back(move);
    }
    return chosen;
}

std::vector<Move> ScanMidScoreMoves(const DawgBoardScanner& scanner, const BoardLayout& layout,
    const BoardState& state, Rack rack, size_t maxMoves, int scoreRange, int scoreMedianDifference) {
    auto moves = scanner.GetSortedMoves(layout, state, rack);
    if (moves.empty()) return {};
    // A single move has to be caught here, because the middle index below would be (1 + 1) / 2 =
    // 1, past the end.
    if (moves.size() < maxMoves || moves.size() == 1) return {moves[0]};
    auto withScore = [&](float score) { return std::ranges::find(moves, score, &Move::score); };

    auto middle = moves.begin() + ptrdiff_t((moves.size() + moves.size() % 2) / 2);
    // Walks down one point at a time: from a middle score of 20 and a difference of 5 it tries 25,
    // 24, 23 and so on. If no score matches, the middle stays.
    for (float score = middle->score + float(scoreMedianDifference); score >= 0; --score) {
        auto found = withScore(score);
        if (found == moves.end()) continue;
        middle = found;
        break;
    }
    std::vector<Move> chosen{*middle};
    // Goes from the outside in. A range of 2 tries +2, -2, +1 and -1, and takes at most one move
    // for each.
    for (int distance = scoreRange; distance > 0; --distance) {
        for (int difference : {distance, -distance}) {
            auto found = withScore(middle->score + float(difference));
            if (found != moves.end() && chosen.size() < maxMoves) chosen.push_back(*found);
        }
    }
    return chosen;
}

}

#include "rules/words/move_classifier.h"

#include "base/unicode.h"

namespace Lexaro {

WordSquares SquaresOf(const Move& move) {
    return {move.x, move.y, int(CodePoints(move.word).size()), move.isVertical};
}

std::vector<MoveSquare> GenerateSquares(
    const BoardLayout& layout, const BoardState& state, const WordSquares& word) {
    std::vector<MoveSquare> squares;
    MoveSquare first(layout, state, word.x, word.y);
    for (int i = 0; i < word.length; ++i) squares.push_back(first.Along(word.isVertical, i));
    return squares;
}

EducationMoveFeatures MoveClassifier::GetMoveFeatures(const WordSquares& word, bool isBingo) const {
    using enum EducationMoveFeatures;
    int features = 0;
    if (IsParallel(word) > 0) features |= int(Parallel);
    if (isBingo) features |= int(Bingo);
    if (IsHook(word)) features |= int(Hook);
    if (UsesPremiumSquare(word)) features |= int(Premium);
    return EducationMoveFeatures(features);
}

bool MoveClassifier::IsHook(const WordSquares& word) const {
    return std::ranges::any_of(GenerateSquares(_layout, _state, word), [&](auto& square) {
        auto lengthensWord = [&](int side) {
            return square.Aside(word.isVertical, side).HasTile() &&
                square.Aside(word.isVertical, 2 * side).HasTile();
        };
        return square.IsEmpty() && (lengthensWord(-1) || lengthensWord(1));
    });
}

// Counts consecutive new tiles that have a neighbour on the same side. Only a run that ends at a tile of the
// board or at the end of the word counts: a new tile without a neighbour sets the count back to 0.
int MoveClassifier::IsParallel(const WordSquares& word) const {
    std::array<int, 2> runs{};  // the count for each side
    auto longestRun = [&] { return std::max(runs[0], runs[1]); };
    for (auto& square : GenerateSquares(_layout, _state, word)) {
        if (!square.IsEmpty()) {
            if (longestRun() > 1) break;
            runs = {};
            continue;
        }
        for (int side : {0, 1}) {
            const bool hasNeighbour = square.Aside(word.isVertical, side ? 1 : -1).HasTile();
            runs[side] = hasNeighbour ? runs[side] + 1 : 0;
        }
    }
    return longestRun() > 1 ? longestRun() + 1 : 0;
}

bool MoveClassifier::UsesPremiumSquare(const WordSquares& word) const {
    return std::ranges::any_of(GenerateSquares(_layout, _state, word),
        [](auto& square) { return square.IsEmpty() && square->IsPremium() && !square->IsStart; });
}

}

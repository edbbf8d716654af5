/*
 * Builds the square models from a board layout, finds squares by position, and passes later
 * changes on to the models. Squares are numbered row by row, so index 17 on a board 15 wide is
 * column 2 of row 1. One table of steps serves the search for neighbours, the choice of an edge
 * from an offset and the sorting of edges.
 */
#include "match/core/board_squares.h"

namespace Lexaro {

namespace {

using enum EdgeType;

struct Step {
    EdgeType edge;
    int x, y;
};
// The order matters: GetEdges() sorts stably, so edges that are equally far away keep the order
// they have here. CENTER isn't listed, and the lookups fall back to it.
constexpr Step EdgeSteps[] = {{UP, 0, -1}, {DOWN, 0, 1}, {RIGHT, 1, 0}, {LEFT, -1, 0}, {UP_LEFT, -1, -1},
    {UP_RIGHT, 1, -1}, {DOWN_LEFT, -1, 1}, {DOWN_RIGHT, 1, 1}};

Step StepTo(EdgeType edge) {
    auto found = std::ranges::find(EdgeSteps, edge, &Step::edge);
    return found == std::end(EdgeSteps) ? Step{CENTER, 0, 0} : *found;
}

// The first match wins, so a start square is START even if it also has a multiplier.
SquareModifier ModifierOf(const Square& square) {
    if (square.IsStart) return SquareModifier::START;
    if (square.TileMultiplier == 2) return SquareModifier::DOUBLE_LETTER;
    if (square.TileMultiplier == 3) return SquareModifier::TRIPLE_LETTER;
    if (square.WordMultiplier == 2) return SquareModifier::DOUBLE_WORD;
    if (square.WordMultiplier == 3) return SquareModifier::TRIPLE_WORD;
    return SquareModifier::DEFAULT;
}

std::vector<Ref<SquareModel>> SquaresOf(const BoardLayout& layout, GameMode mode) {
    std::vector<Ref<SquareModel>> squares;
    for (auto& square : layout.Squares) {
        squares.push_back(Make<SquareModel>(int(squares.size()), ModifierOf(square), mode));
    }
    return squares;
}

}

// With y turned over, the offset (20, -30) gives the step (1, 1), which is DOWN_RIGHT, and (3, 20)
// gives (0, -1), which is UP.
EdgeType GetEdge(Vec2 fromCenter) {
    constexpr float centerMargin = 8;
    auto side = [](float offset) {
        if (std::abs(offset) < centerMargin) return 0;
        return offset > 0 ? 1 : -1;
    };
    const int x = side(fromCenter.x);
    const int y = -side(fromCenter.y);  // the screen's y grows upwards, rows downwards
    auto found =
        std::ranges::find_if(EdgeSteps, [&](const Step& step) { return step.x == x && step.y == y; });
    return found == std::end(EdgeSteps) ? CENTER : found->edge;
}

std::vector<EdgeType> GetEdges(EdgeType first) {
    std::vector<EdgeType> edges;
    for (auto& step : EdgeSteps) edges.push_back(step.edge);
    auto from = StepTo(first);
    // Sorts by the distance between the steps. From UP, that is UP at 0, both upper corners at 1,
    // DOWN, RIGHT and LEFT at 2, and both lower corners at 3.
    std::ranges::stable_sort(edges, {}, [&](EdgeType edge) {
        auto to = StepTo(edge);
        return std::abs(to.x - from.x) + std::abs(to.y - from.y);
    });
    if (first == CENTER) edges.insert(edges.begin(), CENTER);
    return edges;
}

BoardSquares::BoardSquares(const BoardLayout& layout, GameMode mode)
    : Width(layout.Width), Height(layout.Height), Squares(SquaresOf(layout, mode)) {}

int BoardSquares::StartIndex() const {
    auto start =
        std::ranges::find(Squares, SquareModifier::START, [](auto& square) { return square->Modifier; });
    return start == Squares.end() ? -1 : (*start)->Index;
}

int BoardSquares::GetNeighborIndex(int index, EdgeType edge) const {
    auto step = StepTo(edge);
    const int x = index % Width + step.x;
    const int y = index / Width + step.y;
    // Column and row are checked separately because an index alone would wrap: on a board 15 wide,
    // square 14 has no RIGHT neighbour, although square 15 exists.
    const bool isOnBoard = x >= 0 && x < Width && y >= 0 && y < Height;
    return isOnBoard ? y * Width + x : -1;
}

int BoardSquares::NumMultipleStartingPoints() const {
    return int(
        std::ranges::count(Squares, SquareModifier::START, [](auto& square) { return square->Modifier; }));
}

void BoardSquares::UpdatePremiums(const BoardLayout& layout) {
    for (size_t i = 0; i < Squares.size() && i < layout.Squares.size(); ++i) {
        auto premium = ModifierOf(layout.Squares[i]);
        // Stores the new premium and compares it with the old one in one step, so unchanged
        // squares raise no change.
        const bool hasChanged = std::exchange(Squares[i]->Modifier, premium) != premium;
        if (hasChanged) Squares[i]->RaiseChange();
    }
}

void BoardSquares::ShowEducationFeedback(const std::vector<int>& indexes, Color color) {
    for (auto& square : Squares) {
        if (std::ranges::count(indexes, square->Index)) {
            square->ShowEducationFeedbackHighlight(indexes, color);
        } else {
            square->HideEducationFeedbackHighlight();
        }
    }
}

void BoardSquares::Disable(const std::vector<int>& indexes) {
    for (int index : indexes) {
        if (!Contains(index)) continue;
        Squares[index]->SetDisabled(true);
        Squares[index]->SetHidden(true);
    }
}

void BoardSquares::SetHovered(int index) {
    if (index == _hoveredIndex) return;
    const int previousIndex = std::exchange(_hoveredIndex, index);
    // The old or the new index can be -1, for which GetSquare() returns null.
    if (auto square = GetSquare(previousIndex)) square->SetTileHover(false);
    if (auto square = GetSquare(index)) square->SetTileHover(true);
}

}

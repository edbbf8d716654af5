// The squares of the board on which a match is played, and which of them are neighbours.
#pragma once
#include "engine/math.h"
#include "match/core/square_model.h"
#include "rules/board/api/records/board_layout.h"

namespace Lexaro {

// Rows are counted from the top, so UP leads to the row before.
enum class EdgeType : int32_t {
    CENTER = 0,
    UP = 1,
    DOWN = 2,
    RIGHT = 3,
    LEFT = 4,
    UP_RIGHT = 5,
    UP_LEFT = 6,
    DOWN_RIGHT = 7,
    DOWN_LEFT = 8,
};
ENUM_NAMES(EdgeType, CENTER, UP, DOWN, RIGHT, LEFT, UP_RIGHT, UP_LEFT, DOWN_RIGHT, DOWN_LEFT)

// Which edge of a square this offset from its centre points to. CENTER if it's below 8 units on both axes.
EdgeType GetEdge(Vec2 fromCenter);
// All edges, those nearest to `first` before the others.
std::vector<EdgeType> GetEdges(EdgeType first);

class BoardSquares {
public:
    BoardSquares(const BoardLayout& layout, GameMode mode);

    const int Width, Height;
    const std::vector<Ref<SquareModel>> Squares;

    int Count() const { return int(Squares.size()); }
    bool Contains(int index) const { return index >= 0 && index < Count(); }
    Ref<SquareModel> GetSquare(int index) const { return Contains(index) ? Squares[index] : nullptr; }
    int StartIndex() const;                                // the first start square, or -1
    int GetNeighborIndex(int index, EdgeType edge) const;  // -1 beyond the edge of the board
    int NumMultipleStartingPoints() const;
    // `word` has the indexes of its squares.
    bool IsInUpperHalf(const auto& word) const {
        return !word.empty() && (std::ranges::min(word) + std::ranges::max(word)) / Width < Height;
    }

    // Takes the premium squares of another layout of the same size. Some modes change them from turn to turn.
    void UpdatePremiums(const BoardLayout& layout);
    void ShowEducationFeedback(const std::vector<int>& indexes, Color color);  // removes it from all others
    void Disable(const std::vector<int>& indexes);  // hides them, and no tile can be laid there

    // Marks the square under the tile that is being dragged, and no other. -1: none.
    void SetHovered(int index);

private:
    int _hoveredIndex = -1;
};

}

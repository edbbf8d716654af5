// The squares of a match, and who is beside whom.
#pragma once
#include "engine/math.h"
#include "match/core/square_model.h"
#include "rules/board/api/records/board_layout.h"

namespace Lexaro {

// Rows are counted from the top: UP is one row less.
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

// of a square that was hit there; the middle 16 units are its CENTER
EdgeType GetEdge(Vec2 fromCenter);
std::vector<EdgeType> GetEdges(EdgeType first);   // all, those nearest to the first one before the others

class BoardSquares {
public:
    BoardSquares(const BoardLayout& layout, GameMode mode);

    const int Width, Height;
    const std::vector<Ref<SquareModel>> Squares;

    int Count() const { return int(Squares.size()); }
    bool Contains(int index) const { return index >= 0 && index < Count(); }
    Ref<SquareModel> GetSquare(int index) const { return Contains(index) ? Squares[index] : nullptr; }
    int StartIndex() const;                             // of the first start; -1 without one
    int GetNeighborIndex(int index, EdgeType edge) const;  // -1 beyond the board's edge
    int NumMultipleStartingPoints() const;
    bool IsInUpperHalf(const auto& word) const {  // its squares
        return !word.empty() && (std::ranges::min(word) + std::ranges::max(word)) / Width < Height;
    }

    // of the same size: some modes change them from turn to turn
    void TakePremiums(const BoardLayout& layout);
    void ShowEducationFeedback(const std::vector<int>& indexes, Color color);  // on these and no others
    void Disable(const std::vector<int>& indexes);  // they can't be played, and are not shown

    // Marks the square under the tile in hand, and no other; -1 for none.
    void SetHovered(int index);

private:
    int _hovered = -1;
};

}

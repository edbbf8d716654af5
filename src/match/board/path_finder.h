// Finds shortest paths across a board, in steps along rows and columns. Hidden squares can't be crossed.
#pragma once
#include "match/core/board_squares.h"

namespace Lexaro {

class LexaroBoardPathFinder {
public:
    struct Path {
        std::vector<int> Squares;  // from the end of the path back to its start
        bool IsPathComplete = false;
    };

    explicit LexaroBoardPathFinder(const BoardSquares& squares) : _squares(squares) {}

    // If there is no way, the path leads to the square where the search
    // has ended. An invalid index stands for the first square.
    Path GetPath(int fromIndex, int toIndex) const;

private:
    const BoardSquares& _squares;
};

}

// Shortest ways across a board whose hidden squares are walls, in steps along rows and columns.
#pragma once
#include "match/core/board_squares.h"

namespace Lexaro {

class LexaroBoardPathFinder {
public:
    struct Path {
        std::vector<int> Squares;  // from its end back to its start
        bool IsPathComplete = false;
    };

    explicit LexaroBoardPathFinder(const BoardSquares& squares) : _squares(squares) {}

    // An incomplete one leads to where the search has given up. What is no square stands for the first.
    Path GetPath(int fromIndex, int toIndex) const;

private:
    const BoardSquares& _squares;
};

}

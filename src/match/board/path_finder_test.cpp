/*
 * Runs GetPath on 3x3 boards, numbered row by row from 0 to 8, and compares whole paths. So the
 * choice among equally short ways is tested too.
 */
#include "match/board/path_finder.h"

#include <gtest/gtest.h>

#include "rules/board/board_design.h"

namespace Lexaro {

TEST(PathFinder, FindsTheShortestWayRoundWallsIfThereIsOne) {
    struct Case {
        std::vector<int> walls;
        int from, to;
        std::vector<int> way;  // empty if there is none
    };
    const Case cases[] = {
        {{}, 0, 8, {8, 7, 6, 3, 0}},
        {{}, 4, 4, {4}},
        {{1, 4}, 0, 2, {2, 5, 8, 7, 6, 3, 0}},
        {{0}, 0, 1, {1, 0}},
        {{}, 99, 1, {1, 0}},
        {{8}, 0, 8, {}},
        {{1, 4, 7}, 0, 2, {}},
    };
    for (auto& [walls, from, to, way] : cases) {
        BoardSquares squares(*ReadBoardDesign("* . .\n. . .\n. . ."), GameMode::ADVENTURE);
        squares.Disable(walls);
        auto path = LexaroBoardPathFinder(squares).GetPath(from, to);
        // An incomplete path counts as empty here, so the square where the search ended isn't
        // checked.
        EXPECT_EQ(path.IsPathComplete ? path.Squares : std::vector<int>(), way) << from << " to " << to;
    }
}

}

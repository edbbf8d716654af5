/*
 * Builds grids of several shapes and checks the board that is cut from each. A marked square in
 * the middle of the grid shows whether the squares still line up after the cut. Grids that can't
 * become a board have to throw.
 */
#include "spare/board_layout_creator.h"

#include <gtest/gtest.h>

#include "spare/tile_bag_file.h"

using namespace Lexaro;

TEST(LexaroBoardLayoutCreator, TrimsDisabledSquaresAroundTheBoard) {
    constexpr GameDefinition definition{GameLocale::English_US, GameType::LEXARO, GameMode::CLASSIC};
    const Bytes bag = TilebagSerializer(definition.Locale).ToBinary("e\t1\t12\nq\t10\t1");
    auto grid = [](int side, auto isEnabled) {
        std::vector<LexaroSquareConfig> config;
        for (int i = 0; i < side * side; ++i) {
            // Only the middle square gets a premium type, so its place on the finished board can
            // be checked.
            config.push_back({isEnabled(i % side, i / side), i == side * side / 2 ? 13 : 0});
        }
        return config;
    };
    struct {
        std::vector<LexaroSquareConfig> config;
        // `start` is the index after trimming. In the third case the middle is column 7, row 7.
        // Two columns are cut on the left, so it becomes 7 * 13 + 5 = 96.
        int width, height, start;
    } const cases[] = {
        {grid(15, [](int, int) { return true; }), 15, 15, 112},
        {grid(17, [](int x, int y) { return x % 16 > 0 && y % 16 > 0; }), 15, 15, 112},
        {grid(15, [](int x, int) { return x > 1; }), 13, 15, 96},
        {grid(5, [](int, int y) { return y < 4; }), 5, 4, 12},
    };
    for (auto& [config, width, height, start] : cases) {
        const auto layout = LexaroBoardLayoutCreator::Create(config, bag, definition);
        EXPECT_EQ(layout->Width, width);
        EXPECT_EQ(layout->Height, height);
        ASSERT_EQ(layout->Squares.size(), size_t(width * height));
        EXPECT_TRUE(layout->Squares[size_t(start)].IsStart);
        EXPECT_EQ(layout->Squares[size_t(start)].WordMultiplier, 2);
        EXPECT_TRUE(layout->TileBagState);
    }
    // Row 1 and column 1 have other enabled squares, so trimming can't remove this hole.
    auto isNotHole = [](int x, int y) { return x != 1 || y != 1; };
    EXPECT_THROW(LexaroBoardLayoutCreator::Create(grid(5, isNotHole), bag, definition), InvalidOperation);
    EXPECT_THROW(LexaroBoardLayoutCreator::Create(grid(5, [](int, int) { return false; }), bag, definition),
        InvalidArgument);
}

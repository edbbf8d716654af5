/*
 * Reads the classic board and checks its size, its single start and its symmetry, then hands the
 * reader three small designs that it has to refuse.
 */
#include "rules/board/board_design.h"

#include <gtest/gtest.h>

#include "base/files.h"

using namespace Lexaro;

TEST(BoardDesign, TheClassicBoardIsSymmetric) {
    auto file = ReadFile("content/rules/boards/classic.txt");
    ASSERT_TRUE(file);
    auto layout = ReadBoardDesign(AsChars(*file));
    ASSERT_EQ(layout->Width, 15);
    ASSERT_EQ(layout->Height, 15);

    constexpr int middle = 7 * 15 + 7;
    EXPECT_TRUE(layout->Squares[middle].IsStart);
    EXPECT_EQ(layout->Squares[middle].Index, middle);
    EXPECT_EQ(std::ranges::count_if(layout->Squares, &Square::IsStart), 1);

    for (int row = 0; row < 15; ++row) {
        for (int column = 0; column < 15; ++column) {
            uint8_t flags = layout->Squares[row * 15 + column].Flags();
            // Mirroring left to right and across the diagonal together imply mirroring top to
            // bottom, so that needs no check.
            EXPECT_EQ(layout->Squares[row * 15 + 14 - column].Flags(), flags);
            EXPECT_EQ(layout->Squares[column * 15 + row].Flags(), flags);
        }
    }
}

TEST(BoardDesign, InvalidDesignsAreRefused) {
    // A short second row, an unknown symbol and a missing start, one fault for each design.
    EXPECT_THROW(ReadBoardDesign(". *\n."), FormatError);
    EXPECT_THROW(ReadBoardDesign(". x *"), FormatError);
    EXPECT_THROW(ReadBoardDesign(". ."), FormatError);
}

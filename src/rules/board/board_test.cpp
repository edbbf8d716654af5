/*
 * Checks the board's records and the rules built on them, mostly on boards of 15 by 15 squares,
 * where a square's number is row * 15 + column. Two helpers build layouts and tiles from flag
 * bytes, and many expectations are such bytes or packed bits. Each test makes its own data, but
 * within a test the steps build on each other, as later expectations rely on earlier changes.
 */
#include <gtest/gtest.h>

#include "rules/board/api/common_exception.h"
#include "rules/board/api/records/board_layout.h"
#include "rules/board/api/records/board_state.h"
#include "rules/board/board_extra_features.h"
#include "rules/board/tile.h"

using namespace Lexaro;

namespace {

// The map yields its squares in rising order, so the flags line up with the bits however the
// caller wrote them.
BoardLayout LayoutOf(int width, int height, std::map<int, uint8_t> flags = {}) {
    BoardLayout layout;
    layout.Width = int16_t(width);
    layout.Height = int16_t(height);
    Bytes states((width * height + 7) / 8);  // a bit for each square
    Bytes bytes;
    for (auto [square, flag] : flags) {
        states[square / 8] |= 1 << square % 8;
        bytes.push_back(flag);
    }
    // The bits must come first, as SetSquareFlags reads them to learn which squares the flags
    // belong to.
    layout.SetSquareStates(states);
    layout.SetSquareFlags(bytes);
    return layout;
}

Ref<Tile> TileOn(int square, std::string_view letter, bool isBlank = false) {
    return Make<Tile>(Tile::GetFlagForLetter(GameLocale::English_US, letter, isBlank), square);
}

}

// 13 is 8 + 4 + 1: a doubled word on the start. 0x1E has both the letter and the word bit, and the
// letter wins, with 30 >> 3 = 3 and so a multiplier of 4. 0x21 is a minigame, whose lowest bit
// does not make it a start.
TEST(Square, FlagByteHoldsItsMultipliers) {
    struct {
        uint8_t flags;
        int tile, word;
        bool isStart, isMinigame;
    } cases[] = {
        {13, 1, 2, true, false},
        {1, 1, 1, true, false},
        {10, 2, 1, false, false},
        {18, 3, 1, false, false},
        {20, 1, 3, false, false},
        {0x1E, 4, 1, false, false},
        {0x21, 1, 1, false, true},
    };
    for (auto& c : cases) {
        Square square;
        square.SetFlags(c.flags);
        // Compared as one tuple, so a failure shows all four values. The flag byte is cast because
        // it would otherwise be printed as a character.
        EXPECT_EQ(
            std::tuple(square.TileMultiplier, square.WordMultiplier, square.IsStart, square.IsMinigame()),
            std::tuple(c.tile, c.word, c.isStart, c.isMinigame))
            << int(c.flags);
    }
    // 8 asks for a doubling, but names neither letter nor word and is no start.
    EXPECT_THROW(Square().SetFlags(8), InvalidDataSupplied);
}

TEST(BoardLayout, IsSentAsSquareStatesAndFlags) {
    auto layout = LayoutOf(15, 15, {{0, 10}, {9, 20}});
    EXPECT_EQ(layout.Squares[9].WordMultiplier, 3);
    layout.Squares[17].SetFlags(32);  // also changes SquareStates
    EXPECT_EQ(layout.SquareFlags(), (Bytes{10, 20, 32}));

    Bytes states = layout.SquareStates();  // a bit for each of the 225 squares
    EXPECT_EQ(states.size(), 29u);
    // Squares 0, 9 and 17 are marked: bit 0 of the first byte, then bit 1 of the second and of the
    // third, which gives 1, 2 and 2.
    EXPECT_EQ(Bytes(states.begin(), states.begin() + 3), (Bytes{1, 2, 2}));

    auto copy = DeepCopy(static_cast<const Record&>(layout)).As<BoardLayout>();
    EXPECT_TRUE(Equal(copy.Get(), &layout));
    EXPECT_TRUE(copy->Squares[17].IsMinigame());

    BoardLayout damaged;
    damaged.Width = damaged.Height = 15;
    // 28 bytes hold 224 bits, one fewer than the board has squares.
    damaged.SetSquareStates(Bytes(28));  // a byte is missing
    EXPECT_THROW(damaged.SetSquareFlags({}), InvalidDataSupplied);
    damaged.SetSquareStates(Bytes(29, 0xFF));  // announces more flags than there are
    // The first square takes the only flag, and the second finds none left.
    EXPECT_THROW(damaged.SetSquareFlags({10}), InvalidDataSupplied);
}

TEST(BoardLayout, NumbersItsSquaresRowByRow) {
    auto layout = LayoutOf(15, 15);
    // 31 is 2 * 15 + 1.
    EXPECT_EQ(layout.GetRow(31), 2);
    EXPECT_EQ(layout.GetColumn(31), 1);
    // Both runs leave the board on purpose: 15 and 16 lie in the next row, and 225 is one past the
    // last square, 224.
    EXPECT_EQ(layout.ProjectBoardIndexes(/*x=*/13, /*y=*/0, /*isVertical=*/false, /*wordLength=*/4),
        (std::vector<int>{13, 14, 15, 16}));
    EXPECT_EQ(layout.ProjectBoardIndexes(/*x=*/0, /*y=*/13, /*isVertical=*/true, /*wordLength=*/3),
        (std::vector<int>{195, 210, 225}));
}

TEST(Tile, FlagByteHoldsTheLetterAndTheBlankMark) {
    using enum GameLocale;
    // The space has id 0, so e, the fifth letter, has 5. The blank mark adds 0x80.
    EXPECT_EQ(Tile::GetFlagForLetter(English_US, "e", false), 5);
    EXPECT_EQ(Tile::GetFlagForLetter(English_US, "e", true), 0x85);
    // English has no such letter, which gives 255 instead of an id.
    EXPECT_EQ(Tile::GetFlagForLetter(English_US, "ñ", true), 255);
    EXPECT_EQ(Tile::GetFlagForLetter(Spanish, "ch", false), 4);
    EXPECT_EQ(Tile::GetFlagForLetter(Spanish, "ä", false), 4);  // the character that stands for "ch"
    EXPECT_EQ(Tile::GetLetterForFlag(English_US, 0x85), "e");
    // The English ids end at 26.
    EXPECT_EQ(Tile::GetLetterForFlag(English_US, 27), std::nullopt);

    Tile blank(0);
    // A blank without a letter has only its mark. Choosing a letter adds the id and keeps the
    // mark.
    EXPECT_EQ(blank.Flags(), 0x80);
    blank.ChangeLetter("e", English_US);
    EXPECT_EQ(blank.Flags(), 0x85);
    EXPECT_EQ(blank.Content, (LocaleLetter{English_US, "e"}));
}

TEST(BoardState, HoldsOneTilePerSquare) {
    auto layout = LayoutOf(15, 15);
    BoardState state(layout);
    // An override of 0 must count as a score and not as a missing one, although the tiles on
    // square 17 are worth 4.
    state.ScoreOverrides.Set(17, 0);
    auto a = TileOn(40, "a");
    auto b = TileOn(3, "b");
    auto c = TileOn(17, "c", /*isBlank=*/true);
    auto d = TileOn(17, "d");
    c->Score = d->Score = 4;

    // Deliberately not in the order of the squares, so that the two orders can be told apart
    // below.
    state.AddTiles(std::vector{a, b, c});
    EXPECT_EQ(state.TileStates.size(), 225u);
    EXPECT_EQ(state.TileStates[2], 2);  // square 17 is the second bit of the third byte
    // By square, b on 3 comes first, then the blank c on 17 with 3 + 0x80, then a on 40.
    EXPECT_EQ(state.TileFlags(), (Bytes{2, 0x83, 1}));
    EXPECT_EQ(state.GetTileOnIndex(17)->Score, 0);

    state.AddTiles(std::vector{d});
    EXPECT_EQ(state.GetTileOnIndex(17), d);
    // The tile d took the place of c, so the blank mark is gone and the number of tiles is still
    // three.
    EXPECT_EQ(state.TileFlags(), (Bytes{2, 4, 1}));

    auto copy = DeepCopy(static_cast<const Record&>(state)).As<BoardState>();
    EXPECT_TRUE(Equal(copy.Get(), &state));
    EXPECT_EQ(copy->GetTileOnIndex(40)->BoardIndex, 40);

    // A new tile with another letter, to show that only the square matters.
    state.RemoveTiles(std::vector{TileOn(17, "x")});
    EXPECT_FALSE(state.HasTileOnIndex(17));
    // This list keeps the order of placing: a before b, although a lies on the higher square.
    EXPECT_EQ(state.Tiles(), (std::vector{a, b}));
    EXPECT_EQ(state.TileStates[2], 0);

    EXPECT_THROW(state.AddTiles(std::vector{TileOn(1, "a"), TileOn(5000, "a")}), OutOfRange);
    // The first tile was fine, but the second one failed the check before either was placed.
    EXPECT_FALSE(state.HasTileOnIndex(1));
    // Eight bits here and the one for square 40 announce nine tiles, for which two flags are too
    // few.
    state.TileStates[0] = 0xFF;
    EXPECT_THROW(state.SetTileFlags({1, 2}), InvalidDataSupplied);
}

TEST(BoardState, IsDrawnAsText) {
    auto layout = LayoutOf(3, 2);
    BoardState state(layout);
    state.AddTiles(std::vector{TileOn(0, "a"), TileOn(4, "b", /*isBlank=*/true)});
    // Gives the tiles the letters that the picture shows.
    state.SetTilesContent(GameLocale::English_US);

    // On a board 3 wide, square 4 is the middle of the second row. The blank is drawn as a
    // capital.
    EXPECT_EQ(state.ToAscii(layout), "+---+\n|a  |\n| B |\n+---+");
    EXPECT_EQ(state.FlagsBySquare(layout), (std::vector<uint8_t>{1, 0, 0, 0, 0x82, 0}));

    auto copy = state.Copy();
    copy->GetTileOnIndex(0)->ChangeLetter("z", GameLocale::English_US);
    // The copy has tiles of its own, so the new letter must not reach the original.
    EXPECT_EQ(state.GetTileOnIndex(0)->Content.Letter, "a");
}

TEST(BoardExtraFeatures, BlockWordsAndChangeMultipliers) {
    auto layout = LayoutOf(15, 15);
    EXPECT_FALSE(IsSquareDisabledOnExtra(layout, 16));
    EXPECT_EQ(GetSpecialFeatureTileMultiplier(layout, 16), 1);

    layout.Extra = Make<BoardExtraFeatures>();
    // Both lists need an entry for each square before anything can be marked.
    layout.Extra->Board.resize(225);
    layout.Extra->FloatingMultipliers.resize(225);

    DisableSquareOnExtra(layout, 16);
    DisableSquareOnExtra(layout, 0);
    std::vector<int> marked, disabled;
    for (int i = 0; i < 225; ++i) {
        if (layout.Extra->Board[i] != BoardSquareExtraFeatures::None) marked.push_back(i);
        if (IsSquareDisabledOnExtra(layout, i)) disabled.push_back(i);
    }
    // Square 16 also marks its neighbours 15 and 1. Square 0 lies in the corner and marks only
    // itself. A neighbour with one closed border is not disabled.
    EXPECT_EQ(marked, (std::vector{0, 1, 15, 16}));
    EXPECT_EQ(disabled, (std::vector{0, 16}));

    // Whether a word that begins on square 15 crosses a closed border. Square 16, to its right, is disabled.
    auto crosses = [&](int length, bool isVertical) {
        return CrossesDisabledConnection(layout, /*column=*/0, /*row=*/1, length, isVertical);
    };
    EXPECT_TRUE(crosses(2, /*isVertical=*/false));
    EXPECT_FALSE(crosses(2, /*isVertical=*/true));
    EXPECT_FALSE(crosses(1, /*isVertical=*/false));
    // 225 is the first number past the board.
    EXPECT_THROW(DisableSquareOnExtra(layout, 225), OutOfRange);

    // "ch" needs only one square, so the word ends on square 14, before the closed border.
    Move move{.word = "achä", .x = 12, .y = 0};
    layout.Extra->Board[14] = BoardSquareExtraFeatures::BlockedRight;
    EXPECT_EQ(move.GetBoardIndexes(GameLocale::Spanish, 15), (std::vector<uint16_t>{12, 13, 14}));
    // Only the borders after squares 12 and 13 are crossed. Counted by characters, the word would
    // have four squares and cross the closed one after 14.
    EXPECT_FALSE(CrossesDisabledConnection(layout, move, GameLocale::Spanish));

    SetMultiplierOnExtra(layout, 20, BoardSquareMultiplier::TL);
    SetChangingMultiplierOnExtra(layout, 20, BoardSquareMultiplier::DL);
    SetChangingMultiplierOnExtra(layout, 21, BoardSquareMultiplier::TW);
    // The floating TL beats the changing DL, 3 to 2. Neither of them multiplies the word.
    EXPECT_EQ(GetSpecialFeatureTileMultiplier(layout, 20), 3);
    EXPECT_EQ(GetSpecialFeatureWordMultiplier(layout, 20), 1);
    EXPECT_EQ(GetSpecialFeatureWordMultiplier(layout, 21), 3);
    // Square 21 has only a changing multiplier and is not listed. Square 20 lies in column 20 - 15
    // = 5.
    ASSERT_EQ(GetFloatingMultiplierLocations(layout).size(), 1u);
    EXPECT_EQ(GetFloatingMultiplierLocations(layout)[0].Column, 5);
}

TEST(Move, CountsSquaresSharedWithOtherMoves) {
    Move across{.word = "abc", .x = 2, .y = 4};
    Move down{.word = "xbyz", .x = 3, .y = 3, .isVertical = true};
    // The list contains the move itself, so all its 3 squares are shared. The other word meets it
    // only at column 3, row 4.
    EXPECT_EQ(GetMaxOverlapTiles(std::vector{down, across}, across, GameLocale::English_US), 3);
    EXPECT_EQ(GetMaxOverlapTiles(std::vector{down}, across, GameLocale::English_US), 1);
    EXPECT_EQ(GetMaxOverlapTiles({}, across, GameLocale::English_US), 0);
}

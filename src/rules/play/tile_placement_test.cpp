#include "rules/play/tile_placement.h"

#include <gtest/gtest.h>

#include "base/files.h"
#include "rules/words/testing.h"

using namespace Lexaro;
using enum BoardSubmitState;

namespace {

struct TilePlacementTest : testing::Test {
    // A board with two start squares that are far from each other.
    Ref<BoardLayout> layout = ReadBoardDesign(R"(
. . . . . . . . *
. . . . . . . . .
. . * . D . t . .
. . . . . . . . .
. . . . . . . . .)");
    BoardState board{*layout};
    DictionaryManager dictionary{EnglishWords({"cat", "cats", "at", "as", "so", "sofa", "planted", "cot"})};

    // Plays a word of English letters. Capitals are blanks. No tile is laid on the square of a "-".
    TilePlacement Play(
        std::string_view word, int column, int row, bool isVertical = false, bool commit = false) {
        std::vector<Ref<Tile>> tiles;
        for (int i = 0; i < int(word.size()); ++i) {
            if (word[i] == '-') continue;
            const int letterColumn = column + (isVertical ? 0 : i);
            const int letterRow = row + (isVertical ? i : 0);
            const int square = letterRow * layout->Width + letterColumn;
            bool isBlank = word[i] < 'a';
            tiles.push_back(Make<Tile>(
                Tile::GetFlagForLetter(GameLocale::English_US, ToLower(word.substr(i, 1)), isBlank), square));
        }
        dictionary.SetupTiles(tiles);
        return PlaceTiles(*layout, board, tiles, &dictionary, commit);
    }
    void Lay(std::string_view word, int column, int row, bool isVertical = false) {
        ASSERT_EQ(Play(word, column, row, isVertical, /*commit=*/true).State, OK);
    }
};

// Lists the words with their scores: "cats6 so2 ".
std::string Words(const std::vector<TilePlacedEventArgs>& words) {
    std::string all;
    for (auto& word : words) all += Concat(word.Word, word.WordScore, " ");
    return all;
}

// Returns the tiles that the player must lay for this move.
std::vector<Ref<Tile>> TilesOf(const Move& move, const BoardLayout& layout, const BoardState& board) {
    std::vector<Ref<Tile>> tiles;
    auto squares = move.GetBoardIndexes(GameLocale::English_US, layout.Width);
    for (size_t letter = 0; letter < squares.size(); ++letter) {
        if (board.HasTileOnIndex(squares[letter])) continue;
        const bool isBlank = move.blankBitMap >> letter & 1;
        const uint8_t flags =
            Tile::GetFlagForLetter(GameLocale::English_US, move.word.View().substr(letter, 1), isBlank);
        tiles.push_back(Make<Tile>(flags, squares[letter]));
    }
    return tiles;
}

}

TEST_F(TilePlacementTest, TheFirstWordMustCoverAStartSquare) {
    EXPECT_EQ(Play("", 0, 0).State, NO_PLACED_TILES);
    EXPECT_EQ(Play("c", 2, 2).State, ERROR_SINGLE_LETTER);
    EXPECT_EQ(Play("cat", 2, 3).State, ERROR_INVALID_START_POSITION);
    EXPECT_EQ(Play("c-t", 2, 2).State, ERROR_GAPS_IN_PLACEMENT);
    EXPECT_EQ(Play("sofa", 7, 2).State, ERROR_NON_LINEAR);  // leaves the board

    auto cat = Play("cat", 2, 2);
    EXPECT_EQ(cat.State, OK);
    // The start square and the "D" each double the 5 points.
    EXPECT_EQ(Words(cat.ValidWords), "cat20 ");
    EXPECT_TRUE(board.Tiles().empty());

    // Only the "a" has a value, because the other tiles are blanks.
    EXPECT_EQ(Words(Play("CaT", 2, 2).ValidWords), "cat4 ");
}

TEST_F(TilePlacementTest, LaterWordsMustTouchTilesOrAStartSquare) {
    Lay("cat", 2, 2);

    EXPECT_EQ(Play("cat", 2, 2).State, ERROR_NON_LINEAR);  // the squares are taken
    EXPECT_EQ(Play("o", 0, 0).State, ERROR_NOT_BUILT_FROM_EXISTING_LETTERS);
    EXPECT_EQ(Play("so", 0, 0).State, ERROR_NOT_BUILT_FROM_EXISTING_LETTERS);
    EXPECT_EQ(Play("as", 7, 0).State, OK);  // covers the other start square

    auto hook = Play("so", 5, 2, /*isVertical=*/true);
    // The squares below "cat" don't multiply the score again.
    EXPECT_EQ(Words(hook.ValidWords), "cats6 so2 ");
    EXPECT_EQ(hook.ValidWords[0].GetPlayedWord(*layout)->SquareFlags, (Bytes{0, 0, 0, 0}));

    // The new word uses the "a" on the board.
    EXPECT_EQ(Words(Play("c-t", 3, 1, /*isVertical=*/true).ValidWords), "cat5 ");
}

TEST_F(TilePlacementTest, OneInvalidWordRejectsTheWholePlay) {
    Lay("cat", 2, 2);

    auto wrong = Play("sx", 5, 2, /*isVertical=*/true, /*commit=*/true);

    EXPECT_EQ(wrong.State, ERROR_INVALID_WORD_FORMED);
    EXPECT_EQ(Words(wrong.ValidWords), "cats6 ");
    EXPECT_EQ(wrong.InvalidWords.size(), 1u);
    EXPECT_EQ(board.Tiles().size(), 3u);
}

TEST_F(TilePlacementTest, SevenTilesInOneWordEarnABonus) {
    auto bingo = Play("planted", 2, 2);
    EXPECT_TRUE(bingo.ValidWords[0].IsBingo);
    EXPECT_EQ(bingo.ValidWords[0].WordScore, (3 + 1 + 1 + 1 + 3 * 1 + 1 + 2) * 4 + 50);

    layout->BingoDisabled = true;
    EXPECT_EQ(Play("planted", 2, 2).ValidWords[0].WordScore, 48);
}

TEST_F(TilePlacementTest, AScoreOverrideIsStoredOnlyWhenPlayed) {
    auto golden = Make<Tile>(3, 20);
    golden->ScoreOverride = 7;
    std::vector<Ref<Tile>> tiles{golden, Make<Tile>(1, 21), Make<Tile>(20, 22)};
    dictionary.SetupTiles(tiles);

    auto preview = PlaceTiles(*layout, board, tiles, &dictionary, /*commit=*/false);
    EXPECT_EQ(Words(preview.ValidWords), "cat36 ");
    EXPECT_TRUE(board.ScoreOverrides.Empty());

    PlaceTiles(*layout, board, tiles, &dictionary, /*commit=*/true);
    EXPECT_EQ(board.ScoreOverrides.Get(20), 7);
}

TEST_F(TilePlacementTest, APotentialScoreIgnoresThePlacementRules) {
    std::vector<Ref<Tile>> tiles;
    for (int i = 0; i < 7; ++i) {
        const uint8_t flags = Tile::GetFlagForLetter(
            GameLocale::English_US, Text("planted").View().substr(i, 1), /*isBlank=*/false);
        tiles.push_back(Make<Tile>(flags, i));
    }
    dictionary.SetupTiles(tiles);

    // The first word covers no start square, but has a score. There is no bonus for seven tiles.
    EXPECT_EQ(GetPotentialScore(*layout, board, tiles), 3 + 1 + 1 + 1 + 1 + 1 + 2);
    EXPECT_EQ(GetPotentialScore(*layout, board, {}), 0);
}

// The search for moves has its own code for the rules. PlaceTiles must accept every move that the search
// finds, and give it the same score.
TEST(TilePlacement, AgreesWithTheSearchForMoves) {
    const DictionaryManager dictionary(
        Make<Dawg>(ReadDawgFile({GameLocale::English_US}), GameLocale::English_US));
    const BoardLayout layout = *ReadBoardDesign(AsChars(*ReadFile("content/rules/boards/classic.txt")));
    int moves = 0, bingos = 0;
    for (auto& position : PlayPositions(*dictionary.Dawg(), layout, /*count=*/60, /*seed=*/5)) {
        BoardState board(layout);
        std::vector<Ref<Tile>> lying;
        for (size_t square = 0; square < position.tiles.size(); ++square) {
            if (position.tiles[square]) lying.push_back(Make<Tile>(position.tiles[square], int(square)));
        }
        dictionary.SetupTiles(lying);
        board.AddTiles(lying);

        AllValidMovesFilter found(layout);
        GenerateMoves(*dictionary.Dawg(), layout, position.tiles, position.rack, found, ActualScores);
        for (size_t i = 0; i < found.Moves.size(); ++i) {
            const Move& move = found.Moves[i];
            // Bingos are rare, so each of them is checked, but only every seventh of the other moves.
            if (i % 7 && !move.isBingo) continue;
            auto tiles = TilesOf(move, layout, board);
            dictionary.SetupTiles(tiles);
            auto placed = PlaceTiles(layout, board, tiles, &dictionary, /*commit=*/false);
            int score = 0;
            for (auto& word : placed.ValidWords) score += word.WordScore;
            ASSERT_EQ(placed.State, OK) << move.word;
            ASSERT_EQ(score, move.score) << move.word << '\n' << board.ToAscii(layout);
            ++moves;
            bingos += move.isBingo;
        }
    }
    EXPECT_GT(moves, 1000);
    EXPECT_GT(bingos, 5);
}

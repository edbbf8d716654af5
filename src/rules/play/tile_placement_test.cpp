#include "rules/play/tile_placement.h"

#include <gtest/gtest.h>

#include "base/files.h"
#include "rules/words/testing.h"

using namespace Lexaro;
using enum BoardSubmitState;

namespace {

struct TilePlacementTest : testing::Test {
    // Two starts; the second is far from the first.
    Ref<BoardLayout> layout = ReadBoardDesign(R"(
. . . . . . . . *
. . . . . . . . .
. . * . D . t . .
. . . . . . . . .
. . . . . . . . .)");
    BoardState board{*layout};
    DictionaryManager dictionary{EnglishWords({"cat", "cats", "at", "as", "so", "sofa", "planted", "cot"})};

    TilePlacement Play(
        std::string_view word, int column, int row, bool vertical = false, bool commit = false) {
        std::vector<Ref<Tile>> tiles;
        for (int i = 0; i < int(word.size()); ++i) {
            if (word[i] == '-') continue;  // lies there already, or stays empty
            int square = (row + (vertical ? i : 0)) * layout->Width + column + (vertical ? 0 : i);
            bool blank = word[i] < 'a';
            tiles.push_back(Make<Tile>(
                Tile::GetFlagForLetter(GameLocale::English_US, ToLower(word.substr(i, 1)), blank), square));
        }
        dictionary.SetupTiles(tiles);
        return PlaceTiles(*layout, board, tiles, &dictionary, commit);
    }
    void Lay(std::string_view word, int column, int row, bool vertical = false) {
        ASSERT_EQ(Play(word, column, row, vertical, true).State, OK);
    }
};

std::string Words(const std::vector<TilePlacedEventArgs>& words) {
    std::string all;
    for (auto& word : words) all += Concat(word.Word, word.WordScore, " ");
    return all;
}

}

TEST_F(TilePlacementTest, FirstWord) {
    EXPECT_EQ(Play("", 0, 0).State, NO_PLACED_TILES);
    EXPECT_EQ(Play("c", 2, 2).State, ERROR_SINGLE_LETTER);
    EXPECT_EQ(Play("cat", 2, 3).State, ERROR_INVALID_START_POSITION);
    EXPECT_EQ(Play("c-t", 2, 2).State, ERROR_GAPS_IN_PLACEMENT);
    EXPECT_EQ(Play("sofa", 7, 2).State, ERROR_NON_LINEAR);  // over the edge
    auto cat = Play("cat", 2, 2);
    EXPECT_EQ(cat.State, OK);
    EXPECT_EQ(Words(cat.Success), "cat20 ");  // start and premium square each double it
    EXPECT_TRUE(board.Tiles().empty());
    EXPECT_EQ(Words(Play("CaT", 2, 2).Success), "cat4 ");  // blanks are worth nothing
}

TEST_F(TilePlacementTest, LaterWordsTouchTheBoard) {
    Lay("cat", 2, 2);
    EXPECT_EQ(Play("cat", 2, 2).State, ERROR_NON_LINEAR);  // taken squares
    EXPECT_EQ(Play("o", 0, 0).State, ERROR_NOT_BUILT_FROM_EXISTING_LETTERS);
    EXPECT_EQ(Play("so", 0, 0).State, ERROR_NOT_BUILT_FROM_EXISTING_LETTERS);
    EXPECT_EQ(Play("as", 7, 0).State, OK);  // on the other start

    auto hook = Play("so", 5, 2, true);
    EXPECT_EQ(Words(hook.Success), "cats6 so2 ");  // old tiles count without their squares
    EXPECT_EQ(hook.Success[0].GetPlayedWord(*layout)->SquareFlags, (Bytes{0, 0, 0, 0}));
    EXPECT_EQ(Words(Play("c-t", 3, 1, true).Success), "cat5 ");  // around a tile that lies there
}

TEST_F(TilePlacementTest, OneWrongWordRefusesAll) {
    Lay("cat", 2, 2);
    auto wrong = Play("sx", 5, 2, true, true);
    EXPECT_EQ(wrong.State, ERROR_INVALID_WORD_FORMED);
    EXPECT_EQ(Words(wrong.Success), "cats6 ");
    EXPECT_EQ(wrong.Failure.size(), 1u);
    EXPECT_EQ(board.Tiles().size(), 3u);
}

TEST_F(TilePlacementTest, SevenTilesInOneWordEarnABonus) {
    auto all = Play("planted", 2, 2);
    EXPECT_TRUE(all.Success[0].IsBingo);
    EXPECT_EQ(all.Success[0].WordScore, (3 + 1 + 1 + 1 + 3 * 1 + 1 + 2) * 4 + 50);
    layout->BingoDisabled = true;
    EXPECT_EQ(Play("planted", 2, 2).Success[0].WordScore, 48);
}

TEST_F(TilePlacementTest, AValueOfItsOwnStaysWithTheSquareOnlyWhenPlayed) {
    auto golden = Make<Tile>(3, 20);
    golden->ScoreOverride = 7;
    std::vector<Ref<Tile>> tiles{golden, Make<Tile>(1, 21), Make<Tile>(20, 22)};
    dictionary.SetupTiles(tiles);
    EXPECT_EQ(Words(PlaceTiles(*layout, board, tiles, &dictionary, false).Success), "cat36 ");
    EXPECT_TRUE(board.ScoreOverrides.Empty());
    PlaceTiles(*layout, board, tiles, &dictionary, true);
    EXPECT_EQ(board.ScoreOverrides.Get(20), 7);
}

TEST_F(TilePlacementTest, APotentialScoreAsksForNoRules) {
    std::vector<Ref<Tile>> tiles;
    for (int i = 0; i < 7; ++i) {
        tiles.push_back(Make<Tile>(
            Tile::GetFlagForLetter(GameLocale::English_US, Text("planted").View().substr(i, 1), false), i));
    }
    dictionary.SetupTiles(tiles);
    // on no start, and without a bonus
    EXPECT_EQ(GetPotentialScore(*layout, board, tiles), 3 + 1 + 1 + 1 + 1 + 1 + 2);
    EXPECT_EQ(GetPotentialScore(*layout, board, {}), 0);
}

// Two ways to the same rules: whatever the search finds may be laid, and scores the same.
TEST(TilePlacement, AgreesWithTheSearchForMoves) {
    const DictionaryManager dictionary(
        Make<Dawg>(ReadDawgFile({GameLocale::English_US}), GameLocale::English_US));
    const BoardLayout layout = *ReadBoardDesign(AsChars(*ReadFile("content/rules/boards/classic.txt")));
    int moves = 0, bingos = 0;
    for (auto& position : PlayPositions(*dictionary.Dawg(), layout, 60, 5)) {
        BoardState board(layout);
        std::vector<Ref<Tile>> lying;
        for (size_t square = 0; square < position.tiles.size(); ++square) {
            if (position.tiles[square]) lying.push_back(Make<Tile>(position.tiles[square], int(square)));
        }
        dictionary.SetupTiles(lying);
        board.AddTiles(lying);

        AllValidMovesFilter found(layout);
        GenerateMoves(*dictionary.Dawg(), layout, position.tiles, position.rack, found, ScoresAsLaid);
        for (size_t i = 0; i < found.Moves.size(); ++i) {
            const Move& move = found.Moves[i];
            if (i % 7 && !move.isBingo) continue;  // those are rare
            std::vector<Ref<Tile>> tiles;
            auto squares = move.GetBoardIndexes(GameLocale::English_US, layout.Width);
            for (size_t letter = 0; letter < squares.size(); ++letter) {
                if (board.HasTileOnIndex(squares[letter])) continue;
                tiles.push_back(
                    Make<Tile>(Tile::GetFlagForLetter(GameLocale::English_US,
                                   move.word.View().substr(letter, 1), move.blankBitMap >> letter & 1),
                        squares[letter]));
            }
            dictionary.SetupTiles(tiles);
            auto placed = PlaceTiles(layout, board, tiles, &dictionary, false);
            int score = 0;
            for (auto& word : placed.Success) score += word.WordScore;
            ASSERT_EQ(placed.State, OK) << move.word;
            ASSERT_EQ(score, move.score) << move.word << '\n' << board.ToAscii(layout);
            ++moves, bingos += move.isBingo;
        }
    }
    EXPECT_GT(moves, 1000);
    EXPECT_GT(bingos, 5);
}

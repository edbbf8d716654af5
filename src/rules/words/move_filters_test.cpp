#include "rules/words/move_filters.h"

#include <gmock/gmock.h>

#include "rules/words/dawg_board_scanner.h"
#include "rules/words/rack_use.h"
#include "rules/words/testing.h"
#include "rules/words/word_dictionary_factory.h"

using namespace Lexaro;
using testing::ElementsAre;

namespace {

struct Board {
    BoardLayout layout = TestLayout();
    BoardState state{layout};
    Board& Word(std::string_view word, int x, int y, bool isVertical = false) {
        Lay(state, layout, word, x, y, isVertical);
        return *this;
    }
};

// A board with only those premium squares that the tests below use.
Board SparseBoard() {
    return {*ReadBoardDesign(R"(
t . . . . . . T . . . . . . .
. D . . . t . . . t . . . . .
. . . . . . d . . . . . . . .
. . . . . . . . . . . . . . .
. . . . D . . . . . . . . . .
. . . . . . . . . . . . . . .
. . . . . . . . . . . . . . .
. . . . . . . * . . . . . . .
. . . . . . . . d . . . . . .
. . . . . . . . . . . . . . .
. . . . . . . . . . . . . . .
. . . . . . . . . . . . . . .
. . . . . . . . . . . . . . .
. . . . . . . . . . . . . . .
. . . . . . . . . . . . . . .)")};
}

std::vector<std::string> WordsOf(const std::vector<Move>& moves) {
    std::vector<std::string> words;
    for (auto& move : moves) words.push_back(move.word.Str());
    return words;
}

// The squares of a word that begins in this column and row.
WordSquares Across(int column, int row, int length) {
    return {column, row, length, /*isVertical=*/false};
}
WordSquares Down(int column, int row, int length) {
    return {column, row, length, /*isVertical=*/true};
}

}

TEST(DawgBoardScanner, FindsOnlyMovesThatFitTheBoard) {
    Board board;
    DawgBoardScanner scanner(EnglishWords({"cat", "cats", "act", "at", "so", "sat"}));
    EXPECT_TRUE(scanner.HasMoves(board.layout, board.state, EnglishRack("ct-a")));
    for (auto& move : scanner.Scan(board.layout, board.state, EnglishRack("ct-a"))) {
        // The first word lies on the line of the start square, and doesn't begin behind it.
        const int line = move.isVertical ? move.x : move.y;
        const int first = move.isVertical ? move.y : move.x;
        EXPECT_EQ(line, 7);
        EXPECT_LE(first, 7);
    }

    board.Word("cat", 6, 7);
    EXPECT_FALSE(scanner.HasMoves(board.layout, board.state, EnglishRack("x")));
    EXPECT_THAT(scanner.GetSortedMoves(board.layout, board.state, EnglishRack("x")), ElementsAre());
}

TEST(DawgBoardScanner, FindsWordsOfARack) {
    auto moves = DawgBoardScanner(EnglishWords({"cat", "act", "cats", "a"})).ScanRack(EnglishRack("cat"));
    EXPECT_THAT(WordsOf(moves), ElementsAre("cat", "a", "act", "a"));
    EXPECT_EQ(moves[0].score, 5);
}

TEST(MoveFilters, KeepTheBestMove) {
    Board board;
    board.Word("cat", 6, 7).Word("to", 8, 7, true);
    DawgBoardScanner scanner(WordDictionaryFactory().GetDictionaryForLocale({GameLocale::English_US}));
    auto moves = scanner.Scan(board.layout, board.state, EnglishRack("aeinrst"));

    auto bestScore = [&](auto isOfKind) {
        float score = 0;
        for (auto& move : moves) {
            if (isOfKind(move)) score = std::max(score, move.score);
        }
        return score;
    };
    const GameLocale english = GameLocale::English_US;
    MaxValidMovesFilter anyMove(board.layout, board.state, english);
    MaxValidMoveWithoutUndesiredTileFilter withoutS(board.layout, board.state, english, 's' - 'a');
    MovesMapFilter freeSquares(board.layout, board.state);
    CompositeDawgScannerMoveFilter allFilters({&anyMove, &withoutS, &freeSquares});
    scanner.Scan(board.layout, board.state, EnglishRack("aeinrst"), allFilters);

    EXPECT_EQ(anyMove.Move->score, bestScore([](auto&) { return true; }));
    EXPECT_EQ(withoutS.Move->score,
        bestScore([](auto& move) { return move.word.View().find('s') == std::string_view::npos; }));
    EXPECT_FALSE(freeSquares.Result[7 * 15 + 7]);  // the "a" of "cat" lies here
    EXPECT_TRUE(freeSquares.Result[7 * 15 + 9]);   // directly behind "cat"
}

TEST(MoveClassifier, RecognisesHooksParallelsAndPremiums) {
    Board board = SparseBoard();
    // "toe" ends on the start square, and "eat" begins there.
    board.Word("toe", 7, 5, /*isVertical=*/true).Word("eat", 7, 7);
    MoveClassifier classifier(board.layout, board.state);

    // The last letter of this word extends "toe".
    EXPECT_TRUE(classifier.IsHook(Across(5, 4, 3)));
    // This word lies above single letters.
    EXPECT_FALSE(classifier.IsHook(Across(8, 6, 2)));

    EXPECT_EQ(classifier.IsParallel(Across(7, 8, 3)), 4);
    EXPECT_EQ(classifier.IsParallel(Across(7, 8, 4)), 0);  // there is no tile above the last square
    EXPECT_EQ(classifier.IsParallel(Across(9, 8, 1)), 0);

    EXPECT_TRUE(classifier.UsesPremiumSquare(Across(0, 0, 2)));
    // The start square doesn't count.
    EXPECT_FALSE(MoveClassifier(board.layout, BoardState(board.layout)).UsesPremiumSquare(Across(7, 7, 1)));

    // Bingo, Parallel, Hook and Premium
    EXPECT_EQ(int(classifier.GetMoveFeatures(Across(7, 8, 3), /*isBingo=*/true)), 2 + 4 + 8 + 16);
    EXPECT_EQ(classifier.GetMoveFeatures(Across(9, 10, 1), /*isBingo=*/false), EducationMoveFeatures::None);
}

TEST(MoveRisk, CountsPremiumSquaresOpenedToTheOpponent) {
    Board board = SparseBoard();
    const uint8_t cab[] = {3, 1, 2};  // letter ids
    const MoveRiskEvaluator onEmptyBoard(board.layout, board.state, GameLocale::English_US);

    // A triple word lies directly behind this word.
    EXPECT_EQ(onEmptyBoard.HookOnPremiumSquare(Across(4, 0, 3)).squares, std::vector{7});
    EXPECT_EQ(onEmptyBoard.HookOnPremiumSquare(Across(4, 0, 3)).score, 10);
    // There is a triple letter behind the word and another one before it. Only one of them counts.
    EXPECT_EQ(onEmptyBoard.HookOnPremiumSquare(Across(6, 1, 3)).score, 6);
    EXPECT_EQ(onEmptyBoard.HookOnPremiumSquare(Across(5, 4, 3)).score, 0);

    EXPECT_EQ(onEmptyBoard.VowelExposedToPremiumSquare(Across(1, 2, 3), cab).score, 0);
    // The "a" lies below a double word, then below a triple letter.
    EXPECT_EQ(onEmptyBoard.VowelExposedToPremiumSquare(Across(0, 2, 3), cab).score, 11);
    EXPECT_EQ(onEmptyBoard.VowelExposedToPremiumSquare(Across(4, 2, 3), cab).score, 8);

    // This tile lies three rows below the triple word at the top. It opens the triple word if its own word
    // is horizontal, but not if it is vertical.
    EXPECT_EQ(onEmptyBoard.OpensAccessToTripleWordMultiplier(Across(7, 3, 1), 3).squares, std::vector{7});
    EXPECT_EQ(onEmptyBoard.OpensAccessToTripleWordMultiplier(Down(7, 3, 1), 3).score, 0);
    EXPECT_EQ(onEmptyBoard.OpensAccessToTripleWordMultiplier(Across(7, 3, 1), 2).score, 0);
    // In the next column, a vertical word opens the triple word.
    EXPECT_EQ(onEmptyBoard.OpensAccessToTripleWordMultiplier(Down(8, 2, 1), 3).squares, std::vector{7});
    EXPECT_EQ(onEmptyBoard.TotalRisk(Across(5, 1, 3), cab), 7 + 20);

    board.Word("a", 7, 2);
    const MoveRiskEvaluator onOpenedBoard(board.layout, board.state, GameLocale::English_US);
    // The new tile has already opened the triple word.
    EXPECT_EQ(onOpenedBoard.OpensAccessToTripleWordMultiplier(Down(8, 2, 1), 3).score, 0);
    // Over a distance of one square, the triple word was still closed.
    EXPECT_EQ(onOpenedBoard.OpensAccessToTripleWordMultiplier(Down(8, 1, 1), 1).score, 1);
}

TEST(RackUse, SeparatesPlayedTilesFromTheLeave) {
    EducationRack rack(GameLocale::English_US, {"e", "a", "e", "e", "r"});
    ASSERT_EQ(rack.FindTilesWithCountBeyondMaxAmount(2).size(), 1u);
    EXPECT_EQ(rack.FindTilesWithCountBeyondMaxAmount(2)[0].Amount, 3);
    EXPECT_TRUE(rack.FindTilesWithCountBeyondMaxAmount(3).empty());

    EXPECT_FALSE(EducationRack(GameLocale::English_US, {"a", "e", " "}).IsAllVowels());
    EXPECT_TRUE(EducationRack(GameLocale::English_US, {"r", "t", " "}).IsAllConsonants());
    EXPECT_FALSE(EducationRack(GameLocale::English_US, {}).IsAllConsonants());

    auto tile = Make<TransferTile>();
    tile->Flags = 0x85;  // a blank that shows "e"
    auto usage = GetTileUsageForMove(GameLocale::English_US, {"e", " ", "x"}, std::vector{tile});
    ASSERT_EQ(usage.Leave.size(), 2u);
    EXPECT_EQ(usage.Leave[0]->Content.Letter, "e");
    EXPECT_EQ(usage.Play[0]->Content.Letter, "e");
    EXPECT_THROW(
        GetTileUsageForMove(GameLocale::English_US, {"e", "x"}, std::vector{tile}), InvalidOperation);
}

/*
 * Tests the filters and scans against a real dictionary and against made-up moves with chosen
 * scores. The first test runs one search through a tree of nested filters and compares each result
 * with a plain pass over all moves. The others check how moves are chosen by score range, around
 * the middle and without shared squares.
 */
#include "spare/move_choices.h"

#include <gtest/gtest.h>

#include "rules/words/testing.h"
#include "rules/words/word_dictionary_factory.h"

using namespace Lexaro;

namespace {

// The order of the members matters, as the state is built from the layout.
struct Board {
    BoardLayout layout = TestLayout();
    BoardState state{layout};
    DawgBoardScanner scanner{WordDictionaryFactory().GetDictionaryForLocale({GameLocale::English_US})};
    std::vector<Ref<Tile>> rack = EnglishRack("aeinrst");
};

// Returns a move as a search passes it to a filter.
FoundMove MoveWithScore(int score) {
    // The returned move refers to the word list and the letters, so both are static and outlive
    // the call.
    static const Ref<Dawg> dawg = EnglishWords({"at"});
    static constexpr uint8_t letters[] = {0, 19};
    return {
        {0, 0, 2, false}, *dawg, letters, score, /*blankBitMap=*/0, /*rackLettersUsed=*/2, /*isBingo=*/false};
}

}

TEST(MoveChoices, KeepTheBestMoveOfAKind) {
    Board board;
    Lay(board.state, board.layout, "cat", 6, 7, /*isVertical=*/false);
    // Starts on the last square of "cat" and shares its t, so the two words cross.
    Lay(board.state, board.layout, "to", 8, 7, /*isVertical=*/true);
    const MoveClassifier classifier(board.layout, board.state);
    const auto moves = board.scanner.Scan(board.layout, board.state, board.rack);
    // Finds the expected score by going through all moves, without the filters under test. It
    // returns 0 if no move is of the kind.
    auto bestScore = [&](auto isOfKind) {
        float score = 0;
        for (auto& move : moves) {
            if (isOfKind(SquaresOf(move), move)) score = std::max(score, move.score);
        }
        return score;
    };
    const GameLocale english = GameLocale::English_US;
    MaxBingoMoveFilter bingo(board.layout, board.state, english);
    MaxHookMoveFilter hook(board.layout, board.state, english);
    MaxParallelMoveFilter parallel(board.layout, board.state, english);
    MaxParallelHookMoveFilter parallelHook(board.layout, board.state, english);
    MaxScoringSpotMoveFilter premium(board.layout, board.state, english);
    MaxValidMovesFilter bestWithFiveLetters(board.layout, board.state, english);
    MaxValidMovesFilter bestCommonWord(board.layout, board.state, english);
    // The wrapping filters hold references, so the filters they pass moves to are declared before
    // them and read directly after the search.
    ExactLengthWordMovesFilter fiveLetters(5, bestWithFiveLetters);
    OnlySpecificDawgMoves commonWords(EnglishWords({"stain"}), bestCommonWord);
    // The bingo and hook filters lie one level deeper than the others, which the lookups further
    // down depend on.
    SearchableMoveFilters inner({&bingo, &hook});
    SearchableMoveFilters all({&inner, &parallel, &parallelHook, &premium, &fiveLetters, &commonWords});
    board.scanner.Scan(board.layout, board.state, board.rack, all);

    // Scores are compared and not moves, since several moves can share the best score.
    EXPECT_EQ(bingo.Move->score, bestScore([](auto, auto& move) { return move.isBingo; }));
    EXPECT_EQ(hook.Move->score, bestScore([&](auto squares, auto&) { return classifier.IsHook(squares); }));
    EXPECT_EQ(parallel.Move->score,
        bestScore([&](auto squares, auto&) { return classifier.IsParallel(squares) > 0; }));
    EXPECT_EQ(parallel.WordsFormed(), classifier.IsParallel(SquaresOf(*parallel.Move)));
    // This board may offer no such move. The filter then holds none, and 0 matches what bestScore
    // returns.
    EXPECT_EQ(parallelHook.Move ? parallelHook.Move->score : 0, bestScore([&](auto squares, auto&) {
        return classifier.IsHook(squares) && classifier.IsParallel(squares) > 0;
    }));
    EXPECT_EQ(premium.Move->score,
        bestScore([&](auto squares, auto&) { return classifier.UsesPremiumSquare(squares); }));
    EXPECT_EQ(bestWithFiveLetters.Move->word.Size(), 5u);
    EXPECT_EQ(bestCommonWord.Move->word, "stain");

    EXPECT_EQ(all.GetFilter<MaxBingoMoveFilter>(), &bingo);
    // Several filters here derive from MaxValidMovesFilter, so the type alone would find another
    // one first. The condition rejects those until the search reaches the one within
    // `commonWords`.
    EXPECT_EQ(all.GetFilter<MaxValidMovesFilter>([&](auto& filter) { return &filter == &bestCommonWord; }),
        &bestCommonWord);
    // GetFilter looks into nested filters, but HasFilter doesn't, and the bingo filter is only in
    // `inner`.
    EXPECT_FALSE(all.HasFilter<MaxBingoMoveFilter>());
    EXPECT_THROW(all.GetFilterOrFail<ScoreInRangeMoveFilter>(), InvalidOperation);
    EXPECT_EQ(&fiveLetters.Inner<MaxValidMovesFilter>(), &bestWithFiveLetters);
    EXPECT_THROW(fiveLetters.Inner<MovesMapFilter>(), InvalidOperation);
}

TEST(MoveChoices, AMoveWithinTheScoreRangeIsPreferred) {
    const BoardLayout layout = TestLayout();
    ScoreInRangeMoveFilter outside(layout, 1, 10, 20);
    // The nearest scores are 8 and 22, both 2 points outside the range from 10 to 20. The higher
    // one wins the tie.
    for (int score : {5, 25, 8, 22}) outside.Add(MoveWithScore(score));
    EXPECT_EQ(outside.Selected()->score, 22);
    // A single move within the range outweighs the near ones collected before it.
    outside.Add(MoveWithScore(12));
    EXPECT_EQ(outside.Selected()->score, 12);
    EXPECT_THROW(ScoreInRangeMoveFilter(layout, 1, 30, 10), InvalidArgument);

    std::map<float, int> timesByScore;
    // Three moves with equal chances should each be selected about 1000 times in 3000 runs. The
    // standard deviation is about 26, so a tolerance of 150 leaves ample room, and fixed seeds
    // make the result repeatable.
    for (int seed = 1; seed <= 3000; ++seed) {
        ScoreInRangeMoveFilter inside(layout, seed, 10, 20);
        for (int score : {11, 12, 13}) inside.Add(MoveWithScore(score));
        ++timesByScore[inside.Selected()->score];
    }
    // A score that was never selected is missing from the map. The test still fails then, because
    // one of the others would have at least 1500.
    for (auto& [score, times] : timesByScore) EXPECT_NEAR(times, 1000, 150) << score;
}

TEST(MoveChoices, MovesAreChosenAroundTheMiddleOrWithoutOverlap) {
    Board board;
    const auto moves = board.scanner.GetSortedMoves(board.layout, board.state, board.rack);
    auto mediumMoves = [&](size_t maxMoves) {
        return ScanMidScoreMoves(board.scanner, board.layout, board.state, board.rack, maxMoves,
            /*scoreRange=*/2, /*scoreMedianDifference=*/0);
    };
    const auto chosen = mediumMoves(3);
    ASSERT_EQ(chosen.size(), 3u);
    // With a difference of 0 the search starts at the middle's own score, so the first move must
    // have exactly that score.
    EXPECT_EQ(chosen[0].score, moves[(moves.size() + moves.size() % 2) / 2].score);
    // The outermost difference is tried first, so the second move lies the full 2 points away,
    // above or below.
    EXPECT_EQ(std::abs(chosen[1].score - chosen[0].score), 2);
    // There are fewer moves than asked for, and then only the best one is returned.
    EXPECT_EQ(mediumMoves(100000), std::vector{moves[0]});

    Lay(board.state, board.layout, "cat", 6, 7, /*isVertical=*/false);
    const auto apart = ScanHigherScoreMoves(
        board.scanner, board.layout, board.state, board.rack, /*maxMoves=*/3, /*maxOverlapTiles=*/0);
    ASSERT_EQ(apart.size(), 3u);
    // The set counts a shared square once and `letters` counts it for each word, so the two are
    // equal only if no square is used twice.
    std::set<int> squares;
    size_t letters = 0;
    for (auto& move : apart) {
        for (int square : move.GetBoardIndexes(GameLocale::English_US, board.layout.Width)) {
            squares.insert(square);
            ++letters;
        }
    }
    EXPECT_EQ(squares.size(), letters) << "The words share a square";
}

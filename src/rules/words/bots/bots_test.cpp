/*
 * Checks the computer players, and the helpers they rely on, against a small English position. The
 * fixture builds the board, and its Play method runs one turn of a bot, while AllMoves lists what
 * was possible in the same position. The tests compare the two, so they don't depend on particular
 * words or scores. Tests for blanks, move suggestions, the learning table and the table of winning
 * chances follow.
 */
#include <gmock/gmock.h>

#include "platform/foundation/common_service_factory.h"
#include "rules/board/api/records/tile_bag_state.h"
#include "rules/modes/set_up_rules.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/game.h"
#include "rules/word_filter/api/bad_word_filter.h"
#include "rules/words/bots/bot_move_helper.h"
#include "rules/words/bots/bot_strategies.h"
#include "rules/words/bots/laid_tiles.h"
#include "rules/words/bots/mdp_bot.h"
#include "rules/words/bots/win_prob.h"
#include "rules/words/testing.h"

using namespace Lexaro;
using testing::ElementsAre;

namespace {

class Bots : public testing::Test {
protected:
    // The rules have to be loaded first, as the bots and the scanner need them for the language.
    // The bag gets 100 letters by going through the alphabet: a to v four times each, and w to z
    // three times.
    Bots() {
        SetUpRules("content/rules");
        layout->TileBagState = Make<TileBagState>();
        layout->TileBagState->Locale = "en-us";
        for (int i = 0; i < 100; ++i) {
            layout->TileBagState->ReturnLetter({GameLocale::English_US, std::string(1, char('a' + i % 26))});
        }
        Lay(*state, *layout, "cat", 6, 7, /*isVertical=*/false);
    }

    // Initialize comes before Run each time, so a bot can be used again with another rack or after
    // the board has changed. The default probability of 0 means a certain loss, not an unknown
    // outcome, which would be negative.
    BotTurn Play(BaseBot& bot, std::string_view letters, double winProbability = 0, int scoreDiff = 0,
        bool isFirstGame = false) {
        bot.Initialize(EnglishRack(letters), layout, state);
        return bot.Run(
            GameLocale::English_US, winProbability, scoreDiff, /*useCommonWords=*/false, isFirstGame);
    }
    // The best move comes first and the worst last, which the tests use as the limits of what a
    // bot can score.
    std::vector<Move> AllMoves(std::string_view letters) {
        return DawgBoardScanner(DawgFile{GameLocale::English_US})
            .GetSortedMoves(*layout, *state, EnglishRack(letters));
    }

    // The state is built from the layout, so the layout must be declared first.
    Ref<BoardLayout> layout = Make<BoardLayout>(TestLayout());
    Ref<BoardState> state = Make<BoardState>(*layout);
};

}

TEST_F(Bots, AMasterPlaysTheBestMoveThatIsNotOffensive) {
    auto moves = AllMoves("aeinrst");
    AdjustableBot master(Difficulty::MASTER);
    BotTurn turn = Play(master, "aeinrst");
    EXPECT_EQ(turn.turnType, TurnActionType::PlaceWord);
    EXPECT_EQ(turn.move, moves[0]);
    EXPECT_EQ(turn.tileSubmissions.size(), moves[0].rackLettersUsed);

    struct StrictFilter : IBadWordFilter {
        std::set<Text> badWords;
        bool IsBadWord(std::string_view word) const override { return badWords.contains(Text(word)); }
        bool ContainsBadWord(std::string_view) const override { return false; }
    };
    auto filter = Make<StrictFilter>();
    // The test keeps its own reference to the filter, so it can change the words after the filter
    // has been registered.
    CommonServiceFactory::Register<IBadWordFilter>(filter);
    filter->badWords = {moves[0].word};
    EXPECT_NE(Play(master, "aeinrst").move->word, moves[0].word);

    // With every possible word banned, the bot is left without a move. As the bag still has
    // letters, it exchanges tiles instead of passing.
    for (auto& move : moves) filter->badWords.insert(move.word);
    EXPECT_EQ(Play(master, "aeinrst").turnType, TurnActionType::SwapLetters);
}

TEST_F(Bots, ExchangeOrPassIfTheyHaveNoMove) {
    RandomBot bot;
    BotTurn turn = Play(bot, "qqqq-qq");
    EXPECT_EQ(turn.turnType, TurnActionType::SwapLetters);
    EXPECT_THAT(turn.swappingTiles.size(), testing::AllOf(testing::Ge(1u), testing::Le(5u)));

    // An empty bag has nothing to exchange for, so passing is all that remains.
    layout->TileBagState = Make<TileBagState>();
    EXPECT_EQ(Play(bot, "qqqqqqq").turnType, TurnActionType::Pass);
}

TEST_F(Bots, CanAimAtAGivenScore) {
    auto moves = AllMoves("aeinrst");
    // The smallest difference between `score` and the score of a possible move.
    auto nearest = [&](float score, bool bingos = true) {
        float distance = 1000;
        for (auto& move : moves) {
            if (bingos || !move.isBingo) distance = std::min(distance, std::abs(move.score - score));
        }
        return distance;
    };
    auto scoreOf = [&](BaseBot&& bot, int scoreDiff) {
        return Play(bot, "aeinrst", /*winProbability=*/0, scoreDiff).move->score;
    };

    // With bounds of 0, the bot has to come as close to 12 as the rack allows. With bounds of 3,
    // each score from 9 to 15 is good enough.
    EXPECT_EQ(std::abs(scoreOf(AverageScoreBot(12, 0), 0) - 12), nearest(12));
    EXPECT_NEAR(scoreOf(AverageScoreBot(12, 3), 0), 12, 3);

    // The bot is 10 points behind, and aims at 5 points more than that.
    const float catchingUp = scoreOf(ElasticBot({.BelowMin = 5, .BelowMax = 5}, false), -10);
    EXPECT_EQ(std::abs(catchingUp - 15), nearest(15, false));
    // The same, but the deficit is counted as 4 points, which is the ceiling.
    const float limited =
        scoreOf(ElasticBot({.BelowMin = 5, .BelowMax = 5, .Floor = 2, .Ceiling = 4}, true), -10);
    EXPECT_EQ(std::abs(limited - 9), nearest(9, false));
    // The bot is 10 points ahead.
    const float ahead = scoreOf(ElasticBot({.AboveMin = 7, .AboveMax = 7}, false), 10);
    EXPECT_EQ(std::abs(ahead - 7), nearest(7, false));
    EXPECT_THROW(ElasticBot({.Floor = 5, .Ceiling = 4}, false), InvalidArgument);

    // Being 12 points behind, the bot needs 10 to 14 points for a final difference between -2 and
    // 2.
    EXPECT_NEAR(scoreOf(MinimizeScoreDiffBot(-2, 2), -12), 12, 2);
    // With a lead of 100, the limits would need a score from -110 to -90. Each move exceeds that,
    // and the lowest one by the least.
    EXPECT_EQ(scoreOf(MinimizeScoreDiffBot(-10, 10), 100), moves.back().score);
    // The targets are random, so the test tries several and checks only that the score is a
    // possible one.
    for (int i = 0; i < 10; ++i) {
        float score = scoreOf(CurveBot(20, 2), 0);
        EXPECT_GE(score, moves.back().score);
        EXPECT_LE(score, moves[0].score);
    }
}

TEST_F(Bots, PlayAccordingToTheirDifficulty) {
    auto moves = AllMoves("aeinrst");
    // The lowest score in this share of the moves, counted from the best one.
    auto worstOf = [&](double share) { return moves[size_t(share * double(moves.size()))].score; };

    AdaptiveBot adaptive;
    // A chance of 0.05 raises the strength from 0.5 to 1, which leaves only the best score.
    EXPECT_EQ(Play(adaptive, "aeinrst", /*winProbability=*/0.05).move->score, moves[0].score);

    for (int i = 0; i < 10; ++i) {
        AdjustableBot expert(Difficulty::EXPERT);
        EXPECT_GE(Play(expert, "aeinrst").move->score, worstOf(0.1));
    }

    AdjustableBot master(Difficulty::MASTER);
    // In a player's first game, even the strongest bot holds back its bingos.
    BotTurn turn = Play(master, "aeinrst", /*winProbability=*/0, /*scoreDiff=*/0, /*isFirstGame=*/true);
    EXPECT_FALSE(turn.move->isBingo);
}

TEST_F(Bots, UseBlanksOnlyForMissingLetters) {
    auto rack = EnglishRack(" xeo");
    Move move{.word = "exceed", .x = 0, .y = 0};
    // The only "e" goes to the first letter and the blank to the "c", so nothing is left for the
    // second "e".
    EXPECT_THROW(FindLaidTiles(rack, move, *layout, *state, GameLocale::English_US), InvalidOperation);

    // The first "e" takes the real tile and the last one the blank, although the blank comes first
    // on the rack.
    move.word = "exe";
    auto tiles = MoveToPlayedTiles(rack, move, *layout, *state, GameLocale::English_US);
    ASSERT_EQ(tiles.size(), 3u);
    EXPECT_EQ(tiles[0]->Flags(), 5);     // "e"
    // This is the letter's number, 5, together with the blank flag 0x80.
    EXPECT_EQ(tiles[2]->Flags(), 0x85);  // the blank as an "e"
    EXPECT_EQ(tiles[2]->Content.Letter, "e");
    EXPECT_EQ(tiles[2]->BoardIndex, 2);
    EXPECT_EQ(rack[0]->Flags(), 0x80);  // the rack hasn't changed
}

TEST_F(Bots, SuggestTheBestMoveForAPlayer) {
    auto classic = Make<ClassicLexaroDataParcel>();
    classic->BoardLayout = layout;
    classic->BoardState = state;
    auto header = Make<GameHeaderDataParcel>();
    header->Locale = GameLocale::English_US;
    auto player = Make<LexaroPlayerStateDataParcel>();
    player->UserId = 11;
    player->Rack = {"s", "a", "e", "i", "n", "r", " "};
    classic->Players = {player};
    GameDetailDto game;
    game.CurrentPlayerId = 11;
    game.Data = {classic, header};

    auto tiles = BotMoveHelper::SuggestCurrentPlayerMaxMove(game);
    // All seven tiles are used, so the blank must be among them.
    EXPECT_EQ(tiles.size(), 7u);
    auto isBlank = [](auto& tile) { return tile->Flags & 0x80; };
    EXPECT_EQ(std::ranges::count_if(tiles, isBlank), 1);

    // An empty rack is a normal case with an empty result. An unknown player or a game without a
    // board is an error.
    player->Rack = {};
    EXPECT_TRUE(BotMoveHelper::SuggestPlayerMaxMove(11, game).empty());
    EXPECT_THROW(BotMoveHelper::SuggestPlayerMaxMove(12, game), InvalidOperation);

    game.Data = {header};
    EXPECT_THROW(BotMoveHelper::SuggestPlayerMaxMove(11, game), InvalidOperation);
}

TEST(MDP, LearnsWhatScoresAreWorth) {
    // Both numbers are at their upper limits, so each gives step 9. Larger ones are cut to the
    // same state, and the lowest of both give state 0.
    EXPECT_EQ(MDP::GetMDPState(90, 90), 99);
    EXPECT_EQ(MDP::GetMDPState(0, -90), 0);
    EXPECT_EQ(MDP::GetMDPState(100, 500), 99);

    MDP mdp;
    mdp.currentState = 5;
    mdp.currentAction = 3;
    EXPECT_EQ(mdp.BestActionAtState(5), std::pair(0, 0.0));
    // State 6 is still worth 0, so only the reward counts. The first update gives 0.1 * 20 = 2.
    // The second one has half the learning rate and gives 2 + 0.05 * (20 - 2) = 2.9.
    mdp.UpdateQValue(6, 20);
    mdp.UpdateQValue(6, 20);
    EXPECT_EQ(mdp.BestActionAtState(5).first, 3);
    EXPECT_DOUBLE_EQ(mdp.BestActionAtState(5).second, 2.9);
    // Action 3 is the best one known for state 5. It stands for scores from 30 to 39 here, so
    // "cat" with its 35 points fits. What is stored afterwards is the score itself, 35.
    EXPECT_EQ(mdp.ChooseMove({{.word = "at", .score = 2}, {.word = "cat", .score = 35}}, 0).word, "cat");
    EXPECT_EQ(mdp.currentAction, 35);
}

TEST(WinProb, ReadsItsTable) {
    WinProb table("-300 1 0.001\n0 93 0.5\n");
    // The numbers are moved to the nearest ones in the table, -300 and 1.
    EXPECT_EQ(table.GetWinProb(-450, 0), 0.001);  // both numbers are out of range
    // A pair that is within the limits but not listed gives -1, for unknown.
    EXPECT_EQ(table.GetWinProb(1, 93), -1);
    // A missing number, a word instead of a number, and the same pair twice.
    for (auto broken : {"1 2", "1 2 x", "1 2 0.5\n1 2 0.5"}) {
        EXPECT_THROW(WinProb{broken}, FormatError) << broken;
    }
}

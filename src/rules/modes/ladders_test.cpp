// Tests the rules of games for one player: adventures, gauntlets and showdowns.
#include <gmock/gmock.h>

#include "modes/api/records/showdown.h"
#include "rules/modes/adventures.h"
#include "rules/modes/gauntlet.h"
#include "rules/modes/showdown.h"
#include "rules/modes/testing.h"
#include "rules/play/api/records/ladder_parcels.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/puzzle_boost_actions.h"

using namespace Lexaro;

namespace {

// Fixture for adventures. The parcel is a member so that tests can read what the module writes
// into it; as a member, it exists before the constructor body fills it, although it is declared
// last.
struct Adventures : testing::Test, TestGame {
    Adventures() {
        adventure->QuarantineTurns = 2;
        adventure->AdventuresRackModifiers = Make<AdventuresRackModifiers>();
        adventure->AdventuresRackModifiers->MaxRackRetries = 4;
        auto rackType = Make<AdventuresRackTypeConfig>();
        adventure->AdventuresRackModifiers->RackType = rackType;
        rackType->PossibleWords = 20;
        rackType->WordsAvgScore = 20;
        rackType->WordsAvgLength = 5;
    }
    void StartAdventure() {
        // User 11 is Player(0), whose rack the tests set. User -3 takes the turns in between.
        Start({11, -3}, {"AdventuresGameModule"}, {adventure});
        Data().DelegateRackRefill = true;
    }
    Ref<AdventureDataParcel> adventure = Make<AdventureDataParcel>();
};

}

TEST_F(Adventures, PlayedLettersReturnToTheBagAfterAWhile) {
    StartAdventure();
    // Three of these four tiles are played, because the capital "T" in the word uses the blank.
    // The "t" stays, so six new letters fill the rack to seven.
    Player(0).Rack = {"c", "a", "t", " "};
    auto cat = Word("caT", 6, 7);
    // Counted after the rack was set by hand and before the play, so the differences below come
    // from the play alone.
    const int tilesInBag = Data().TileBag->TilesLeft();

    EXPECT_TRUE(manager->ProcessAction(cat));
    EXPECT_EQ(adventure->QuarantinedLetters.Count(), 2u);  // "c" and "a", but not the blank
    EXPECT_EQ(Player(0).Rack.size(), 7u);
    EXPECT_EQ(cat->TilesReceived.size(), 6u);
    EXPECT_EQ(Data().TileBag->TilesLeft(), tilesInBag - 6);

    // These passes bring the turn back to user 11. The pass of user 11 and the next play are that
    // player's two turns after "cat", which matches QuarantineTurns.
    for (int user : {-3, 11, -3}) manager->ProcessAction(By(user, Make<PassTurnAction>()));
    // A rack of one letter is empty after the play, which is why seven letters are drawn.
    Player(0).Rack = {"s"};
    EXPECT_TRUE(manager->ProcessAction(Word("s", 9, 7)));
    EXPECT_EQ(adventure->QuarantinedLetters.Count(), 3u);  // "c", "a" and "s" of the new word "cats"
    // Two letters have returned to the bag, and the player has drawn seven.
    EXPECT_EQ(Data().TileBag->TilesLeft(), tilesInBag - 6 + 2 - 7);
}

TEST_F(Adventures, PlayingTheWholeRackDoesNotEndTheGame) {
    StartAdventure();
    Player(0).Rack = {"r", "e", "t", "i", "n", "a", "s"};
    // The word covers columns 6 to 12 of row 7 and so crosses the middle square at 7, 7.
    EXPECT_TRUE(manager->ProcessAction(Word("retinas", 6, 7)));
    EXPECT_FALSE(game->IsGameOver());
    EXPECT_EQ(Player(0).Rack.size(), 7u);
}

TEST_F(Adventures, AReshuffleWithoutMovesLosesTheGame) {
    StartAdventure();
    Data().TileBag->SetAvailableTiles({22, 9});
    Player(0).Rack = {"v", "v"};

    EXPECT_TRUE(manager->ProcessAction(By(11, Make<RackReshuffleAction>())));
    // The rack is full again, so the loss comes from the missing moves and not from missing
    // letters.
    EXPECT_EQ(Player(0).Rack.size(), 7u);
    EXPECT_EQ(game->Status, GameStatus::Lost);
}

TEST(AdventureRacks, AreComparedByTheirMoves) {
    AdventuresRackTypeConfig targetType;
    targetType.PossibleWords = 10;
    targetType.WordsAvgScore = 15;
    targetType.WordsAvgLength = 4;
    std::vector<Move> moves(12);
    for (size_t i = 0; i < 12; ++i) {
        moves[i].score = 13.6f;
        // Six words of four letters and six of five make an average length of 4.5.
        moves[i].word = i % 2 ? "abcd" : "abcde";
    }

    // Twelve moves are 2 too many, the average score is 1.4 too low and the average length 0.5 too
    // high. That adds up to 3.9, for which 4 is expected.
    EXPECT_EQ(GetRackDistance(targetType, moves), 4);
    // Without moves there are no averages to compare. The largest distance makes such a rack lose
    // against one that has moves.
    EXPECT_EQ(GetRackDistance(targetType, {}), std::numeric_limits<int>::max());
}

TEST(AdventureRuns, GetHarder) {
    auto config = Make<AdventuresRunDifficultyConfig>();
    // Without a ScoreIncrement, the goal stays the same in later runs.
    EXPECT_EQ(CalculateRunTargetScore(config, 150, 3), 150);

    config->ScoreIncrement = Make<AdventuresRunIntervalConfig>();
    config->ScoreIncrement->Interval = 5;
    config->ScoreIncrement->Maximum = 20;
    config->TurnsDecrement = Make<AdventuresRunIntervalConfig>();
    config->TurnsDecrement->Interval = 1;
    config->TurnsDecrement->Maximum = 3;

    std::vector<int> goals, turns;
    for (int run = 0; run < 6; ++run) {
        goals.push_back(CalculateRunTargetScore(config, 150, run));
        turns.push_back(CalculateRunTurnsLimit(config, 10, run));
    }
    // Each run adds 5 percent of 150 until 20 percent is reached. Halves go to the even number:
    // 157.5 becomes 158, but 172.5 becomes 172. Rounding them up would give 173.
    EXPECT_EQ(goals, (std::vector{150, 158, 165, 172, 180, 180}));
    // One turn less per run, but no more than three in total, so the limit stays at 7 from the
    // fourth run on.
    EXPECT_EQ(turns, (std::vector{10, 9, 8, 7, 7, 7}));
}

// ---- Gauntlets ----

struct Gauntlet : testing::Test, TestGame {
    static Ref<GauntletBoard> NewBoard(int id) {
        auto board = Make<GauntletBoard>();
        board->BoardId = id;
        board->BoardLayout = ClassicBoard();
        board->BoardState = Make<BoardState>(*board->BoardLayout);
        // The position is row times 15 plus column, both counted from 0.
        auto tile = Make<Lexaro::Tile>(uint8_t(19), 7 * 15 + 7);  // an "s" in the middle
        board->BoardState->AddTiles(std::vector{tile});
        // A copy keeps draws on one board from emptying the bag that belongs to the layout.
        board->TileBag = DeepCopy(board->BoardLayout->TileBagState);
        board->Rack = {"c", "a", "t", "i"};
        return board;
    }
};

TEST_F(Gauntlet, EachPlayIsOnANewBoard) {
    auto gauntlet = Make<GauntletDataParcel>();
    // -1 stands for no board drawn yet, because the module raises an index before it reads the
    // board.
    gauntlet->BoardIndex = gauntlet->ExtraBoardIndex = -1;
    gauntlet->Boards = {NewBoard(1), NewBoard(2), NewBoard(3)};
    gauntlet->ExtraBoards = {NewBoard(9)};
    gauntlet->RemaininigBoardBonus = 50;
    auto target = Make<TargetScoreDataParcel>();
    // High enough that the first play doesn't win, so the test can go on to the second board.
    target->TargetScore = 20;
    Start({11}, {"GauntletModule", "TargetScoreModule"}, {gauntlet, target});
    EXPECT_EQ(gauntlet->CurrentBoardId, 1);
    EXPECT_EQ(Player(0).Rack.size(), 4u);

    auto cats = Word("cat", 4, 7);  // in front of the "s", which scores, too
    EXPECT_TRUE(manager->ProcessAction(cats));
    EXPECT_GE(cats->Score(), 6);
    EXPECT_EQ(gauntlet->CurrentBoardId, 2);
    // Only the prepared "s" is there. Four tiles would mean that the old board was still in play.
    EXPECT_EQ(Data().BoardState->Tiles().size(), 1u);
    EXPECT_EQ(gauntlet->CurrentScore, cats->Score());

    EXPECT_TRUE(manager->ProcessAction(By(11, Make<SwapBoardAction>())));
    EXPECT_EQ(Data().BoardLayout, gauntlet->ExtraBoards[0]->BoardLayout);
    // The only extra board went to the first swap, so this one is refused.
    EXPECT_EQ(TryAction(By(11, Make<SwapBoardAction>())),
        RefusalCode(LexaroErrors::Gauntlet::NotEnoughExtraBoardsForLevel));

    // The module shares this parcel, so the lower target applies to the next play, which then ends
    // the game.
    target->TargetScore = 10;
    EXPECT_TRUE(manager->ProcessAction(Word("cat", 4, 7)));
    EXPECT_EQ(game->Status, GameStatus::Won);
    EXPECT_EQ(game->Players[0]->Scores.back(), 50);  // the bonus for the third board, which wasn't needed
}

// ---- Showdowns ----

TEST(Showdown, StoresAllButSimulatedActions) {
    // This test builds its game without TestGame, so it registers the rules itself before the
    // manager is made from the module names.
    RegisterRules();
    auto header = Make<GameHeaderDataParcel>();
    header->RandomSeed = 1;
    auto showdown = Make<::Lexaro::ShowdownDataParcel>();
    showdown->Round = Make<ShowdownDataParcelRound>();
    showdown->Round->Level = Make<ShowdownLevelDto>();
    showdown->Round->Level->TargetScore = 30;
    auto boosts = Make<BoostsDataParcel>();
    boosts->FreeBoosts = {BoostType::ShowdownVortex};
    auto game = Make<GameDetailDto>();
    game->Config = Make<GameModuleConfig>();
    game->Config->Modules = {"ShowdownModule", "ShowdownBoostModule"};
    game->Data = {header, showdown, boosts};
    HxGameProgressManager manager(game);
    manager.Init(DictionaryManager::ForLocale(GameLocale::English_US));

    manager.ProcessAction(Make<StartGameAction>());
    auto vortex = Make<ShowdownVortexAction>();
    manager.ProcessAction(vortex, GameModuleProcessFlags::Simulate);
    // The start is the one stored action. The simulated vortex adds nothing, and the real one
    // below makes it two.
    EXPECT_EQ(showdown->Actions.size(), 1u);
    manager.ProcessAction(vortex);
    EXPECT_EQ(showdown->Actions.size(), 2u);

    EXPECT_EQ(manager.Module<ShowdownModule>().Level().TargetScore, 30);
    EXPECT_TRUE(manager.Module<ShowdownModule>().IsWordValid("cat"));
    EXPECT_FALSE(manager.Module<ShowdownModule>().IsWordValid("xx"));
}

TEST(ModeDefaults, CoverEveryAverageScore) {
    auto segments = GauntletSegmentScoreConfig::Default().SegmentAverageWordScoreRange;
    for (int average = 0; average < 100; ++average) {
        // A count of 0 would be a gap between the segments, and 2 an overlap.
        EXPECT_EQ(std::ranges::count_if(segments, [&](auto& range) { return range.Contains(average); }), 1);
    }

    // The first 3 is the number of boards, while at(3) picks the fourth segment.
    EXPECT_EQ(GauntletDifficultyDistributionConfig::Default(3).Difficulty.at(3).DifficultyDistribution,
        std::vector(3, GauntletDifficulty::VeryHard));

    EXPECT_EQ(AdventuresDifficultyConfig::Default()->AvgWordModifier.back()->Max,
        AdventuresRangeModifier::Infinite);

    // The default settings don't raise the goal by the run with index 3, unlike the increments
    // tested above.
    EXPECT_EQ(CalculateRunTargetScore(AdventuresRunDifficultyConfig::Default(), 150, 3), 150);
}

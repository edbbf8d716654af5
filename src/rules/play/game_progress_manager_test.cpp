/*
 * Tests the progress manager with two small modules in place of real rules, and also the tie
 * break, the stored random state and the statistics of events. The fixture registers a fixed clock
 * and the modules as services, NewGame builds a game with matching player lists, and Start gives
 * it an initialized manager. StrictModule refuses, stops or ends, while StoringModule records what
 * gets past it, so the recorded list and the number of draws show how far each action came.
 */
#include "rules/play/game_progress_manager.h"

#include <gtest/gtest.h>

#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/testing.h"
#include "rules/board/api/common_exception.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/board/api/records/board.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/parcel_random.h"
#include "rules/play/stats_events.h"

using namespace Lexaro;
using Flags = GameModuleProcessFlags;

namespace {

// The test clock stands still at this time, so dates that the manager fills in can be compared
// exactly.
const DateTime Noon(2024, 1, 31, 12, 0, 0, 0, DateTimeKind::Utc);

// Stores the applied actions, as the rules of every type of game do, and makes a random draw for each.
struct StoringModule : BaseGameModule {
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override {
        BaseGameModule::Init(parcels, parameters);
        // This is the game's own parcel, so what AfterAction adds to it is what the manager's
        // duplicate check searches.
        rules = GetParcelOrFail<GameRulesDataParcel>(parcels);
        random = parameters.Random;
    }
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, Flags) override {
        // The draw doesn't depend on the flags, so a preview makes one too. An action that
        // StrictModule refuses or stops makes none.
        random->Next(10);
        return action.Is<ChallengeWordAction>() ? Ref<ActionBase>(Make<RackReshuffleAction>()) : nullptr;
    }
    void AfterAction(const Ref<ActionBase>& action, Flags flags) override {
        // Storing here rather than in ProcessAction means that a stopped action is never stored.
        if (!HasFlag(flags, Flags::Simulate)) rules->Actions.push_back(action);
    }
    Ref<GameRulesDataParcel> rules;
    Ref<IRandom> random;
};

// Refuses reshuffles, and ends the game when tiles are swapped. Hides StartTimerAction from the modules after
// this one.
struct StrictModule : BaseGameModule {
    bool BeforeAction(const Ref<ActionBase>& action, Flags) override {
        return !action.Is<RackReshuffleAction>();
    }
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, Flags flags) override {
        // Assigned for every action, so it is also cleared for those of other types.
        action->StopPropagation = action.Is<StartTimerAction>();
        if (!action.Is<SwapTilesAction>()) return nullptr;
        // User 22 wins whoever swaps, so tests that end a game this way need a player 22.
        return EndGame(*action, GameOverReason::LAST_TILE_PLAYED, GameStatus::Won, 22, Noon, flags);
    }
};

struct ProgressManagerTest : testing::Test {
    ProgressManagerTest() {
        CommonServiceFactory::Register<IClock>(Make<Testing::TestClock>(Noon));
        auto modules = Make<GameModulesFactory>();
        modules->RegisterModule<StoringModule>("StoringModule");
        modules->RegisterModule<StrictModule>("StrictModule");
        CommonServiceFactory::Register<GameModulesFactory>(modules);
    }

    // Takes the user ids in seat order; 0 makes a seat without a user. The first one is on turn.
    static Ref<GameDetailDto> NewGame(std::vector<int> players) {
        auto game = Make<GameDetailDto>();
        game->GameId = "g1";
        game->GameType = GameType::LEXARO;
        game->Status = GameStatus::Playing;
        game->CurrentPlayerId = players[0];
        game->Config = Make<GameModuleConfig>();
        // StrictModule has to stand first, or StoringModule would process an action before it can
        // be stopped.
        game->Config->Modules = {"StrictModule", "StoringModule"};
        auto header = Make<GameHeaderDataParcel>();
        header->RandomSeed = 42;
        auto rules = Make<ClassicLexaroDataParcel>();
        for (int player : players) {
            game->Players.push_back(Make<PlayerStateBase>());
            game->Players.back()->UserId = player;
            // Both lists get their players in the same order, because RecordGameOver matches them
            // by index.
            rules->Players.push_back(Make<LexaroPlayerStateDataParcel>());
            rules->Players.back()->UserId = player;
        }
        game->Data = {header, rules};
        return game;
    }
    static HxGameProgressManager Start(const Ref<GameDetailDto>& game) {
        HxGameProgressManager manager(game);
        // The modules of these tests never use the dictionary, so null will do.
        manager.Init(nullptr);
        return manager;
    }
    static ClassicLexaroDataParcel& Rules(const Ref<GameDetailDto>& game) {
        return *GetParcel<ClassicLexaroDataParcel>(game->Data);
    }
    // The play names no user, id or date. Its points go to the player on turn, and the manager
    // fills in the id and the date.
    static Ref<PlayTilesAction> NewPlay(int score) {
        auto play = Make<PlayTilesAction>();
        play->WordsPlayed.push_back(Make<PlayedWord>());
        play->WordsPlayed[0]->Score = score;
        return play;
    }
};

}

TEST_F(ProgressManagerTest, APlayScoresAndEndsTheTurn) {
    auto game = NewGame({11, 0, 22, 33});
    auto manager = Start(game);
    auto play = NewPlay(14);
    // The preview is accepted, but the score and the turn stay as they were.
    EXPECT_TRUE(manager.ProcessAction(play, Flags::Simulate));
    EXPECT_EQ(game->Players[0]->Score, 0);
    EXPECT_EQ(game->CurrentPlayerId, 11);

    EXPECT_TRUE(manager.ProcessAction(play));
    EXPECT_EQ(play->TurnDate, Noon);
    EXPECT_EQ(game->Players[0]->Scores, std::vector<int>{14});
    // The next seat has the id 0 and is skipped, so the turn goes from 11 to 22.
    EXPECT_EQ(game->CurrentPlayerId, 22);
    EXPECT_FALSE(manager.ProcessAction(play));  // the same action a second time

    // With 33 gone, the turn after 22 wraps around to 11.
    Rules(game).Players[3].As<LexaroPlayerStateDataParcel>()->Status = LexaroPlayerStatus::Left;
    EXPECT_TRUE(manager.ProcessAction(Make<PassTurnAction>()));
    EXPECT_EQ(game->CurrentPlayerId, 11);

    auto reward = Make<ThresholdRewardAction>();
    // Player 11 is on turn, which shows that a reward goes to its own user instead.
    reward->UserId = 22;
    reward->ScoreBonus = 5;
    manager.ProcessAction(reward);
    EXPECT_EQ(game->Players[2]->Score, 5);

    // The three are the play, the pass and the reward. The preview and the duplicate are not among
    // them.
    EXPECT_EQ(manager.GetProcessRequest()->Actions.size(), 3u);
    EXPECT_TRUE(manager.GetProcessRequest()->Actions.empty());
}

TEST_F(ProgressManagerTest, ModulesCanRefuseHideOrFollowUpActions) {
    auto game = NewGame({11, 22});
    auto manager = Start(game);
    // Refused in BeforeAction, so StoringModule neither processes nor stores it.
    EXPECT_FALSE(manager.ProcessAction(Make<RackReshuffleAction>()));

    // The challenge itself is applied, but the reshuffle that follows from it is refused.
    EXPECT_FALSE(manager.ProcessAction(Make<ChallengeWordAction>()));
    // The one stored action is the challenge.
    EXPECT_EQ(Rules(game).Actions.size(), 1u);

    EXPECT_TRUE(manager.ProcessAction(Make<StartTimerAction>()));  // never reaches StoringModule
    EXPECT_EQ(Rules(game).Actions.size(), 1u);
    // The timer action was stopped, yet it counts as accepted and is sent.
    EXPECT_EQ(manager.GetProcessRequest()->Actions.size(), 1u);

    // Left over on the rack of 22, these points are added only when the game ends.
    Rules(game).Players[1].As<LexaroPlayerStateDataParcel>()->RackTilesOffset = -8;
    auto swap = Make<SwapTilesAction>();
    // The preview also produces a game-over action, but it isn't recorded and leaves no mark on
    // `swap`. That is why the same object can end the game two lines further on.
    EXPECT_TRUE(manager.ProcessAction(swap, Flags::Simulate));
    EXPECT_EQ(game->Status, GameStatus::Playing);
    EXPECT_TRUE(manager.ProcessAction(swap));
    EXPECT_EQ(game->Status, GameStatus::Won);
    EXPECT_EQ(game->WinningPlayerId, 22);
    // Player 22 had no points before, so the total is the rack's -8 alone, although 22 wins.
    EXPECT_EQ(game->Players[1]->Score, -8);

    // Start runs Init, which looks up the modules by name and throws there.
    game->Config->Modules = {"Unheard"};
    try {
        Start(game);
        FAIL();
    } catch (const CommonException& e) {
        EXPECT_TRUE(LexaroErrors::HarbixGame::UnsupportedGameModuleRequested.Is(e.Error));
    }
}

TEST_F(ProgressManagerTest, ReplayingActionsGivesTheSameGame) {
    auto game = NewGame({11, 22});
    auto replayed = NewGame({11, 22});
    auto manager = Start(game);
    // The scores 1, 2 and 3 go to 11, 22 and 11, since each play passes the turn.
    for (int i = 1; i <= 3; ++i) manager.ProcessAction(NewPlay(i));
    // The header's state is 3 after three plays, and the new manager starts from there.
    auto resumed = Start(game);  // continues the random numbers of the first manager
    resumed.ProcessAction(Make<SwapTilesAction>());

    auto server = Start(replayed);
    for (auto request : {manager.GetProcessRequest(), resumed.GetProcessRequest()}) {
        // The copies keep the second game from sharing action objects with the first. Only the
        // three plays and the swap are sent; the server's manager makes the game-over action
        // itself, and its id must match for the games to be equal.
        for (auto& action : request->Actions) EXPECT_TRUE(server.ProcessAction(DeepCopy(action)));
    }
    EXPECT_TRUE(Equal(game, replayed));
    // Three plays, the swap and the game-over action that follows from it make one draw each.
    EXPECT_EQ(GetParcel<GameHeaderDataParcel>(game->Data)->RandomState, 5);
}

TEST_F(ProgressManagerTest, PlayersCanResignOrRejectAGame) {
    using State = std::tuple<GameStatus, GameOverReason, int, int>;
    // The values are the status, the reason, the winner and the player who resigned, in this
    // order.
    auto state = [](const Ref<GameDetailDto>& game) {
        return State(game->Status, game->GameOverReason, game->WinningPlayerId, game->ResigningPlayerId);
    };

    auto game = NewGame({11, 22});
    Start(game).Forfeit(11);
    EXPECT_EQ(state(game), State(GameStatus::Resigned, GameOverReason::USER_RESIGNED, 22, 11));

    // The second seat has no user, so only one person is counted and 11 ends the game as its
    // winner.
    game = NewGame({11, 0});
    Start(game).Forfeit(11);
    EXPECT_EQ(state(game), State(GameStatus::Won, GameOverReason::USER_RESIGNED, 11, 0));

    game = NewGame({11, 22});
    Start(game).TimedModeSyncFailed();
    // Without a winner, the first seated user is recorded as the one who resigned.
    EXPECT_EQ(state(game), State(GameStatus::Resigned, GameOverReason::UNKNOWN, 0, 11));

    game = NewGame({11, 22});
    Start(game).RejectGame();
    // Player 11 is on turn and rejects, so 22 is named as winner. Nobody counts as resigned,
    // because the status is Rejected.
    EXPECT_EQ(state(game), State(GameStatus::Rejected, GameOverReason::USER_REJECTED, 22, 0));

    // The only player has no opponent to give the win to.
    game = NewGame({11});
    EXPECT_THROW(Start(game).ForfeitOutOfTurn(11), CommonException);
}

TEST(BreakTie, TheEarliestBestResultWinsATournament) {
    std::vector<Ref<ActionBase>> plays;
    // User 1 is the earliest but has only 20 points. Users 2 and 3 share the best score of 30, and
    // 3 reached it two minutes before 2.
    struct {
        int user, score, minute;
    } results[] = {{1, 20, 1}, {2, 30, 5}, {3, 30, 3}};
    for (auto [user, score, minute] : results) {
        auto play = Make<GameOverAction>();
        play->UserId = user;
        play->BonusScore = score;
        play->TurnDate = Noon.AddMinutes(minute);
        plays.push_back(play);
    }

    EXPECT_EQ(BreakTie(StartContext::LexaroTournament, plays), 3);
    // The same results stay tied outside a tournament.
    EXPECT_EQ(BreakTie(StartContext::Random, plays), std::nullopt);
}

TEST(DataParcelStateRandom, ContinuesFromTheStateInTheHeader) {
    auto header = Make<GameHeaderDataParcel>();
    header->RandomSeed = 42;

    auto first = DataParcelStateRandomDecorator::DefaultFromParcel(header);
    for (int value : {3, 1, 4}) EXPECT_EQ(first->Next(0, 10), value);
    // One count per draw, written to the header as the numbers are drawn.
    EXPECT_EQ(header->RandomState, 3);

    // A second generator on the same header goes on with the fourth number. If it began anew, it
    // would return 3.
    EXPECT_EQ(DataParcelStateRandomDecorator::DefaultFromParcel(header)->Next(0, 10), 4);

    // A header with the seed 0 is refused.
    header->RandomSeed = 0;
    EXPECT_ANY_THROW(DataParcelStateRandomDecorator::DefaultFromParcel(header));
}

TEST_F(ProgressManagerTest, AGameUpdatesThePlayersStatistics) {
    auto game = NewGame({11, 22});
    game->Status = GameStatus::Resigned;
    game->WinningPlayerId = 22;
    game->ResigningPlayerId = 11;
    game->Players[1]->Score = 250;
    auto& turns = Rules(game).Actions;
    // Three turns are one too few for the game to count: the event has no GamesPlayed or Wins, and
    // WinnerOf names nobody, although the record has a winner. The score of 250 still goes into
    // the total and its bucket.
    for (int i = 0; i < 3; ++i) turns.push_back(Make<PassTurnAction>());

    EXPECT_EQ(TurnBasedGameEndEvent(*game, 22).StatUpdates,
        (OrderedMap<Text, int>{{"Game.PlayedGamesTotalScore", 250}, {"Game.ScoreBuckets.TwoHundred", 1}}));
    EXPECT_EQ(TurnBasedGameEndEvent::WinnerOf(*game), 0);

    // The fourth turn makes the game count, as a resignation for 11 and a win for 22.
    turns.push_back(Make<PassTurnAction>());
    EXPECT_EQ(TurnBasedGameEndEvent(*game, 11).StatUpdates,
        (OrderedMap<Text, int>{{"GamesPlayed", 1}, {"Game.PlayedGamesTotalScore", 0}, {"Resigns", 1}}));
    EXPECT_EQ(TurnBasedGameEndEvent(*game, 22).StatUpdates.Get("Wins"), 1);

    // The record still names 22 as winner, but the status decides: 11 gets a tie. Unlike a
    // resignation, it also counts as a completed game.
    game->Status = GameStatus::Tied;
    EXPECT_EQ(TurnBasedGameEndEvent(*game, 11).StatUpdates,
        (OrderedMap<Text, int>{
            {"GamesPlayed", 1}, {"Game.PlayedGamesTotalScore", 0}, {"GamesCompleted", 1}, {"Ties", 1}}));

    EXPECT_EQ(GameTurnTakenEvent(*NewPlay(9)).StatUpdates.Get("TotalScore"), 9);
    // A pass has no points, so a single entry is left.
    EXPECT_EQ(GameTurnTakenEvent(*Make<PassTurnAction>()).StatUpdates.Count(), 1u);
}

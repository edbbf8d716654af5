// Tests the clocks of games and their limits on turns. The times of actions are in minutes, counted from the
// start of the game: 20 / 60. means after 20 seconds.
#include <gmock/gmock.h>

#include "platform/foundation/testing.h"
#include "rules/modes/testing.h"
#include "rules/play/api/records/game_state.h"
#include "rules/play/api/records/limit_parcels.h"
#include "rules/play/api/records/player_actions.h"

using namespace Lexaro;

namespace {

struct GameLimits : testing::Test, TestGame {
    DateTime At(double minutes) const { return clock->Now.AddMinutes(minutes); }
    // Lets the player act at this time. `wasAccepted` tells whether the rules have accepted the action.
    template <class A>
    Ref<A> Act(int userId, double minutes, Ref<A> action = Make<A>()) {
        action->TurnDate = At(minutes);
        wasAccepted = manager->ProcessAction(By(userId, action));
        return action;
    }
    void GivePoints(int userId, int score) {
        auto reward = Make<ThresholdRewardAction>();
        reward->ScoreBonus = score;
        Act(userId, 0, reward);
    }
    using End = std::tuple<GameStatus, GameOverReason, int>;
    End HowItEnded() const { return {game->Status, game->GameOverReason, game->WinningPlayerId}; }

    bool wasAccepted = false;
};

const auto NotYet = GameLimits::End(GameStatus::Playing, GameOverReason::UNKNOWN, 0);

}

// ---- Blitz ----

TEST_F(GameLimits, BlitzClocksRunOnlyDuringThePlayersTurn) {
    auto timer = Make<BlitzTimerDataParcel>();
    timer->TimeLimitSeconds = 60;
    auto startBlitz = [&] {
        Start({11, 22}, {}, {timer});
        game->Config->Modules = {"BlitzTimerModule", "ClassicLexaroGameModule"};
        manager->Init(DictionaryManager::ForLocale(GameLocale::English_US));
    };
    startBlitz();
    Act<StartTimerAction>(11, 4 / 60.);
    Act<PassTurnAction>(11, 1 / 60.);  // dated before the start of the timer
    EXPECT_EQ(timer->UserTimeLeft[11], 60);
    EXPECT_EQ(timer->CurrentTurnExpiration, At(64 / 60.));

    startBlitz();
    Act<StartTimerAction>(11, 0);
    EXPECT_EQ(timer->CurrentTurnExpiration, At(1));
    Act<PassTurnAction>(11, 20 / 60.);
    EXPECT_NEAR(timer->UserTimeLeft[11], 40, 0.001);
    EXPECT_EQ(timer->CurrentTurnExpiration, At(80 / 60.));
    EXPECT_EQ(HowItEnded(), NotYet);

    Act<PassTurnAction>(22, 85 / 60.);
    EXPECT_NEAR(timer->UserTimeLeft[22], -5, 0.001);
    EXPECT_EQ(HowItEnded(), End(GameStatus::Won, GameOverReason::RAN_OUT_OF_TIME, 11));
    EXPECT_EQ(Data().TurnCount(), 1);  // the late turn doesn't count

    timer->UserTimeLeft = {{11, 60.0004}, {22, 60}};
    startBlitz();
    Act<StartTimerAction>(11, 0);
    Act<PassTurnAction>(11, 1);  // exactly at the deadline, which is rounded to milliseconds
    EXPECT_EQ(HowItEnded(), End(GameStatus::Won, GameOverReason::RAN_OUT_OF_TIME, 22));
}

// ---- Time by the turn ----

TEST_F(GameLimits, ExpiredTurnsPassThenEndTheGame) {
    using enum GameStatus;
    const auto outOfTime = GameOverReason::RAN_OUT_OF_TIME;
    struct {
        int passes;  // automatic passes that are allowed when the time is up
        GameStatus onExpire;
        int score;  // the first player's lead
        std::vector<int> players;
        GameLimits::End end;
    } cases[] = {
        {0, Won, 0, {11, 22}, {Tied, outOfTime, 0}},
        {0, Won, 5, {11, 22}, {Won, outOfTime, 11}},
        {0, Won, -5, {11, 22}, {Won, outOfTime, 22}},
        {0, Won, -5, {11, -3}, {Won, outOfTime, 11}},
        {0, Resigned, 0, {11, 22}, {Resigned, outOfTime, 22}},
        {1, Won, 5, {11, 22}, NotYet},
    };
    for (auto& [passes, onExpire, score, players, end] : cases) {
        auto limit = Make<TimeLimitDataParcel>();
        limit->TimeLimit = 60'000;
        limit->StatusOnExpire = onExpire;
        limit->PassOnExpireTurnLimit = passes;
        Start(players, {"TimeLimitGameModule"}, {limit});
        // The module for the time limit must come before the classic rules.
        std::ranges::rotate(game->Config->Modules, game->Config->Modules.begin() + 1);
        manager->Init(DictionaryManager::ForLocale(GameLocale::English_US));

        GivePoints(score < 0 ? players[1] : 11, std::abs(score));
        Act<StartTimerAction>(11, 0);
        Act<GameListedAction>(22, 1.01);  // less than a second late, which is still accepted
        EXPECT_EQ(HowItEnded(), NotYet);

        Act<PassTurnAction>(11, 1.02);
        EXPECT_EQ(HowItEnded(), end);
        EXPECT_EQ(Data().TurnCount(), passes);
        if (passes) EXPECT_EQ(Data().Actions.back()->TurnDate, At(1 + 1 / 60.));
    }
}

TEST_F(GameLimits, ATimerStartsOnceWithinTenSeconds) {
    Testing::HeardLog log;
    auto limit = Make<TimeLimitDataParcel>();
    Start({11, 22}, {"TimeLimitGameModule"}, {limit});
    // The game has no time limit yet.
    EXPECT_EQ(TryAction(By(11, Make<ResetTimerAction>())),
        RefusalCode(LexaroErrors::LexaroGame::NudgeOnNonTimedGame));

    limit->TimeLimit = 60'000;
    Act<StartTimerAction>(11, 10 / 60.);  // too late: the timer must start within 10 seconds
    EXPECT_FALSE(wasAccepted);
    Act<StartTimerAction>(11, 9.9 / 60);
    EXPECT_TRUE(wasAccepted);

    Act<PassTurnAction>(11, 0.5);
    EXPECT_EQ(TryAction(By(11, Make<StartTimerAction>())),
        RefusalCode(LexaroErrors::LexaroGame::ActiveGameTimeNudge));

    limit->LastTurnSubmission = At(3);
    Act<PassTurnAction>(22, 3);
    EXPECT_FALSE(wasAccepted);
}

// ---- Turns ----

TEST_F(GameLimits, TheTurnLimitEndsTheGame) {
    auto limit = Make<TurnLimitDataParcel>();
    limit->TurnLimit = 2;
    Start({11, 22}, {"TurnLimitGameModule"}, {limit});

    auto extension = Make<ExtendGameAction>();
    extension->TurnsAdded = 1;
    Act(11, 0, extension);
    Player(0).Rack = {"c", "a", "t"};
    Act<PassTurnAction>(11, 1);
    Act<PassTurnAction>(22, 2);
    EXPECT_EQ(HowItEnded(), NotYet);

    Act(11, 3, Word("cat", 6, 7));
    EXPECT_EQ(HowItEnded(), End(GameStatus::Won, GameOverReason::RAN_OUT_OF_TURNS, 11));
    Act<PassTurnAction>(22, 4);
    EXPECT_FALSE(wasAccepted);
}

// ---- More time ----

TEST_F(GameLimits, ExtensionsAlsoReturnTheTimeSinceTheLastTurn) {
    // In minutes. The game begins with a limit of 10 minutes, and the player buys one more.
    struct {
        std::optional<int> lastTurn;
        int bought, limit;
    } cases[] = {
        {3, 4, 10 + 1 + 1},    // returns the minute since the last turn
        {{}, 15, 10 + 1 + 5},  // returns the time since the deadline
        {{}, 4, 10 + 1 - 6},   // before the first turn, the time up to the deadline is lost
    };
    for (auto [lastTurn, bought, minutes] : cases) {
        auto limit = Make<TimeLimitDataParcel>();
        limit->TimeLimit = 600'000;
        auto arena = Make<SitNGoDataParcel>();
        arena->ExtensionsRemaining = 1;
        Start({11}, {"SitNGoModule", "TimeLimitGameModule"}, {limit, arena});
        EXPECT_EQ(limit->Expiration, At(10));  // the timer starts with the game
        EXPECT_EQ(limit->StatusOnExpire, GameStatus::Won);

        if (lastTurn) Act<PassTurnAction>(11, *lastTurn);
        auto extension = Make<ExtendGameAction>();
        extension->TimeAdded = 60'000;
        Act(11, bought, extension);
        EXPECT_EQ(limit->TimeLimit, minutes * 60'000);
        EXPECT_EQ(limit->Expiration, At(minutes));

        Testing::HeardLog log;
        Act<ExtendGameAction>(11, bought);
        EXPECT_FALSE(wasAccepted);
        EXPECT_EQ(log.Messages(LogLevel::Error).size(), 1u);
    }
}

// ---- Overtime ----

TEST_F(GameLimits, OvertimeCostsPointsAndThenTheGame) {
    auto overtime = Make<OverTimeDataParcel>();
    overtime->OverTimeType = OverTimeType::OVERTIME_3_1;
    overtime->TimeLimitSeconds = 180;
    Start({11, 22}, {"OverTimeGameModule"}, {overtime});
    GetParcel<GameHeaderDataParcel>(game->Data)->StartContext = StartContext::Random;

    Act<PassTurnAction>(11, 0);
    Act<PassTurnAction>(22, 1);
    GivePoints(11, 20);
    Data().Actions.back()->TurnDate = At(1);

    Act<PassTurnAction>(11, 1 + 200 / 60.);
    EXPECT_EQ(overtime->PlayerOverTimeState[11]->TimeLimitSecondsLeft, -20);
    EXPECT_EQ(overtime->PlayerOverTimeState[11]->PenaltyScore, -10);

    Act<PlayerReadyAction>(22, 1 + 200 / 60.);
    Act<PassTurnAction>(11, 1 + 245 / 60.);
    EXPECT_FALSE(wasAccepted);

    Act<CheckOverTimeAction>(11, 1 + 245 / 60.);
    EXPECT_EQ(HowItEnded(), End(GameStatus::Won, GameOverReason::RAN_OUT_OF_TIME, 22));
    EXPECT_EQ(Data().TotalScore(11), 20 - 10 - 100);
}

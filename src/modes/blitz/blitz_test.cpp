// Tests games against the clock, from the lobby to the result on the real game server.
#include "app/popups/api/toasts.h"
#include "base/json.h"
#include "engine/display.h"
#include "engine/hand.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "match/board/match_testing.h"
#include "match/core/game_data.h"
#include "match/summary/api/match_summary_service.h"
#include "match/summary/match_summary_model.h"
#include "metagame/api/records/dynamic_content.h"
#include "modes/blitz/blitz_service.h"
#include "platform/games/api/records/game_routes.h"
#include "platform/games/game_queries.h"
#include "platform/network/harbix_network_request_factory.h"
#include "platform/network/network_service.h"
#include "rules/play/api/records/limit_parcels.h"

using namespace Lexaro;

namespace {

const DateTime Noon{2024, 1, 30, 12};

struct BlitzEvening : Match {
    // Begins a match, and returns the game's id as soon as the player can lay tiles.
    Text BeginBlitz() {
        const Text gameId = CreateGame(Lexaro::GameMode::BLITZ)->GameId;
        EnterGame(gameId);
        AwaitTurn();
        return gameId;
    }
};

// Each player has 100 seconds, and the test sets the clocks.
struct Blitz : BlitzEvening {
    static constexpr int SecondsToTheBoard = 4;  // after these, the clock of a new match starts

    // A clock that the test can set. It goes on with the frames.
    struct AdjustableClock : Clock {
        DateTime startTime;
        void Set(int secondsAfterNoon) { startTime = Noon.AddSeconds(secondsAfterNoon - Frame::RealNow()); }
        DateTime ServerTime() override { return startTime.AddSeconds(Frame::RealNow()); }
        DateTime DeviceTime() override { return ServerTime(); }
    };
    Ref<AdjustableClock> clock = Make<AdjustableClock>();
    Service<IGameDataService> games;
    Service<IPopupsService> popups;

    Blitz() {
        settings["blitz-player-seconds"] = "100";
        // The server's clock stands still, so that opponents must answer at once.
        settings["opponents-seconds-a-word"] = "[0, 0]";
        Start();
        WaitUntil([] { return !IsShown("Loading"); });
        Wait(1);
        ControlServer("seed=7");
        SetClocks(0);
        CommonServiceFactory::Register<IClock>(clock);
    }
    // Sets the clocks of the server and the client to this many seconds after noon.
    void SetClocks(int seconds) {
        ControlServer(
            Concat("clock=2024-01-30T12:0", seconds / 60, seconds % 60 < 10 ? ":0" : ":", seconds % 60, "Z"));
        clock->Set(seconds);
    }
    // Sends an action of the player. Returns whether the server has accepted it.
    bool PostAction(const Text& gameId, Ref<ActionBase> action) {
        auto turn = Make<ProcessEventsRequest>();
        turn->Actions.emplace_back(std::move(action))->UserId = OwnUserId();
        Ref<ResponseOf<GameDetailDto>> answer;
        Service<INetworkRequestService>()->SendNetworkRequest(
            Api::TakeTurn(turn, gameId), [&](auto response) { answer = response; });
        WaitUntil([&] { return answer != nullptr; });
        return answer->IsSuccess;
    }
    // The seconds that are left to the player.
    static double OwnSecondsLeft(const GameDetailDto& game) {
        return GetParcel<BlitzTimerDataParcel>(game.Data)->UserTimeLeft.Get(OwnUserId());
    }
};

}

TEST(BlitzClocks, OnlyTheCurrentPlayersClockRuns) {
    BlitzGameModel game(3, TimeSpan::FromSeconds(90), "g", 22);
    // Lists the players with their seconds. ">" marks a running clock, ":" a stopped one.
    auto describeClocks = [&](double secondsAfterNoon) {
        std::string all;
        for (auto& [userId, timer] : game.UserTimers) {
            all += Concat(userId, timer->IsPaused() ? ":" : ">",
                timer->CalculateTimeLeft(Noon.AddSeconds(secondsAfterNoon)).TotalSeconds(), " ");
        }
        return all;
    };

    game.UpdateOpponentIds({11});
    EXPECT_EQ(describeClocks(5), "22:90 -1:90 -1:90 ");
    game.UpdateOpponentIds({11, 33});
    game.Update(11, Noon.AddSeconds(50), {{11, 60}, {22, -3}}, /*isGameOver=*/false);
    EXPECT_EQ(describeClocks(30.5), "22:0 11>19.5 33:90 ");
    EXPECT_EQ(describeClocks(100), "22:0 11>0 33:90 ");

    auto& running = *game.UserTimers[1].Timer;
    running.Pause(Noon.AddSeconds(10));
    running.Pause(Noon.AddSeconds(20));
    running.Resume(Noon.AddSeconds(100));
    EXPECT_EQ(describeClocks(115), "22:0 11>25 33:90 ");
    game.Update(11, Noon.AddSeconds(50), {{11, 7}, {22, 8}, {33, 9}}, /*isGameOver=*/true);
    EXPECT_EQ(describeClocks(0), "22:8 11:7 33:9 ");
}

TEST_F(Blitz, TheClockRunsOnAfterLeavingUntilTheGameIsLost) {
    Tap("NewGame");
    Tap("Cards/Blitz");
    WaitUntil([&] { return IsOnBoard() && !popups->IsPopupOpen(); });
    AwaitTurn();
    const Text gameId = Service<ILexaroTurnService>()->GameDetailDto()->GameId;

    SetClocks(20);
    PlayWord();
    AwaitTurn();
    EXPECT_EQ(OwnSecondsLeft(*GameOnServer(gameId)), 100 - (20 - SecondsToTheBoard));
    SetClocks(25);
    Wait(0.5);
    EXPECT_EQ(TextOf("Header/Clocks"), "1m 18s | 1m 40s");
    Tap("BoostInfo");
    EXPECT_EQ(TextOf("Rules"),
        "Blitz: each player has 1m 40s for the whole game. If your time runs out, you lose.");
    Tap("Card/Accept");
    AwaitNoPopup();

    Tap("Header/Back");
    AwaitNode("Buttons/Stay");
    Tap("Stay");
    AwaitNoPopup();
    Tap("Header/Back");
    Tap("Leave");
    AwaitNode("BlitzCard");
    Wait(1);

    SetClocks(80);
    Wait(1.5);
    EXPECT_EQ(TextOf("BlitzCard/Game/Clock"), "22s");

    Tap("BlitzCard/Game");
    WaitUntil([&] { return IsOnBoard(); });
    AwaitTurn();
    // The client's clock is ahead. When the client first asks for the result, the server hasn't got one yet.
    Wait(20);
    EXPECT_FALSE(games->GetGameById(gameId)->IsGameOver());
    SetClocks(105);
    WaitUntil([&] { return games->GetGameById(gameId)->IsGameOver(); }, 6);
    EXPECT_EQ(games->GetGameById(gameId)->GameOverReason, GameOverReason::RAN_OUT_OF_TIME);
    AwaitNode("Rematch");
    EXPECT_EQ(Service<IMatchSummaryService>()->GetMatchSummary()->GameOverReason,
        MatchSummaryGameOverReason::YOU_EXPIRED);
}

TEST_F(Blitz, ThePlayerCanMoveOnceTheOpponentsWordIsLaid) {
    BeginBlitz();
    PlayWord();

    const int ownTiles = TilesOnBoard();
    WaitUntil([&] { return TilesOnBoard() > ownTiles; });
    WaitUntil([] { return Manager().State() == BoardManagerStates::READY_SELF_PLAYER; }, 1);
}

TEST_F(Blitz, AWordSentTooLateIsNotPlayedAndTheResultAppears) {
    // At 90 seconds, only the server knows that the word comes too late. At 105, the client knows it, too.
    for (int ownClock : {90, 105}) {
        SCOPED_TRACE(ownClock);
        SetClocks(0);
        const Text gameId = BeginBlitz();
        ASSERT_TRUE(LayWord());

        SetClocks(105);
        clock->Set(ownClock);
        Tap("Play");
        AwaitNode("Rematch");
        EXPECT_EQ(GameOnServer(gameId)->GameOverReason, GameOverReason::RAN_OUT_OF_TIME);

        Service<INavigationService>()->Navigate(NavigationViews::LOBBY_HOME);
        WaitUntil([] { return !IsOnBoard(); });
    }
}

TEST_F(Blitz, AnEarlyResignationEndsTheTimePressure) {
    Service<IBlitzService> blitz;
    BeginBlitz();
    EXPECT_TRUE(blitz->IsFastClockRunning());

    ChooseInMenu({"Resign", "ConfirmResign"});
    WaitUntil([&] { return !blitz->IsFastClockRunning(); });
    Service<INavigationService>()->Navigate(NavigationViews::LOBBY_HOME);
    WaitUntil([] { return !IsOnBoard(); });
    EXPECT_FALSE(blitz->IsFastClockRunning());
}

TEST_F(Blitz, OnlyTheServersClockCounts) {
    const Text gameId = CreateGame(Lexaro::GameMode::BLITZ)->GameId;
    SetClocks(30);
    EXPECT_FALSE(PostAction(gameId, Make<ResetTimerAction>()));
    auto pass = Make<PassTurnAction>();
    pass->TurnDate = Noon;  // as if the player had passed at once
    EXPECT_TRUE(PostAction(gameId, pass));
    EXPECT_EQ(OwnSecondsLeft(*GameOnServer(gameId)), 100 - (30 - SecondsToTheBoard));

    SetClocks(105);
    auto latePass = Make<PassTurnAction>();
    latePass->TurnDate = Noon.AddSeconds(40);  // as if the player had passed in time
    EXPECT_FALSE(PostAction(gameId, latePass));
    auto game = GameOnServer(gameId);
    EXPECT_EQ(game->GameOverReason, GameOverReason::RAN_OUT_OF_TIME);
    const int winner = GetParcel<GameRulesDataParcel>(game->Data)->Actions.back()->UserId;
    EXPECT_EQ(winner, 11);  // the opponent
}

TEST_F(BlitzEvening, TheClockStartsWhenTheTilesAreVisible) {
    Start();
    Tap("NewGame");
    Tap("Cards/Blitz");
    WaitUntil([&] { return IsOnBoard() && !Service<IPopupsService>()->IsPopupOpen(); });
    EXPECT_EQ(TextOf("Header/Clocks"), "8m 0s | 8m 0s");
}

TEST_F(BlitzEvening, RunningClocksAreShownInTheLobbyAndInPopups) {
    Start();
    Display::OpenHidden(1600, 900);
    Wait(1);
    const Vec2 place = Hand::Middle(Hand::Find("NewGame"));

    for (int i = 0; i < 2; ++i) CreateGame(Lexaro::GameMode::BLITZ);
    AwaitNode("Sign/RunningClock");
    WaitUntilStill();
    EXPECT_EQ(Hand::Middle(Hand::Find("NewGame")), place);
    const std::string clocks = TextOf("Sign/RunningClock");
    EXPECT_TRUE(clocks.starts_with("Your clock is running: ") && clocks.find(" ·") != clocks.npos) << clocks;

    auto toast = Make<LexaroToastModel>();
    toast->Message.DefaultValue = "Somebody has come";
    Service<IToastService>()->ShowToast(toast);
    Wait(1.5);
    WaitUntilStill();
    EXPECT_EQ(Hand::Obstacle("Sign/RunningClock"), "");

    Service<IPopupsService>()->OpenPopup(Make<PopupConfig>("GamesTrayPopup", "popups/newgame/prefabs.ab"));
    AwaitNode("PageHeader/RunningClock");
    Hand::Press(Key::Back);

    Tap("NewGame");
    AwaitNode("Cards/Blitz/Running");
    WaitUntilStill();
    Display::HandleCloseButton();
    AwaitPopup("QuitAppPopupContent");
    WaitUntilStill();
    EXPECT_EQ(TextOf("Message"), "The clock keeps running. If your time runs out, you lose the game.");
}

// The player may not hear the sound that the opponent's answer makes.
TEST_F(BlitzEvening, AToastCallsThePlayerBackFromAPopup) {
    settings["opponents-seconds-a-word"] = "[5, 5]";
    Start();
    Service<IToastService> toasts;
    auto playAndOpenProfile = [this] {
        PlayWord();
        AwaitState(BoardManagerStates::READY_OPPONENT_PLAYER);
        Service<INavigationService>()->Navigate(NavigationViews::POPUP_PROFILE, "11");
        AwaitPopup("ScorePopup");
    };

    BeginBlitz();
    playAndOpenProfile();
    WaitUntil([&] { return toasts->ToastVisible(); });
    WaitUntilStill();
    EXPECT_TRUE(TextOf("Toast").starts_with("Your turn! | ")) << TextOf("Toast");
    Hand::Press(Key::Back);
    AwaitNoPopup();
    WaitUntil([&] { return !toasts->ToastVisible(); }, 1);

    AwaitTurn();
    playAndOpenProfile();
    auto otherToast = Make<LexaroToastModel>();
    otherToast->Message.DefaultValue = "About another match";
    otherToast->WaitsForPlayer = true;
    toasts->ShowToast(otherToast);
    WaitUntil([&] { return IsShown("Toast") && TextOf("Toast").starts_with("Your turn!"); }, 20);
    Tap("ToastCard");
    AwaitNoPopup();
    AwaitTurn();

    // While the best word is shown, the opponent's isn't.
    PlayWord();
    AwaitState(BoardManagerStates::READY_OPPONENT_PLAYER);
    Manager().OnLexaroScholarPressed();
    WaitUntil([] { return IsShown("Toast") && TextOf("Toast").starts_with("Your turn!"); }, 20);
    Tap("ToastCard");
    AwaitTurn();

    EnterGame(CreateGame(Lexaro::GameMode::CLASSIC)->GameId);
    AwaitTurn();
    playAndOpenProfile();
    Wait(15);
    EXPECT_FALSE(toasts->ToastVisible()) << "No clock is running";
}

// The opponent will play within a minute. Then the clock of the player who has left runs.
TEST_F(BlitzEvening, LeavingDuringTheOpponentsTurnWarnsOfTheClock) {
    settings["opponents-seconds-a-word"] = "[60, 60]";
    Start();
    BeginBlitz();
    PlayWord();
    AwaitState(BoardManagerStates::READY_OPPONENT_PLAYER);

    const char* warning = "The clock keeps running. If your time runs out, you lose the game.";
    Hand::Press(Key::Back);
    AwaitPopup("GenericPromptPopupContent");
    EXPECT_EQ(TextOf("GenericPromptPopupContentPopup/Card/container/Content/Message"), warning);
    Tap("Buttons/Button0");
    AwaitNoPopup();

    Display::HandleCloseButton();
    AwaitPopup("QuitAppPopupContent");
    Wait(0.5);
    EXPECT_EQ(TextOf("QuitAppPopupContentPopup/Card/container/Content/Message"), warning);
}

TEST_F(BlitzEvening, NoPopupsOrHintsOpenWhileThePlayersClockRuns) {
    settings["collections-enabled"] = "true";  // the free first pack could be offered
    settings.erase("tutorials-enabled");
    Start();
    ReachLevel(3);
    // The server sends a hint that could be shown as soon as the player is home.
    PushDynamicContentDomainEvent tip;
    tip.DynamicDTO = FromJson<LocalTriggerDTO>(R"({
        "ContentType": "DATA", "MaxImpressions": 1, "FeatureId": 9001, "GameTriggers": ["HINT_START_GAME"],
        "ServerComponents": [{"Type": "HINT_CONFIG"}]})");
    tip.DynamicDTO->ServerComponents[0]->Data =
        R"({"HintType": 2, "Text": "How about a match?", "Timeout": -1})";
    DomainEvents::Raise(tip);

    BeginBlitz();
    Tap("Header/Back");
    Tap("Leave");
    WaitUntil([] { return !IsOnBoard(); });

    Wait(5);
    EXPECT_FALSE(Service<IPopupsService>()->IsPopupOpen());
    EXPECT_FALSE(Service<ITriggerService>()->HintRunning());
}

TEST_F(BlitzEvening, TheResultIsShownEvenIfNobodyPlayedAWord) {
    Start();
    BeginBlitz();

    Quit();
    Skip(TimeSpan::FromDays(7));
    Start();
    Wait(3);
    Service<IPopupsService>()->DestroyAllPopups();

    Tap("BlitzCard/Game");
    AwaitNode("Rematch");
}

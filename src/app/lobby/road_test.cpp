// Plays the way that every player takes, from the lobby through a match and back, by taps and drags only.
#include <gtest/gtest.h>

#include "base/files.h"
#include "base/json.h"
#include "engine/canvas.h"
#include "engine/display.h"
#include "engine/hand.h"
#include "engine/node.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "match/board/testing.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/testing.h"
#include "server/modes/calendar.h"

using namespace Lexaro;

namespace {

struct Road : testing::Test, RunningMatch {
    Service<INavigationService> navigation;
    Service<IPopupsService> popups;

    void AwaitScene(NavigationRoute scene, Where where = Where::current()) {
        Until(
            [&] {
                return navigation->CurrentScene() == scene && !navigation->IsBusy() && !popups->IsPopupOpen();
            },
            10, where);
    }
    // Goes to the break between two events, when the board and the number of turns are the usual ones.
    void SkipExpressEvent() {
        const Value file = ParseJson(AsChars(ReadFile("content/server/express.json").value()));
        const DateTime now = DateTime::UtcNow();
        const auto calendar = FromJson<Server::Calendar>(ToJson(file.As<Value::Map>().At("Calendar")));
        const DateTime end = calendar->At(now).End;
        if (now <= end) Skip(end - now + TimeSpan::FromMinutes(1));
    }
    // Whether the screen stands still when the player does nothing. Then it isn't drawn again.
    bool Rests() {
        Wait(3);
        Display::StandsStill();
        Wait(1);
        return Display::StandsStill();
    }
    void PlayAWord() {
        ASSERT_TRUE(LayWord());
        Tap("Play");
        Until([] { return Manager().State() != BoardManagerStates::READY_SELF_PLAYER; });
        AwaitTurn();
    }
};

}

TEST_F(Road, APracticeMatchStartsAndEndsInTheLobby) {
    Start();
    Wait(1);
    TellServer("seed=7");
    Testing::HeardLog log;
    Look("road-1-lobby");
    EXPECT_EQ(Reads("PlayerName"), "Player 1");
    EXPECT_TRUE(Rests());

    Tap("NewGame");
    Look("road-2-new-game");
    Tap("Choices/Content/Sections/Section/Cards/Practice");
    Look("road-3-strengths");
    Tap("EASY");
    Await("VS");
    Look("road-4-versus");
    AwaitScene(NavigationRoute::GAME);
    AwaitTurn();
    Wait(0.6);
    Look("road-5-board");
    EXPECT_EQ(*Hand::Find("BoostBar/Buttons").Get<CanvasGroup>()->alpha, 1);
    EXPECT_TRUE(Rests());
    PlayAWord();

    Tap("Back");
    AwaitScene(NavigationRoute::LOBBY);
    Until([] { return Sees("PvpCard") && Reads("PvpCard").starts_with("Mira | Your turn"); }, 3);
    Look("road-6-running");
    Tap("PvpCard");
    AwaitScene(NavigationRoute::GAME);
    AwaitTurn();
    Wait(0.6);
    PlayAWord();
    PlayAWord();

    Choose({"Resign", "ConfirmResign"});
    Tap("Skip");
    Await("Rematch");
    Look("road-7-summary");
    Tap("ToLobby");
    AwaitScene(NavigationRoute::LOBBY);
    Until([] { return !Sees("PvpCard"); }, 3);
    Look("road-8-home");
    EXPECT_TRUE(Sees("NewGame"));
    EXPECT_EQ(log.Messages(LogLevel::Error), std::vector<std::string>());
}

TEST_F(Road, AFinishedMatchWaitsOnItsCardAndOffersARematch) {
    Start();
    Wait(1);
    TellServer("seed=7");
    Tap("Practice");
    Tap("MEDIUM");
    AwaitScene(NavigationRoute::GAME);
    AwaitTurn();
    Wait(0.6);

    for (int turn = 0; turn < 4; ++turn) PlayAWord();
    ASSERT_TRUE(LayWord());
    Look("match");

    Choose({"Resign", "ConfirmResign"});
    Await("Skip");
    Quit();

    Start();
    Await("PvpCard");
    Shot("road-finished");
    Tap("PvpCard");
    Tap("Skip");
    Tap("Rematch");
    Tap("HARD");
    Until([] { return Sees("VS"); });
    AwaitScene(NavigationRoute::GAME);
    AwaitTurn();
    EXPECT_EQ(Board().Rules().Game->Players[0]->Score, 0);
}

TEST_F(Road, AnExpressGameEndsWhenItsTurnsAreUsedUp) {
    settings["express-module-config"] = R"({"TurnLimit": 4})";
    SkipExpressEvent();
    Start();
    Wait(1);
    TellServer("seed=7");
    Tap("NewGame");
    Tap("Options/Mode");
    Tap("Modes/Express");
    Until(
        [] {
            return Reads("Modes/Express") == "Express | A board of 11 × 11 | 2 turns each" &&
                Sees("Express/Chosen");
        },
        3);
    Look("express-1-choice");
    Tap("Card/Accept");
    Look("express-2-new-game");
    // Scrolls until nothing covers the button.
    Until([] {
        if (Hand::Obstacle("InviteCard/Play").empty()) return true;
        Hand::Drag("Body/Choices", {0, 100}, 30);
        return false;
    });
    Tap("InviteCard/Play");
    Await("VS");
    Look("express-3-versus");
    AwaitScene(NavigationRoute::GAME);
    AwaitTurn();
    Wait(2);
    Look("express-4-board");
    EXPECT_EQ(Board().Rules().Game->GameMode, Lexaro::GameMode::EXPRESS);

    PlayAWord();
    Wait(2);
    Look("express-5-last-turn");
    PlayAWord();
    EXPECT_EQ(Board().Rules().Game->GameOverReason, GameOverReason::RAN_OUT_OF_TURNS);
    Tap("Skip");
    Await("Rematch");
    Look("express-6-summary");
    Tap("ToLobby");
    Await("Cards/History");
    Look("express-7-home");
}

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
        const auto isThere = [&] {
            return navigation->CurrentScene() == scene && !navigation->IsBusy() && !popups->IsPopupOpen();
        };
        Until(isThere, 10, where);
    }
    // Returns when the player can use the board.
    void AwaitBoard(Where where = Where::current()) {
        AwaitScene(NavigationRoute::GAME, where);
        AwaitRack(where);
    }
    // Goes to the break between two events, when the board and the number of turns are the usual ones.
    void SkipExpressEvent() {
        const Value file = ParseJson(AsChars(ReadFile("content/server/express.json").value()));
        const DateTime now = DateTime::UtcNow();
        const auto calendar = FromJson<Server::Calendar>(ToJson(file.As<Value::Map>().At("Calendar")));
        const DateTime end = calendar->At(now).End;
        if (now <= end) Skip(end - now + TimeSpan::FromMinutes(1));
    }
    // Lets some seconds pass. Returns whether the screen stands still then, so that it isn't drawn again.
    bool Rests() {
        Wait(3);
        Display::StandsStill();
        Wait(1);
        return Display::StandsStill();
    }
};

}

TEST_F(Road, APracticeMatchStartsAndEndsInTheLobby) {
    StartWithSeed();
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
    AwaitBoard();
    Look("road-5-board");
    EXPECT_EQ(*Hand::Find("BoostBar/Buttons").Get<CanvasGroup>()->alpha, 1);
    EXPECT_TRUE(Rests());
    PlayAWord();

    Tap("Back");
    AwaitScene(NavigationRoute::LOBBY);
    AwaitText("PvpCard", "Mira | Your turn", 3);
    Look("road-6-running");
    Tap("PvpCard");
    AwaitBoard();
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
    StartWithSeed();
    Tap("Practice");
    Tap("MEDIUM");
    AwaitBoard();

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
    AwaitBoard();
    EXPECT_EQ(Board().Rules().Game->Players[0]->Score, 0);
}

TEST_F(Road, AnExpressGameEndsWhenItsTurnsAreUsedUp) {
    settings["express-module-config"] = R"({"TurnLimit": 4})";
    SkipExpressEvent();
    StartWithSeed();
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
    ScrollTo("Body/Choices", "InviteCard/Play");
    Tap("InviteCard/Play");
    Await("VS");
    Look("express-3-versus");
    AwaitBoard();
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

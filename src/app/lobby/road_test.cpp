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
        WaitUntil(isThere, 10, where);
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
        const DateTime end = calendar->RoundAt(now).End;
        if (now <= end) Skip(end - now + TimeSpan::FromMinutes(1));
    }
    // Lets some seconds pass. Returns whether the screen stands still then, so that it isn't drawn again.
    bool StaysStillWhenIdle() {
        Wait(3);
        Display::CheckStandstill();
        Wait(1);
        return Display::CheckStandstill();
    }
};

}

TEST_F(Road, APracticeMatchStartsAndEndsInTheLobby) {
    StartWithSeed();
    Testing::HeardLog log;
    EXPECT_EQ(TextOf("PlayerName"), "Player1");
    EXPECT_TRUE(StaysStillWhenIdle());

    Tap("NewGame");
    Tap("Choices/Content/Sections/Section/Cards/Practice");
    Tap("EASY");
    AwaitNode("VS");
    AwaitBoard();
    EXPECT_EQ(*Hand::Find("BoostBar/Buttons").Get<CanvasGroup>()->alpha, 1);
    EXPECT_TRUE(StaysStillWhenIdle());
    PlayAWord();

    Tap("Back");
    AwaitScene(NavigationRoute::LOBBY);
    AwaitText("PvpCard", "Mira | Your turn", 3);
    Tap("PvpCard");
    AwaitBoard();
    PlayAWord();
    PlayAWord();

    ChooseInMenu({"Resign", "ConfirmResign"});
    Tap("Skip");
    AwaitNode("Rematch");
    Tap("ToLobby");
    AwaitScene(NavigationRoute::LOBBY);
    WaitUntil([] { return !IsShown("PvpCard"); }, 3);
    WaitUntilStill();
    EXPECT_TRUE(IsShown("NewGame"));
    EXPECT_EQ(log.Messages(LogLevel::Error), std::vector<std::string>());
}

TEST_F(Road, AFinishedMatchWaitsOnItsCardAndOffersARematch) {
    StartWithSeed();
    Tap("Practice");
    Tap("MEDIUM");
    AwaitBoard();

    for (int turn = 0; turn < 4; ++turn) PlayAWord();
    ASSERT_TRUE(LayWord());
    WaitUntilStill();  // for the README's picture of a match, which is the one before the next tap

    ChooseInMenu({"Resign", "ConfirmResign"});
    AwaitNode("Skip");
    Quit();

    Start();
    AwaitNode("PvpCard");
    Tap("PvpCard");
    Tap("Skip");
    Tap("Rematch");
    Tap("HARD");
    WaitUntil([] { return IsShown("VS"); });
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
    WaitUntil(
        [] {
            return TextOf("Modes/Express") == "Express | A board of 11 × 11 | 2 turns each" &&
                IsShown("Express/Chosen");
        },
        3);
    Tap("Card/Accept");
    ScrollTo("Body/Choices", "InviteCard/Play");
    Tap("InviteCard/Play");
    AwaitNode("VS");
    AwaitBoard();
    EXPECT_EQ(Board().Rules().Game->GameMode, Lexaro::GameMode::EXPRESS);

    PlayAWord();
    PlayAWord();
    EXPECT_EQ(Board().Rules().Game->GameOverReason, GameOverReason::RAN_OUT_OF_TURNS);
    Tap("Skip");
    AwaitNode("Rematch");
    Tap("ToLobby");
    AwaitNode("Cards/History");
}

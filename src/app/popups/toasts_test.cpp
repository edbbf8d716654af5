/*
 * Drives the toast service through a simulated lobby and match, and checks which toasts appear, in
 * what order, and when they go. Toasts made by the tests append their names to two strings in the
 * fixture, so a single comparison proves both order and count. For the app's own toasts, helpers
 * change a listed game in place and raise the events that a server push would cause. Several tests
 * pause the service, alter the queue or the game, and resume, because a toast must fit the state
 * at the moment it is shown and not when it was queued.
 */
#include "app/popups/api/toasts.h"

#include "app/api/triggers.h"
#include "app/lobby/testing.h"
#include "app/popups/api/app_state_popups.h"
#include "base/json.h"
#include "engine/display.h"
#include "engine/hand.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/records/dynamic_content.h"
#include "modes/api/records/arena.h"
#include "platform/foundation/clock.h"
#include "platform/games/api/game_events.h"
#include "platform/games/game_queries.h"
#include "platform/network/api/network_events.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/data_parcel.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/limit_parcels.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/rack_tiles.h"

using namespace Lexaro;

namespace {

struct Toasts : LobbyTest {
    Toasts() { StartAtHome(); }
    // Uses the name as id, text and trace, so toasts with equal names count as duplicates for the
    // queue. The callbacks keep the bare pointer, so `name` must outlive the toast, as a string
    // literal does.
    Ref<LexaroToastModel> NewToast(const char* name, int priority = 0) {
        auto toast = Make<LexaroToastModel>();
        toast->RefId = name;
        toast->Message.DefaultValue = name;
        toast->Priority = priority;
        toast->ToastSeen = [this, name] { seenToasts += name; };
        toast->ToastSelected = [this, name] { tappedToasts += name; };
        return toast;
    }
    // Like Wait, but with longer frames, because these tests wait for a long time.
    void PassTime(int seconds) {
        // Five frames of 0.2 make one second, so PassTime(9) runs 45 frames.
        for (int i = 0; i < seconds * 5; ++i) Frame(0.2);
    }

    // Reports that `sender` has changed the game, and that it is now the turn of the player `onTurn`. Returns
    // whether a toast tells about it.
    bool PushUpdate(const GameDetailDto& game, int sender, int onTurn) {
        GameUpdateDomainEvent push;
        push.GameId = game.GameId;
        push.SenderId = sender;
        DomainEvents::Raise(push);
        // The game is changed in place before the event goes out. Tests rely on this when they set
        // a status or add an action first and call this method afterwards: only the turn is
        // overwritten here.
        auto listed = games->GetGameById(game.GameId);
        listed->CurrentPlayerId = onTurn;
        GamesUpdatedEvent::Raise(std::vector{game.GameId}, std::vector{listed}, std::vector<int>());
        Wait(1);
        return toasts->ToastVisible();
    }
    // Begins a match against the clock in which it is the player's turn.
    Ref<GameDetailDto> BeginBlitzTurn(int secondsLeft) {
        auto game = games->GetGameById(NewGame()->GameId);
        auto clocks = Make<BlitzTimerDataParcel>();
        // The turn starts now and expires `secondsLeft` later. The time left and the expiration
        // must agree, so both derive from the same number. The returned game is the very object in
        // the event, and a caller can end the match through it later.
        game->LastTurnDate = Clock::Instance()->ServerTime();
        clocks->UserTimeLeft.Set(OwnUserId(), secondsLeft);
        clocks->CurrentTurnExpiration = game->LastTurnDate->AddSeconds(secondsLeft);
        game->Data.push_back(clocks);
        game->CurrentPlayerId = OwnUserId();
        GamesUpdatedEvent::Raise(std::vector{game->GameId}, std::vector{game}, std::vector<int>());
        return game;
    }

    Service<IToastService> toasts;
    // Names in the order of the callbacks. A toast that returns after being hidden adds nothing to
    // seenToasts, so "aib" can include a second showing of "a".
    std::string seenToasts, tappedToasts;
};

}

TEST_F(Toasts, ComeInOrderOfPriorityAndPauseAfterThree) {
    // Without the pause, the first toast queued would be shown at once, and the order of priority
    // couldn't be seen.
    toasts->SetPaused(true);
    auto outdated = NewToast("x", 1);
    outdated->TestValid = [] { return false; };
    // Lower numbers come first, and equal ones in the order of queueing. Of these seven, "x" is
    // dropped as invalid, the second "b" as a duplicate, and "e" is dismissed below. That leaves
    // a, b, c and d.
    for (auto& toast : {NewToast("d", 4), NewToast("b"), outdated, NewToast("e", 4), NewToast("b"),
             NewToast("c"), NewToast("a", ToastPriorities::SYSTEM_MESSAGE)}) {
        toasts->QueueToast(toast);
    }
    toasts->DismissToastsForRefId("e");
    EXPECT_EQ(seenToasts, "");

    toasts->SetPaused(false);
    // There is no wait before this check: ending the pause must show the first toast immediately.
    EXPECT_EQ(seenToasts, "a");
    // The three toasts follow each other without a gap in which ToastVisible is false. Otherwise
    // this wait would end before "c" was seen.
    WaitUntil([&] { return !toasts->ToastVisible(); });
    EXPECT_EQ(seenToasts, "abc");

    // After three toasts in a row the queue rests. "d" must still be missing after 9 seconds and
    // be there after 11.
    PassTime(9);
    EXPECT_EQ(seenToasts, "abc");
    PassTime(2);
    EXPECT_EQ(seenToasts, "abcd");
}

TEST_F(Toasts, GiveWayToALiveInvitationAndThenReturn) {
    toasts->QueueToast(NewToast("a", ToastPriorities::SUBCHALLENGE_COMPLETED));
    toasts->QueueToast(NewToast("b", ToastPriorities::SYSTEM_MESSAGE));
    Wait(1);

    auto invitation = NewToast("i", ToastPriorities::LIVE_PVP_INVITE);
    // Lets the invitation skip the rest between toasts, as it can't wait.
    invitation->IgnoreCooldown = true;
    toasts->QueueToast(invitation);
    Wait(1);
    EXPECT_EQ(TextOf("Toast"), "i");
    WaitUntil([&] { return TextOf("Toast") == "a"; });  // again, because the player can't have read it
    WaitUntil([&] { return !toasts->ToastVisible(); });
    EXPECT_EQ(seenToasts, "aib");
}

TEST_F(Toasts, HideForPopupsAndReactToTapsAndSwipes) {
    toasts->QueueToast(NewToast("a"));
    Wait(1);
    // No toast opens below a popup.
    Service<IPopupsService>()->OpenPopup(Make<QuitAppPopupContent::Config>());
    toasts->QueueToast(NewToast("b"));
    PassTime(6);
    EXPECT_EQ(seenToasts, "a");

    // The first toast was hidden too soon to be read, so it returns. A tap chooses it.
    Hand::Press(Key::Back);
    Wait(1);
    Tap("ToastCard");
    Wait(1.5);
    EXPECT_EQ(seenToasts, "ab");

    // The second one is swiped away, which chooses nothing.
    Hand::Drag("ToastCard", {0, 20});
    Wait(0.5);
    // The drag of 20 is longer than the DISTANCE_THRESHOLD of 15 in ToastTouch, so the release
    // returns before the click action. The only letter here comes from the earlier tap.
    EXPECT_EQ(tappedToasts, "a");
    EXPECT_FALSE(IsShown("Toast"));

    // A slow connection is reported only once in a while.
    DomainEvents::Raise(SlowNetworkStatusChangedEvent{true});
    WaitUntilStill();
    EXPECT_EQ(TextOf("Toast"), "Slow connection | The game server is taking its time.");
    PassTime(20);
    DomainEvents::Raise(SlowNetworkStatusChangedEvent{true});
    EXPECT_FALSE(toasts->ToastVisible());

    toasts->QueueToast(NewToast("c"));
    // With one letter, reading would take 1 / 20 = 0.05 seconds, so the minimum in SecondsToRead
    // decides. Three seconds must exceed it, whereas the single second given to "a" above must
    // not.
    Wait(3);
    EXPECT_TRUE(toasts->ToastVisible());

    Service<IPopupsService>()->OpenPopup(Make<QuitAppPopupContent::Config>());
    Wait(1);
    Hand::Press(Key::Back);
    Wait(1);
    EXPECT_FALSE(toasts->ToastVisible()) << "The player has had time to read the toast";
}

TEST_F(Toasts, WaitUntilAHintHasBeenRead) {
    ShowTip();

    toasts->QueueToast(NewToast("a"));
    PassTime(10);
    EXPECT_EQ(seenToasts, "");
    // The key press closes the hint, which releases the queue.
    Hand::Type("a");
    Wait(1);
    EXPECT_EQ(seenToasts, "a");
}

TEST_F(Toasts, ReturnIfHiddenTooSoonToBeRead) {
    toasts->QueueToast(NewToast("a"));
    Wait(1);
    // Hides the current toast and lets the queue go on. The second in between lets the toast slide
    // out completely, so the checks after it see a fresh decision on whether it returns.
    auto pause = [&] {
        toasts->SetPaused(true);
        Wait(1);
        EXPECT_FALSE(toasts->ToastVisible());
        toasts->SetPaused(false);
    };

    pause();
    EXPECT_TRUE(toasts->ToastVisible());
    Wait(3);
    pause();
    EXPECT_FALSE(toasts->ToastVisible());
    EXPECT_EQ(seenToasts, "a") << "ToastSeen is called only once";

    toasts->QueueToast(NewToast("b"));
    Wait(1);
    toasts->SetPaused(true);
    // ShowToast bypasses both the queue and the pause, so "c" appears although "b" was interrupted
    // and still has to return.
    toasts->ShowToast(NewToast("c"));  // while "b" slides out
    toasts->SetPaused(false);
    Wait(1);
    EXPECT_EQ(TextOf("Toast"), "c");

    pause();
    WaitUntil([&] { return toasts->ToastVisible(); });
    EXPECT_EQ(TextOf("Toast"), "b") << "A toast that was shown without the queue doesn't come again";
    WaitUntil([&] { return !toasts->ToastVisible(); });
    EXPECT_EQ(seenToasts, "abc");

    auto warning = NewToast("d");
    warning->WaitsForPlayer = true;
    toasts->ShowToast(warning);
    // Replaces "d" at once. Unlike "c" above, a toast that waits for the player must not get lost
    // this way, even though it was shown without the queue.
    toasts->ShowToast(NewToast("e"));
    WaitUntil([] { return IsShown("Toast") && TextOf("Toast") == "d"; });
}

TEST_F(Toasts, DoNotCoverPageHeadersOrTabsInWideWindows) {
    Display::OpenHidden(1680, 1000);
    Wait(0.2);
    struct {
        NavigationViews view;
        const char *name, *button;
    } cases[] = {
        {NavigationViews::POPUP_FRIENDS_PAGE, "a", "WeeklyBoards"},
        {NavigationViews::POPUP_MATCH_START, "b", "Options/Language"},
    };
    for (auto& [view, name, button] : cases) {
        Service<INavigationService>()->Navigate(view);
        AwaitNode(button);
        toasts->QueueToast(NewToast(name));
        WaitUntil([&] { return seenToasts == name; });
        Wait(1);
        EXPECT_EQ(Hand::Obstacle(button), "");

        // The toast stays up while the page below it closes. Its place is worked out anew in each
        // frame, so a short wait is enough for it to move clear of the tabs.
        Service<IPopupsService>()->DestroyAllPopups();
        Wait(0.2);
        for (auto* tab : {"StoreTab", "FriendsTab"}) {
            EXPECT_EQ(Hand::Obstacle(tab), "")
                << "The page has closed, and the toast must not cover the tabs";
        }

        Tap("CloseToast");
        WaitUntil([&] { return !toasts->ToastVisible(); }, 1);
        EXPECT_EQ(tappedToasts, "");
        // The loop compares the whole string with one name. Without this, the second pass would
        // wait for "b" while the string read "ab".
        seenToasts.clear();
    }
}

// The player is in the lobby or in another match when the last minute begins.
TEST_F(Toasts, TellOfTheLastMinuteOfABlitzMatch) {
    auto game = BeginBlitzTurn(90);
    toasts->SetPaused(true);  // as while it is the player's turn in another match
    // 90 - 25 = 65 seconds are left, which is too early. After 7 more there are 58, and the toast
    // must come in spite of the pause.
    PassTime(25);
    EXPECT_FALSE(toasts->ToastVisible());
    PassTime(7);
    ASSERT_TRUE(toasts->ToastVisible());
    EXPECT_NE(TextOf("Toast").find("Less than a minute left against"), std::string::npos) << TextOf("Toast");

    // The service is still paused, and Select ignores queued toasts during a pause. The tap works
    // because this toast was shown directly.
    Tap("ToastCard");
    WaitUntil([&] { return board && board->gameId == game->GameId; });
    board->reportOpened(true);
    PassTime(10);
    EXPECT_FALSE(toasts->ToastVisible());

    // The player is in a match now, and looks elsewhere when the turn in another one begins.
    BeginBlitzTurn(40);
    PassTime(3);
    toasts->SetPaused(true);
    toasts->QueueToast(NewToast("a"));
    // In a match, a waiting toast doesn't push out the one on the screen, so only a key press ends
    // it. By then the 4 seconds in which SlideOutAfterInput disregards input are over.
    PassTime(10);
    EXPECT_TRUE(toasts->ToastVisible());
    Hand::Press(Key::Other);
    WaitUntil([&] { return !toasts->ToastVisible(); });
    EXPECT_EQ(seenToasts, "");

    game = BeginBlitzTurn(40);
    PassTime(10);
    EXPECT_TRUE(toasts->ToastVisible());
    // Nothing is pressed this time. The toast leaves because it is no longer valid once the match
    // has ended.
    game->Status = GameStatus::Lost;
    WaitUntil([&] { return !toasts->ToastVisible(); });
}

TEST_F(Toasts, TellDuringAMatchThatTheClockOfAnotherOneRuns) {
    constexpr int twentyMinutes = 20 * 60;
    auto news = NewToast("news");
    // The news carries the id of the match with the running clock. If the service dismissed toasts
    // for that id in the lobby, the news would vanish unseen.
    news->RefId = BeginBlitzTurn(twentyMinutes)->GameId;
    toasts->SetPaused(true);  // as behind a dialog
    toasts->QueueToast(news);
    PassTime(40);
    toasts->SetPaused(false);
    WaitUntil([&] { return seenToasts == "news" && !toasts->ToastVisible(); });
    PassTime(5);
    EXPECT_FALSE(toasts->ToastVisible()) << "The lobby has a sign for running clocks";

    navigation->Navigate(NavigationViews::GAME_LEXARO, NewGame()->GameId);
    AwaitMatchOpening();
    board->reportOpened(true);
    BeginBlitzTurn(twentyMinutes);
    PassTime(25);
    EXPECT_FALSE(toasts->ToastVisible());

    // Unlike the warning of the last minute, this reminder respects the pause: it is absent after
    // 50 seconds and appears within 5 seconds of the pause's end.
    toasts->SetPaused(true);  // as while it is the player's turn in this match
    PassTime(25);
    EXPECT_FALSE(toasts->ToastVisible());
    toasts->SetPaused(false);
    PassTime(5);
    EXPECT_TRUE(TextOf("Toast").ends_with(" | Your clock is ticking: it’s your turn!")) << TextOf("Toast");

    Hand::Press(Key::Other);
    WaitUntil([&] { return !toasts->ToastVisible(); });
    // The reminder doesn't repeat. About 115 of the 1200 seconds have gone, so the turn is still
    // running and the last minute is far off.
    PassTime(60);
    EXPECT_FALSE(toasts->ToastVisible());
}

TEST_F(Toasts, TellOfAnOpponentsMoveAndLeadToTheGame) {
    auto game = NewGame();
    const int me = OwnUserId();
    auto update = [&](int sender, int onTurn) { return PushUpdate(*game, sender, onTurn); };

    EXPECT_FALSE(update(me, me));
    EXPECT_FALSE(update(PracticeBot, PracticeBot));
    ASSERT_TRUE(update(0, me));  // the server has started the game, and nobody has played yet
    EXPECT_TRUE(TextOf("Toast").starts_with("New game")) << TextOf("Toast");
    WaitUntil([&] { return !toasts->ToastVisible(); });

    // With a move in the list of actions, the same update is announced as a turn and no longer as
    // a new game.
    GetParcelOrFail<GameRulesDataParcel>(games->GetGameById(game->GameId)->Data)
        ->Actions.push_back(Make<PassTurnAction>());
    ASSERT_TRUE(update(PracticeBot, me));
    EXPECT_TRUE(TextOf("Toast").starts_with("Your turn! | ")) << TextOf("Toast");

    Tap("ToastCard");
    WaitUntil([&] { return board && board->gameId == game->GameId; });
    board->reportOpened(true);
    Wait(1);
    EXPECT_FALSE(update(PracticeBot, me));

    auto prize = NewToast("prize");
    prize->ToastType = ToastType::Notification;
    toasts->QueueToast(prize);
    Wait(2);
    EXPECT_EQ(seenToasts, "") << "A prize can wait until the match is over";

    GamePostedEvent lost;
    lost.GameId = game->GameId;
    lost.Fate = MovesFate::LOST;
    DomainEvents::Raise(lost);
    Wait(1);
    EXPECT_TRUE(TextOf("Toast").starts_with("A move was lost")) << TextOf("Toast");
    // A toast that waits for the player disregards input for its first 4 seconds, so an earlier
    // key press would be lost.
    PassTime(4);
    Hand::Press(Key::Other);
    WaitUntil([&] { return !toasts->ToastVisible(); });

    Service<INavigationService>()->Navigate(NavigationViews::LOBBY_HOME);
    WaitUntil([&] { return seenToasts == "prize"; });
}

TEST_F(Toasts, ShowOnlyTheLatestStateOfAMatch) {
    auto game = NewGame();
    const int me = OwnUserId();
    toasts->SetPaused(true);
    PushUpdate(*game, PracticeBot, me);
    // The toast was right when it was queued, but is outdated when the pause ends, and must be
    // dropped then.
    games->GetGameById(game->GameId)->CurrentPlayerId = PracticeBot;  // the player has used another device
    toasts->SetPaused(false);
    EXPECT_FALSE(toasts->ToastVisible());

    toasts->SetPaused(true);
    PushUpdate(*game, PracticeBot, me);
    // Looks the game up on each call, so that the status lands on whatever object the list holds
    // at that time.
    auto end = [&] { games->GetGameById(game->GameId)->Status = GameStatus::Won; };
    end();
    PushUpdate(*game, PracticeBot, me);
    // Meanwhile, the client has fetched the game from the server, where it isn't over.
    end();
    toasts->SetPaused(false);
    Wait(1);
    EXPECT_TRUE(TextOf("Toast").starts_with("Game over")) << TextOf("Toast");
}

TEST_F(Toasts, AnnounceAMatchsEndUnlessARematchFollows) {
    auto game = NewGame();
    // In a tournament, the next game is the winner's, and no rematch.
    for (bool inTournament : {false, true}) {
        auto listed = games->GetGameById(game->GameId);
        auto header = GetParcelOrFail<GameHeaderDataParcel>(listed->Data);
        header->NextGameId = "next";
        if (inTournament) header->Metadata.Set("TournamentId", "1");
        listed->Status = GameStatus::Won;
        // The turn is the opponent's, so no toast about a turn can be mistaken for the one about
        // the end.
        EXPECT_EQ(PushUpdate(*game, PracticeBot, PracticeBot), inTournament);
    }
}

TEST_F(Toasts, AnnounceAChallengeOnlyOnThePlayersTurn) {
    auto game = NewGame();
    auto invite = [&](int onTurn) {
        games->GetGameById(game->GameId)->Status = GameStatus::Requested;
        return PushUpdate(*game, PracticeBot, onTurn);
    };
    EXPECT_FALSE(invite(PracticeBot));  // the opponent has answered, but still has to play the first word
    ASSERT_TRUE(invite(OwnUserId()));
    EXPECT_NE(TextOf("Toast").find("challenges you"), std::string::npos) << TextOf("Toast");
}

TEST_F(Toasts, DoNotAnnounceAMoveWhenAGameIsOnlyAccepted) {
    auto game = NewGame();
    const int me = OwnUserId();
    // A reference into the listed game's parcel, valid only while the game keeps that parcel.
    // Actions added here are seen by the next update.
    auto& actions = GetParcelOrFail<GameRulesDataParcel>(games->GetGameById(game->GameId)->Data)->Actions;
    actions.push_back(Make<AcceptGameAction>());
    EXPECT_FALSE(PushUpdate(*game, PracticeBot, me));
    actions.push_back(Make<PassTurnAction>());
    EXPECT_TRUE(PushUpdate(*game, PracticeBot, me));
}

TEST_F(Toasts, DropAReminderIfThePlayerHasMovedMeanwhile) {
    auto game = NewGame();
    GameNudgeDomainEvent nudge;
    nudge.GameId = game->GameId;
    nudge.SenderId = PracticeBot;
    for (int onTurn : {OwnUserId(), PracticeBot}) {
        toasts->SetPaused(true);
        DomainEvents::Raise(nudge);
        // The nudge may take some frames to reach the queue, and the turn must change only
        // afterwards. TryGetToast merely looks: the toast is still shown later.
        WaitUntil([&] { return bool(toasts->TryGetToast([](auto&) { return true; })); });
        games->GetGameById(game->GameId)->CurrentPlayerId = onTurn;
        toasts->SetPaused(false);
        Wait(1);
        EXPECT_EQ(toasts->ToastVisible(), onTurn != PracticeBot);
        WaitUntil([&] { return !toasts->ToastVisible(); });
    }
}

TEST_F(Toasts, SayWhoHasLeftAGame) {
    auto game = NewGame();
    PlayerOf(*GetParcel<ClassicLexaroDataParcel>(games->GetGameById(game->GameId)->Data), PracticeBot)
        ->Status = LexaroPlayerStatus::Left;
    ASSERT_TRUE(PushUpdate(*game, PracticeBot, OwnUserId()));
    Wait(1);
    EXPECT_NE(TextOf("Toast").find("has left the game"), std::string::npos) << TextOf("Toast");
}

TEST_F(Toasts, ServerToastsStayUntilSeenAndComeOnce) {
    LexaroSitAndGoEndEvent ended;
    ended.GameType = GameType::LEXARO;
    DomainEvents::Raise(ended);
    WaitUntilStill();
    EXPECT_TRUE(TextOf("Toast").starts_with("The rush is over!")) << TextOf("Toast");
    WaitUntil([&] { return !toasts->ToastVisible(); });

    auto push = [&](int id) {
        PushDynamicContentDomainEvent pushed;
        pushed.DynamicDTO = FromJson<LocalTriggerDTO>(R"({
            "ContentType": "DATA", "MaxConversions": 1,
            "GameTriggers": ["ENTER_HOME_LOBBY"], "ServerComponents": [{"Type": "DYNAMIC_TOAST"}]})");
        // Each push needs its own id, because content that has been seen once must not come back.
        pushed.DynamicDTO->FeatureId = id;
        pushed.DynamicDTO->ServerComponents[0]->Data = R"({
            "Title": "News", "Message": "Of the day",
            "Priority": 1, "ToastType": "Notification", "Theme": 5})";
        DomainEvents::Raise(pushed);
        WaitUntil([&] { return toasts->ToastVisible(); });
    };
    push(9001);
    Wait(1);
    EXPECT_EQ(TextOf("Toast"), "News | Of the day");
    PassTime(20);
    EXPECT_TRUE(toasts->ToastVisible());  // until the player has seen it

    // A click that only activates the window doesn't count: the player has just begun to look at it.
    for (auto kind : {Input::Event::Down, Input::Event::Up}) Input::Post({.kind = kind, .isArrival = true});
    Wait(1);
    EXPECT_TRUE(toasts->ToastVisible());
    Tap("HomeTab");
    WaitUntil([&] { return !toasts->ToastVisible(); });

    // Once seen, the toast doesn't come back.
    PassTime(61);
    Service<ITriggerService>()->CheckTrigger(Triggers::EnterHomeLobby);
    // Longer than the rest after three toasts, so the toast's absence can't be due to that rest.
    PassTime(12);
    EXPECT_FALSE(toasts->ToastVisible());

    push(9002);
    Service<INavigationService>()->Navigate(NavigationViews::POPUP_MATCH_HISTORY);
    Wait(2);
    EXPECT_FALSE(toasts->ToastVisible());  // the toast would cover the page's title
}

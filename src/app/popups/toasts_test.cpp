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
    Ref<LexaroToastModel> Toast(const char* name, int priority = 0) {
        auto toast = Make<LexaroToastModel>();
        toast->RefId = name;
        toast->Message.DefaultValue = name;
        toast->Priority = priority;
        toast->ToastSeen = [this, name] { seen += name; };
        toast->ToastSelected = [this, name] { chosen += name; };
        return toast;
    }
    // Like Wait, but with longer frames, because these tests wait for a long time.
    void Pass(int seconds) {
        for (int i = 0; i < seconds * 5; ++i) Frame(0.2);
    }

    // Reports that `sender` has changed the game, and that it is now the turn of the player `onTurn`. Returns
    // whether a toast tells about it.
    bool Update(const GameDetailDto& game, int sender, int onTurn) {
        GameUpdateDomainEvent push;
        push.GameId = game.GameId;
        push.SenderId = sender;
        DomainEvents::Raise(push);
        auto listed = games->GetGameById(game.GameId);
        listed->CurrentPlayerId = onTurn;
        GamesUpdatedEvent::Raise(std::vector{game.GameId}, std::vector{listed}, std::vector<int>());
        Wait(1);
        return toasts->ToastVisible();
    }

    Service<IToastService> toasts;
    std::string seen, chosen;
};

}

TEST_F(Toasts, ComeInOrderOfPriorityAndPauseAfterThree) {
    toasts->SetPaused(true);
    auto stale = Toast("x", 1);
    stale->TestValid = [] { return false; };
    for (auto& toast : {Toast("d", 4), Toast("b"), stale, Toast("e", 4), Toast("b"), Toast("c"),
             Toast("a", ToastPriorities::SYSTEM_MESSAGE)}) {
        toasts->QueueToast(toast);
    }
    toasts->DismissToastsForRefId("e");
    EXPECT_EQ(seen, "");

    toasts->SetPaused(false);
    EXPECT_EQ(seen, "a");
    Until([&] { return !toasts->ToastVisible(); });
    EXPECT_EQ(seen, "abc");

    Pass(9);
    EXPECT_EQ(seen, "abc");
    Pass(2);
    EXPECT_EQ(seen, "abcd");
}

TEST_F(Toasts, GiveWayToALiveInvitationAndThenReturn) {
    toasts->QueueToast(Toast("a", ToastPriorities::SUBCHALLENGE_COMPLETED));
    toasts->QueueToast(Toast("b", ToastPriorities::SYSTEM_MESSAGE));
    Wait(1);

    auto invitation = Toast("i", ToastPriorities::LIVE_PVP_INVITE);
    invitation->IgnoreCooldown = true;
    toasts->QueueToast(invitation);
    Wait(1);
    EXPECT_EQ(Reads("Toast"), "i");
    Until([&] { return Reads("Toast") == "a"; });  // again, because the player can't have read it
    Until([&] { return !toasts->ToastVisible(); });
    EXPECT_EQ(seen, "aib");
}

TEST_F(Toasts, HideForPopupsAndReactToTapsAndSwipes) {
    toasts->QueueToast(Toast("a"));
    Wait(1);
    // No toast opens below a popup.
    Service<IPopupsService>()->OpenPopup(Make<QuitAppPopupContent::Config>());
    toasts->QueueToast(Toast("b"));
    Pass(6);
    EXPECT_EQ(seen, "a");

    // The first toast was hidden too soon to be read, so it returns. A tap chooses it.
    Hand::Press(Key::Back);
    Wait(1);
    Tap("ToastCard");
    Wait(1.5);
    EXPECT_EQ(seen, "ab");

    // The second one is swiped away, which chooses nothing.
    Hand::Drag("ToastCard", {0, 20});
    Wait(0.5);
    EXPECT_EQ(chosen, "a");
    EXPECT_FALSE(Sees("Toast"));

    // A slow connection is reported only once in a while.
    DomainEvents::Raise(SlowNetworkStatusChangedEvent{true});
    Look("slow");
    EXPECT_EQ(Reads("Toast"), "Slow connection | The game server is taking its time.");
    Pass(20);
    DomainEvents::Raise(SlowNetworkStatusChangedEvent{true});
    EXPECT_FALSE(toasts->ToastVisible());

    toasts->QueueToast(Toast("c"));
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

    toasts->QueueToast(Toast("a"));
    Pass(10);
    EXPECT_EQ(seen, "");
    Hand::Type("a");
    Wait(1);
    EXPECT_EQ(seen, "a");
}

TEST_F(Toasts, ReturnIfHiddenTooSoonToBeRead) {
    toasts->QueueToast(Toast("a"));
    Wait(1);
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
    EXPECT_EQ(seen, "a") << "ToastSeen is called only once";

    toasts->QueueToast(Toast("b"));
    Wait(1);
    toasts->SetPaused(true);
    toasts->ShowToast(Toast("c"));  // while "b" slides out
    toasts->SetPaused(false);
    Wait(1);
    EXPECT_EQ(Reads("Toast"), "c");

    pause();
    Until([&] { return toasts->ToastVisible(); });
    EXPECT_EQ(Reads("Toast"), "b") << "A toast that was shown without the queue doesn't come again";
    Until([&] { return !toasts->ToastVisible(); });
    EXPECT_EQ(seen, "abc");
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
        Await(button);
        toasts->QueueToast(Toast(name));
        Until([&] { return seen == name; });
        Wait(1);
        Look(Concat("toast-over-page-", name));
        EXPECT_EQ(Hand::Obstacle(button), "");

        Service<IPopupsService>()->DestroyAllPopups();
        Wait(0.2);
        for (auto* tab : {"StoreTab", "FriendsTab"}) {
            EXPECT_EQ(Hand::Obstacle(tab), "")
                << "The page has closed, and the toast must not cover the tabs";
        }

        Tap("CloseToast");
        Until([&] { return !toasts->ToastVisible(); }, 1);
        EXPECT_EQ(chosen, "");
        seen.clear();
    }
}

// The player is in the lobby or in another match when the last minute begins.
TEST_F(Toasts, TellOfTheLastMinuteOfABlitzMatch) {
    auto game = games->GetGameById(NewGame()->GameId);
    auto clocks = Make<BlitzTimerDataParcel>();
    clocks->CurrentTurnExpiration = Clock::Instance()->ServerTime().AddSeconds(90);
    game->Data.push_back(clocks);
    game->CurrentPlayerId = OwnUserId();
    GamesUpdatedEvent::Raise(std::vector{game->GameId}, std::vector{game}, std::vector<int>());
    toasts->SetPaused(true);  // as while it is the player's turn in another match
    Pass(25);
    EXPECT_FALSE(toasts->ToastVisible());
    Pass(7);
    ASSERT_TRUE(toasts->ToastVisible());
    EXPECT_NE(Reads("Toast").find("One minute left against"), std::string::npos) << Reads("Toast");

    Tap("ToastCard");
    Until([&] { return board && board->gameId == game->GameId; });
    Pass(10);
    EXPECT_FALSE(toasts->ToastVisible());
}

TEST_F(Toasts, TellOfAnOpponentsMoveAndLeadToTheGame) {
    auto game = NewGame();
    const int me = OwnUserId();
    auto update = [&](int sender, int onTurn) { return Update(*game, sender, onTurn); };

    EXPECT_FALSE(update(me, me));
    EXPECT_FALSE(update(PracticeBot, PracticeBot));
    ASSERT_TRUE(update(0, me));  // the server has started the game, and nobody has played yet
    EXPECT_TRUE(Reads("Toast").starts_with("New game")) << Reads("Toast");
    Until([&] { return !toasts->ToastVisible(); });

    GetParcelOrFail<GameRulesDataParcel>(games->GetGameById(game->GameId)->Data)
        ->Actions.push_back(Make<PassTurnAction>());
    ASSERT_TRUE(update(PracticeBot, me));
    Shot("played");
    EXPECT_TRUE(Reads("Toast").starts_with("Your turn! | ")) << Reads("Toast");

    Tap("ToastCard");
    Until([&] { return board && board->gameId == game->GameId; });
    board->intro(true);
    Wait(1);
    EXPECT_FALSE(update(PracticeBot, me));

    auto prize = Toast("prize");
    prize->ToastType = ToastType::Notification;
    toasts->QueueToast(prize);
    Wait(2);
    EXPECT_EQ(seen, "") << "A prize can wait until the match is over";

    GamePostedEvent lost;
    lost.GameId = game->GameId;
    lost.Fate = MovesFate::LOST;
    DomainEvents::Raise(lost);
    Wait(1);
    EXPECT_TRUE(Reads("Toast").starts_with("A move was lost")) << Reads("Toast");
    Until([&] { return !toasts->ToastVisible(); });

    Service<INavigationService>()->Navigate(NavigationViews::LOBBY_HOME);
    Until([&] { return seen == "prize"; });
}

TEST_F(Toasts, ShowOnlyTheLatestStateOfAMatch) {
    auto game = NewGame();
    const int me = OwnUserId();
    toasts->SetPaused(true);
    Update(*game, PracticeBot, me);
    games->GetGameById(game->GameId)->CurrentPlayerId = PracticeBot;  // the player has used another device
    toasts->SetPaused(false);
    EXPECT_FALSE(toasts->ToastVisible());

    toasts->SetPaused(true);
    Update(*game, PracticeBot, me);
    auto end = [&] { games->GetGameById(game->GameId)->Status = GameStatus::Won; };
    end();
    Update(*game, PracticeBot, me);
    // Meanwhile, the client has fetched the game from the server, where it isn't over.
    end();
    toasts->SetPaused(false);
    Wait(1);
    EXPECT_TRUE(Reads("Toast").starts_with("Game over")) << Reads("Toast");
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
        EXPECT_EQ(Update(*game, PracticeBot, PracticeBot), inTournament);
    }
}

TEST_F(Toasts, AnnounceAChallengeOnlyOnThePlayersTurn) {
    auto game = NewGame();
    auto invite = [&](int onTurn) {
        games->GetGameById(game->GameId)->Status = GameStatus::Requested;
        return Update(*game, PracticeBot, onTurn);
    };
    EXPECT_FALSE(invite(PracticeBot));  // the opponent has answered, but still has to play the first word
    ASSERT_TRUE(invite(OwnUserId()));
    EXPECT_NE(Reads("Toast").find("challenges you"), std::string::npos) << Reads("Toast");
}

TEST_F(Toasts, DoNotAnnounceAMoveWhenAGameIsOnlyAccepted) {
    auto game = NewGame();
    const int me = OwnUserId();
    auto& actions = GetParcelOrFail<GameRulesDataParcel>(games->GetGameById(game->GameId)->Data)->Actions;
    actions.push_back(Make<AcceptGameAction>());
    EXPECT_FALSE(Update(*game, PracticeBot, me));
    actions.push_back(Make<PassTurnAction>());
    EXPECT_TRUE(Update(*game, PracticeBot, me));
}

TEST_F(Toasts, DropAReminderIfThePlayerHasMovedMeanwhile) {
    auto game = NewGame();
    GameNudgeDomainEvent nudge;
    nudge.GameId = game->GameId;
    nudge.SenderId = PracticeBot;
    for (int onTurn : {OwnUserId(), PracticeBot}) {
        toasts->SetPaused(true);
        DomainEvents::Raise(nudge);
        Until([&] { return bool(toasts->TryGetToast([](auto&) { return true; })); });
        games->GetGameById(game->GameId)->CurrentPlayerId = onTurn;
        toasts->SetPaused(false);
        Wait(1);
        EXPECT_EQ(toasts->ToastVisible(), onTurn != PracticeBot);
        Until([&] { return !toasts->ToastVisible(); });
    }
}

TEST_F(Toasts, SayWhoHasLeftAGame) {
    auto game = NewGame();
    PlayerOf(*GetParcel<ClassicLexaroDataParcel>(games->GetGameById(game->GameId)->Data), PracticeBot)
        ->Status = LexaroPlayerStatus::Left;
    ASSERT_TRUE(Update(*game, PracticeBot, OwnUserId()));
    Wait(1);
    EXPECT_NE(Reads("Toast").find("has left the game"), std::string::npos) << Reads("Toast");
}

TEST_F(Toasts, ServerToastsStayUntilSeenAndComeOnce) {
    LexaroSitAndGoEndEvent ended;
    ended.GameType = GameType::LEXARO;
    DomainEvents::Raise(ended);
    Look("toast-rush");
    EXPECT_TRUE(Reads("Toast").starts_with("The rush is over!")) << Reads("Toast");
    Until([&] { return !toasts->ToastVisible(); });

    auto push = [&](int id) {
        PushDynamicContentDomainEvent pushed;
        pushed.DynamicDTO = FromJson<LocalTriggerDTO>(R"({
            "ContentType": "DATA", "MaxConversions": 1,
            "GameTriggers": ["ENTER_HOME_LOBBY"], "ServerComponents": [{"Type": "DYNAMIC_TOAST"}]})");
        pushed.DynamicDTO->FeatureId = id;
        pushed.DynamicDTO->ServerComponents[0]->Data = R"({
            "Title": "News", "Message": "Of the day",
            "Priority": 1, "ToastType": "Notification", "Theme": 5})";
        DomainEvents::Raise(pushed);
        Until([&] { return toasts->ToastVisible(); });
    };
    push(9001);
    Wait(1);
    EXPECT_EQ(Reads("Toast"), "News | Of the day");
    Pass(20);
    EXPECT_TRUE(toasts->ToastVisible());  // until the player has seen it

    // A click that only activates the window doesn't count: the player has just begun to look at it.
    for (auto kind : {Input::Event::Down, Input::Event::Up}) Input::Post({.kind = kind, .isArrival = true});
    Wait(1);
    EXPECT_TRUE(toasts->ToastVisible());
    Tap("HomeTab");
    Until([&] { return !toasts->ToastVisible(); });

    // Once seen, the toast doesn't come back.
    Pass(61);
    Service<ITriggerService>()->CheckTrigger(Triggers::EnterHomeLobby);
    Pass(12);
    EXPECT_FALSE(toasts->ToastVisible());

    push(9002);
    Service<INavigationService>()->Navigate(NavigationViews::POPUP_MATCH_HISTORY);
    Wait(2);
    EXPECT_FALSE(toasts->ToastVisible());  // the toast would cover the page's title
}

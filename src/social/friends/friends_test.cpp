// Tests how players find people, make friends and play with them, with the real game server.
#include "app/games/api/favorites.h"
#include "app/games/api/start_games_popup.h"
#include "app/lobby/testing.h"
#include "engine/hand.h"
#include "engine/label.h"
#include "engine/node.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/observable_list.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/popups_service.h"
#include "match/board/testing.h"
#include "match/summary/match_history.h"
#include "metagame/api/player_service.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/clock.h"
#include "platform/games/api/game_events.h"
#include "platform/games/game_queries.h"
#include "platform/network/api/network_health_service.h"
#include "platform/network/network_service.h"
#include "platform/services/user_service.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/turn_actions.h"
#include "server/core/testing.h"
#include "social/api/contacts.h"
#include "social/api/records/players.h"
#include "social/api/search_player_model.h"
#include "social/api/social_player_service.h"
#include "social/chat/chat_room_service.h"

using namespace Lexaro;

namespace {

// A player on another device.
struct Person : Server::Testing::Player {
    // Uses the base URL of the client's network service, so that both talk to the same server. The
    // tests create a Person after StartAtHome.
    explicit Person(const Text& name) : Player(Service<NetworkService>()->BaseUrl, name) {
        Send(Kindrel::HttpMethod::Post, "device/open");
    }
    // Sends a turn with a single action in this person's name. The user id inside the action can
    // be somebody else's, as in Resign. A failed assertion here leaves only this function, and the
    // test goes on.
    template <class Action>
    void PostAction(const GameDetailDto& game, int userId) const {
        ProcessEventsRequest turn;
        turn.Actions.emplace_back(Make<Action>())->UserId = userId;
        ASSERT_FALSE(Failure(Kindrel::HttpMethod::Post, "hxgame/" + game.GameId.Str(), Server::Pack(turn)));
    }
    // The action carries the id of the winner, who is the player on this device.
    void Resign(const GameDetailDto& game) const { PostAction<ResignAction>(game, OwnUserId()); }
};

struct Friends : LobbyTest {
    Service<IPopupsService> popups;

    // The names on the cards in the list, from top to bottom.
    static std::string NamesIn(std::string_view list) {
        std::string names;
        for (Node* row : Hand::Find(list).Children()) {
            // A row is either a card itself or contains one. Rows without a card, and cards that
            // are switched off, add no name.
            Node* card = row->name == "InviteCard" ? row : row->Find("InviteCard");
            if (card && card->ActiveSelf()) {
                names += Concat(names.empty() ? "" : " ", card->Find("Name")->Get<Label>()->text->View());
            }
        }
        return names;
    }
    void AwaitNames(std::string_view list, std::string_view names, Where where = Where::current()) {
        // The names must match completely and in order, separated by single spaces, so an
        // additional card or another order keeps the wait going.
        WaitUntil([&] { return IsShown(list) && NamesIn(list) == names; }, 5, where);
    }
    void Befriend(int userId) {
        Service<ILexaroPlayerService> players;
        // The count is read before the request, and the wait is for a higher one. So this can be
        // called several times in a test, but each time with somebody who isn't a friend yet.
        const int friendCount = Service<ISocialPlayerService>()->GetFavoritesCount();
        players->FavoritePlayer(players->GetPlayer(userId), true);
        WaitUntil([&] { return Service<ISocialPlayerService>()->GetFavoritesCount() > friendCount; });
    }
};

}

TEST_F(Friends, APlayerCanBeFoundAddedAndChallenged) {
    StartAtHome();
    Person ben("Benedikt");
    Person shy("Benno");
    PrivacyRequest privacy;
    // Benno's name also begins with "Ben", but he hides from suggestions. The search for "BEN"
    // below must therefore find Benedikt alone.
    privacy.HideFromSurfacedMatchs = true;
    ASSERT_FALSE(shy.Failure(Kindrel::HttpMethod::Put, "me/privacy", Server::Pack(privacy)));

    // Cleo exists only in this model. Her offer refers to Benedikt by his user id, given as text,
    // and the client has to find out the name for it.
    SearchPlayerDataModel cleo(Make<LexaroPlayerModel>(1, "Cleo"));
    cleo.MatchReason = MatchReason::FRIEND_OF_FRIEND;
    cleo.MatchReasonRefValue = Concat(ben.userId);
    // This must come before the wait: the text is empty at first, and is filled in once the name
    // is known.
    EXPECT_EQ(DescribeOffer(cleo), "") << "The client doesn't know Benedikt's name yet";
    WaitUntil([&] { return DescribeOffer(cleo) == "A friend of Benedikt"; });

    Tap("FriendsTab");
    AwaitNode("Content/Friends/Nothing");
    WaitUntilStill();
    Tap("Find");
    // People come before computer players.
    WaitUntil([] { return IsShown("Others") && NamesIn("Others").starts_with("Benedikt"); }, 5);
    WaitUntilStill();

    // The player blocks somebody on a profile. The client asks for a new list, but the answer gets lost.
    Service<ChatRoomService> chat;
    ControlServer("route=me/friends/multiple&faults=garbage");
    chat->SetUserBlocked(13, true);
    Wait(1);
    // The lost answer must not bring up another popup over the search.
    EXPECT_EQ(popups->CurrentPopupName(), "HomeLobbyUserSearch");

    Hand::Type("xyz");
    AwaitNode("Hits/Content/Nothing");
    WaitUntilStill();
    // Three presses delete exactly the three letters of "xyz".
    for (int i = 0; i < 3; ++i) Hand::Press(Key::Backspace);
    // The space in front and the capitals check that the search ignores both.
    Hand::Type(" BEN");
    AwaitNames("Others", "Benedikt");
    // The hits must follow blocking and unblocking by themselves, as nothing is typed in between.
    chat->SetUserBlocked(ben.userId, true);
    AwaitNode("Hits/Content/Nothing");
    chat->SetUserBlocked(ben.userId, false);
    AwaitNames("Others", "Benedikt");
    Tap("Others/InviteCard/Star");
    WaitUntil([] { return Service<ISocialPlayerService>()->GetFavoritesCount() == 1; });
    WaitUntilStill();
    // The star on the card has made the friendship. A tap on the card itself opens the profile.
    Tap("Others/InviteCard");
    AwaitPopup("ScorePopupContent");  // Benedikt's profile
    Hand::Press(Key::Back);
    Tap("Page/PageHeader/Back");

    Tap("FriendsTab");
    AwaitNames("Content/Friends", "Benedikt");
    Tap("InviteCard/Play");
    AwaitMatchOpening();
    // Benedikt's own list shows what has reached the server: a single game, the same one that is
    // open on the board here.
    const auto bensGames = ben.Post<HarbixGamesListResponse>("hxgame/list", LexaroGameListRequest())->Games;
    ASSERT_EQ(bensGames.size(), 1u);
    EXPECT_EQ(bensGames[0]->GameId, board->gameId);
    EXPECT_EQ(bensGames[0]->StartContext, StartContext::FriendsPageModule);
}

TEST_F(Friends, AnInvitationShowsACardAndCanBeAccepted) {
    StartAtHome();
    Person ben("Bert");
    LexaroGameCreateRequest request;
    request.GameMode = Lexaro::GameMode::MODERN;
    request.SetOpponentUserId(OwnUserId());
    auto game = ben.Post<GameDetailDto>("hxgame", request);
    // Bert passes his first turn, so the game is now waiting for the player on this device.
    ben.PostAction<PassTurnAction>(*game, ben.userId);

    // Ben can remind the player after an hour.
    const std::string route = "hxgame/" + game->GameId.Str();
    // The reply to the reminder itself is ignored. What counts is whether the game, read again
    // from the server, has a date for it. Once that date is set, this stays true, so the refused
    // attempt must come first.
    auto tryToNudge = [&] {
        ben.Send(Kindrel::HttpMethod::Get, route + "/nudge");
        return ben.Get<GameDetailDto>(route)->Player(ben.userId)->LastNudgeDate.has_value();
    };
    EXPECT_FALSE(tryToNudge());
    // Sets the server's clock to 61 minutes after the current server time, so 12:00:00 becomes
    // 13:01:00. The format writes no time zone, so the Z for UTC is appended.
    ControlServer(
        "clock=" + Clock::Instance()->ServerTime().AddMinutes(61).Format("yyyy-MM-ddTHH:mm:ss") + "Z");
    EXPECT_TRUE(tryToNudge());

    // The game was made and changed directly on the server, so the client has to fetch it.
    games->Refresh();
    AwaitNode("Game/Nudged");
    Tap("PvpCard");
    AwaitNode("Buttons/Decline");
    Tap("Buttons/Play");
    AwaitMatchOpening();
    // Accepting must open Bert's game, not start another one.
    EXPECT_EQ(board->gameId, game->GameId);
}

TEST_F(Friends, AWaitingPlayerCanSendAReminderAfterAnHour) {
    StartAtHome();
    const Person ben("Bert");
    const auto game = NewGame(ben.userId);
    auto turn = Make<ProcessEventsRequest>();
    turn->Actions.emplace_back(Make<PassTurnAction>())->UserId = OwnUserId();
    // Passing gives Bert the turn, so that the player is the one who waits.
    games->PlayTurnNow(game, turn, nullptr);
    // Gives the pass time to reach the server before the clock moves on.
    Wait(1);
    Skip(TimeSpan::FromMinutes(61));
    games->Refresh();

    Tap("Turn/Nudge");
    // Asks the server through Bert's device, so a reminder that is only noted in the client isn't
    // enough.
    WaitUntil([&] {
        return ben.Get<GameDetailDto>("hxgame/" + game->GameId.Str())
            ->Player(ben.userId)
            ->LastNudgeDate.has_value();
    });
    EXPECT_FALSE(IsShown("Turn/Nudge")) << "The player has just reminded Bert";
}

TEST_F(Friends, TheListIsSortedLoadedInPagesAndEditable) {
    // Five friends at two per request need three requests, for 2, 2 and 1 of them. The setting is
    // made before the start, so that the client begins with it.
    clientSettings["master-list-max-friends-at-time"] = "2";
    StartAtHome();
    Person ada("Alma");
    for (int userId : {ada.userId, 11, 12, 13, 14}) Befriend(userId);

    Tap("NewGame");
    Tap("Tools/Friends");
    AwaitNames("Content/Friends", "Alma Amina Henrik Sofia Tobias");
    WaitUntilStill();
    // User 12 is Amina. She leaves the list only after the tap on Remove.
    ToggleFavorite(Service<ILexaroPlayerService>()->GetPlayer(12));
    WaitUntilStill();
    Tap("Content/Remove");
    AwaitNames("Content/Friends", "Alma Henrik Sofia Tobias");
    // People come before computer players, who are always online.
    Tap("ByActivity");
    AwaitNames("Content/Friends", "Alma Henrik Sofia Tobias");
}

TEST_F(Friends, PastGamesAreListedOnceAndAllowARematch) {
    StartAtHome();
    Person ben("Bert");
    std::vector<Ref<MatchHistoryItemModel>> history;
    // Keeps the latest list that the client has raised. The handler writes to a local variable, so
    // the connection must not outlive the test.
    auto historyConnection =
        DomainEvents::RegisterDomainEventHandler<MatchHistoryEvent>([&](auto& e) { history = e.Matches; });
    auto openHistory = [&](std::string_view expectedNode) {
        // Closing everything first makes each call a new visit, which has to load or show the list
        // again.
        popups->DestroyAllPopups();
        Frame();
        navigation->Navigate(NavigationViews::POPUP_MATCH_HISTORY);
        AwaitNode(expectedNode);
    };
    auto winMatch = [&] {
        // Bert resigns directly on the server, so the event that tells the client about the end is
        // raised by hand.
        ben.Resign(*NewGame(ben.userId));
        GameCompletedDomainEvent::Raise(OwnUserId(), ben.userId);
    };

    // If the list can't be loaded, the player is told, and sees it at the next visit.
    ControlServer("route=hxgame/history&faults=garbage");
    openHistory("Games/Content/Failed");
    // The second visit shows an empty list instead of the failure, as no match has been finished
    // yet.
    openHistory("Games/Content/Nothing");
    WaitUntilStill();
    // This game stays unfinished and must not count as history: after the first win, the list has
    // to hold one match, not two.
    NewGame(12);
    for (size_t matches = 1; matches <= 2; ++matches) {
        winMatch();
        openHistory("Rows");
        WaitUntil([&] { return history.size() == matches; }, 5);
    }
    auto isMatchShown = [] {
        // The date in the middle varies, so only the beginning and the end are compared. The score
        // is 0-0 because Bert resigns before anybody has played.
        return IsShown("Row/Again") && TextOf("Row").starts_with("B | Bert | on ") &&
            TextOf("Row").ends_with("Canceled | 0-0");
    };
    WaitUntil(isMatchShown, 5);
    WaitUntilStill();

    // After a restart, the client still has the list, although the server's answer gets lost.
    historyConnection = {};
    Quit();
    StartAtHome();
    ControlServer("route=hxgame/history&faults=garbage");
    navigation->Navigate(NavigationViews::LOBBY_STORE);
    Wait(1);
    openHistory("Rows");
    Service<ChatRoomService> chat;
    // While Bert is blocked, the rematch must end in a message and not in a game.
    chat->SetUserBlocked(ben.userId, true);
    Wait(1);
    Tap("Row/Again");
    AwaitNode("MessagePopupContentPopup");
    WaitUntilStill();
    EXPECT_EQ(TextOf("Message"), "You have blocked this player.");
    Hand::Press(Key::Back);
    chat->SetUserBlocked(ben.userId, false);
    Wait(1);
    Tap("Row/Again");
    AwaitNode("VS");
    Hand::Press(Key::Back);
    // The rematch is called off here. Its screen has to be gone before the row can be tapped
    // again.
    WaitUntil([] { return !IsShown("VS"); });
    Wait(1);

    // Back in the list, the player can choose the rematch again.
    Tap("Row/Again");
    AwaitMatchOpening();
    // The context shows that the game was started from the history and not from another list.
    EXPECT_EQ(games->GetGameById(board->gameId)->StartContext, StartContext::RematchList);
    EXPECT_TRUE(games->GetGameById(board->gameId)->Player(ben.userId));
}

TEST_F(Friends, TheSettingsDecideThePagesSections) {
    clientSettings["start-game-flow-show-menu"] = "false";
    // The sections are listed out of order on purpose. By Order, they are ONLINE_NOW (1), SOLO (5)
    // and RECOMMENDED (2). QUICK_MATCH (4) is inactive, and the other types are missing.
    clientSettings["friends-module-client-config-multiplayer"] = R"({"GameModules": [
        {"GameModuleType": 2, "IsActive": true, "Order": 3, "Cap": 2}, {"GameModuleType": 5, "IsActive": true, "Order": 2},
        {"GameModuleType": 1, "IsActive": true, "Order": 1, "Cap": 5}, {"GameModuleType": 4, "IsActive": false, "Order": 4}]})";
    StartAtHome();
    auto sections = [] {
        // Gives an empty text while the sections are hidden, so the conditions below are simply
        // not met yet.
        return IsShown("Choices/Content/Sections") ? TextOf("Choices/Content/Sections") : "";
    };
    Tap("NewGame");
    AwaitNode("Content/Hint");
    auto hasRecommendations = [&] {
        // Without friends, nobody fills ONLINE NOW. It is left out although it has the lowest
        // order, and Practice comes first.
        return sections().starts_with("Practice | ") && sections().find("RECOMMENDED") != std::string::npos;
    };
    WaitUntil(hasRecommendations, 3);
    // QUICK_MATCH is switched off in the setting above, so no random opponent may be offered.
    EXPECT_EQ(sections().find("Random"), std::string::npos);
    EXPECT_FALSE(IsShown("Tools/All"));
    WaitUntilStill();

    // User 14 is Sofia. As a friend who is online, she brings up the section that was left out
    // before.
    Befriend(14);
    auto hasFriendAtTheTop = [&] {
        return sections().starts_with("ONLINE NOW | ") &&
            sections().find("Sofia") < sections().find("Practice");
    };
    WaitUntil(hasFriendAtTheTop, 3);
    WaitUntilStill();
    // The first and the last place are the same only if the name occurs once. The wait above has
    // made sure that it occurs at all.
    EXPECT_EQ(sections().find("Sofia"), sections().rfind("Sofia")) << "A friend isn't recommended, too";
    EXPECT_FALSE(IsShown("Content/Hint"));
    Tap("Tools/All");
    AwaitNames("Content/Friends", "Sofia");
}

TEST_F(Friends, ANewFriendIsAnnouncedOnce) {
    StartAtHome();
    Person ben("Bert");
    Befriend(ben.userId);
    // Two friends are added, but only one is expected in the announcement: becoming a friend
    // doesn't make a player new. Bert's account has just been created.
    Befriend(12);
    std::vector<int> announced;
    auto connection = DomainEvents::RegisterDomainEventHandler<FetchNewAndReturnedFriendsEvent>(
        [&](auto& e) { announced.push_back(e.NewAndReturnedFriendsNumber); });
    const DateTime now = Clock::Instance()->ServerTime();
    // The player returns to the game, which last looked for new friends at this time.
    auto comeBack = [&](DateTime lastCheck) {
        // The date goes under the key that FriendsPageService reads, and the event then stands for
        // resuming the app. The wait leaves time for the server's answer.
        PlayerPrefsProxy::PutDateTime(PlayerKey("LastDateForCheckNewAndReturnedFriends"), lastCheck);
        ApplicationPauseEvent::Raise(false);
        Wait(1);
    };
    // The last check was saved while the clock was ahead.
    comeBack(now.AddDays(9));
    // The service replaces the future date with the server's time, which has moved on a little
    // since it was read here. So the test allows a day instead of asking for an exact match.
    EXPECT_LT(
        PlayerPrefsProxy::GetDateTime(PlayerKey("LastDateForCheckNewAndReturnedFriends"), DateTime::Max()),
        now.AddDays(1));

    // Bert has joined since the last check.
    comeBack(now.AddMinutes(-10));
    // This covers both visits. The first one only corrected the date and must not have announced
    // anybody.
    EXPECT_EQ(announced, std::vector{1});
    WaitUntilStill();

    // At the next visit, Bert isn't announced again.
    ApplicationPauseEvent::Raise(false);
    Wait(1);
    EXPECT_EQ(announced, std::vector{1});
}

TEST_F(Friends, SeveralGamesStartAtOnceAndTheFirstOpens) {
    // Stands in for the real analytics and keeps the last report as text, the number of games
    // followed by their positions.
    struct RecordingAnalytics : IOnboardingAnalyticsController {
        Text acceptedGames;
        void TrackStartGamesPopupAccept(int count, const Text& positions) override {
            acceptedGames = Concat(count, ' ', positions);
        }
    };
    auto opponentIds = [&] {
        std::set<int> ids;
        // In the games started here, the opponent is the second player. A set drops repeated
        // opponents, so its size tells whether they all differ.
        for (auto& game : games->Games()) ids.insert(game->Players[1]->UserId);
        return ids;
    };
    StartAtHome();
    auto analytics = Make<RecordingAnalytics>();
    auto config = Make<PlayMultiFriendsPopupConfig>();
    config->OnboardingAnalyticsController = analytics;
    popups->OpenPopup(config);
    WaitUntil([] { return IsShown("Begin") && TextOf("Begin") == "Play (3)"; }, 3);
    WaitUntilStill();
    // All three choices are selected at first. This tap deselects the first one and leaves two.
    Tap("Content/Choice");
    Tap("Begin");
    // The games and the opening of the board finish independently, so the wait is for both.
    WaitUntil([&] { return bool(board->reportOpened) && games->Games().size() == 2; }, 10);
    // Positions count from 0. The choice at 0 was deselected, which leaves 1 and 2.
    EXPECT_EQ(analytics->acceptedGames, R"(2 {"selected_games_position":1,2})");
    // The player has deselected the match of the day. The others are the opponents nearest in level.
    EXPECT_EQ(opponentIds(), (std::set{16, 41}));
    EXPECT_TRUE(games->GetGameById(board->gameId)->Player(16));
    // The test itself reports that the board has opened. The next navigation has to wait until the
    // service is no longer busy.
    board->reportOpened(true);
    WaitUntil([&] { return !navigation->IsBusy(); });
    navigation->Navigate(NavigationViews::LOBBY_HOME);
    Wait(1);

    popups->OpenPopup(Make<DynamicGamePopupConfig>("PlayAFriendPopupContent", "popups/social.ab"));
    WaitUntilStill();
    Tap("PlayAll");
    // Three more games join the two from before. With five different opponents, nobody is
    // challenged twice.
    WaitUntil([&] { return games->Games().size() == 5; }, 10);
    EXPECT_EQ(opponentIds().size(), 5u);
}

TEST(MatchOfTheDay, IsOfferedUntilItBeginsAndAgainIfCancelled) {
    RunningMatch game;
    game.Start();
    game.AwaitNode("MotdCard");
    game.ScrollTo("Home/Games", "MotdCard");
    game.Tap("MotdCard");
    game.WaitUntil([] { return RunningMatch::IsOnBoard(); });
    game.Wait(1);
    Service<INavigationService>()->Navigate(NavigationViews::LOBBY_HOME);
    game.AwaitNode("PvpCard");
    // Once the match has begun, it is shown as an ordinary game, and the offer must be gone.
    EXPECT_FALSE(game.IsShown("MotdCard"));

    game.EnterGame(Service<IGameDataService>()->Games().at(0)->GameId);
    game.GiveUp();
    Service<INavigationService>()->Navigate(NavigationViews::LOBBY_HOME);
    // Giving up right after the start cancels the match, so the offer has to come back.
    game.AwaitNode("MotdCard");
    // Only the event is raised, and the connection itself stays. The wait gives the lobby time to
    // react before the card is checked.
    NetworkHealthEvent::Raise(NetworkHealthStatus::DISCONNECTED);
    game.Wait(1);
    EXPECT_TRUE(game.IsShown("MotdCard")) << "The card stays without a connection";
}

TEST(PlayerRows, AreSortedByFriendshipActivityAndName) {
    ObservableList<Ref<SearchPlayerDataModel>> rows;
    auto add = [&](const char* name, LexaroPlayerFlags flags, int minute) {
        // The number of rows so far makes each id different: 100 for bea, 101 for Ann, and so on.
        auto player = Make<LexaroPlayerModel>(100 + rows.Count(), name);
        player->Flags = flags;
        // Minutes are counted from the same starting date, so a higher number means that the
        // player was seen more recently.
        player->LastSeen = DateTime().AddMinutes(minute);
        // Nothing in the test sorts the rows, so the list has to put them in order itself.
        rows.Add(Make<SearchPlayerDataModel>(player));
    };
    add("bea", {}, 5);
    add("Ann", {}, 5);
    add("Late", {}, 9);
    add("Friend", LexaroPlayerFlags::FB_FRIEND, 8);
    add("Star", LexaroPlayerFlags::FAVORITE, 1);
    std::string names;
    for (auto row : rows) names += row->Player->DisplayName().Str() + " ";
    // Star is a favorite and comes first, although last seen at minute 1. Friend (8) comes before
    // Late (9) because friendship counts more than activity. Ann and bea are equal at 5, so the
    // name decides, although bea was added first.
    EXPECT_EQ(names, "Star Friend Late Ann bea ");
}

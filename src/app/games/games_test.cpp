// Takes the player from the lobby's cards into games, with the whole client and the real game server.
#include "app/games/api/game_card_service.h"
#include "app/games/api/live_popups.h"
#include "app/games/api/question_popups.h"
#include "app/lobby/testing.h"
#include "app/startup/missing_phone_services.h"
#include "engine/hand.h"
#include "engine/http.h"
#include "engine/image.h"
#include "engine/node.h"
#include "framework/mvvm/client_events.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/toast_service.h"
#include "framework/shell/timer_model.h"
#include "metagame/api/bot_service.h"
#include "metagame/api/player_model.h"
#include "metagame/api/profile_service.h"
#include "modes/api/live_pvp_service.h"
#include "modes/api/multiplayer_service.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/games/api/deep_link_service.h"
#include "platform/games/api/game_data_service.h"
#include "platform/games/api/game_events.h"
#include "platform/games/game_queries.h"
#include "rules/play/api/records/classic_parcels.h"
#include "sdk/analytics/api/event_data_service.h"
#include "social/api/contacts.h"
#include "social/api/records/profile.h"
#include "social/api/records/stat_keys.h"
#include "social/api/social_player_service.h"
#include "social/chat/chat_room_service.h"

using namespace Lexaro;
using Services = CommonServiceFactory;

namespace {

// Each test starts in the home lobby, because the constructor ends with StartAtHome. A test that
// opens a match taps its way to the versus screen, calls EnterMatch to finish the opening, and
// calls GoHome before it uses the lobby's cards again.
struct NewGames : LobbyTest {
    Service<IPopupsService> popups;

    NewGames() { StartAtHome(); }

    // Lets the match that is opening appear, and returns its game.
    Ref<GameDetailDto> EnterMatch(Where where = Where::current()) {
        // The board sets reportOpened when the match is ready to appear. The test then makes the
        // call itself, and only after that can the versus screen close, so the two waits must stay
        // in this order. `where` is passed on so that a timeout is reported for the calling test
        // and not for this helper.
        WaitUntil([&] { return bool(board->reportOpened); }, 10, where);
        board->reportOpened(true);
        WaitUntil([&] { return !popups->IsPopupOpen(); }, 2, where);
        return games->GetGameById(board->gameId);
    }
    void GoHome() {
        navigation->Navigate(NavigationViews::LOBBY_HOME);
        AwaitNode("NewGame");
    }
    // Announces this record of a game, as if the server had sent it. Returns the card that the lobby makes
    // for the game, or null.
    template <class Card>
    Ref<Card> AnnounceGame(const Ref<GameDetailDto>& game) {
        // The cards are read right after this call, without a frame in between, so the lobby has
        // to update its cached cards while the event is being raised.
        GamesUpdatedEvent::Raise(std::vector{game->GameId}, std::vector{game}, std::vector<int>());
        auto cards = Service<IGameCardService>()->GetCachedCards(GameCardContext::LOBBY);
        // Finding no card is an ordinary result: some tests expect it. A card of another class
        // than Card gives null as well.
        auto card = std::ranges::find(*cards, game->GameId, [](auto& card) { return card->Id; });
        return card == cards->end() ? nullptr : card->template As<Card>();
    }
    static Text StrengthOf(const Ref<GameDetailDto>& game) {
        // The strength lies in the classic parcel even if the game's mode is MODERN, as in the
        // first test.
        return GetParcelOrFail<ClassicLexaroDataParcel>(game->Data)->BotDifficultyKey;
    }
};

}

TEST_F(NewGames, APracticeGameCanBeContinuedOrReplaced) {
    // A wide window shows the top bar instead of the welcome text.
    EXPECT_NE(IsShown("Welcome"), IsShown("TopBar"));

    Tap("Practice");
    Tap("EASY");
    WaitUntil([] { return IsShown("VS") && TextOf("Opponent1/Words") == "Mira | Easy"; }, 1);
    auto easy = EnterMatch();
    EXPECT_EQ(StrengthOf(easy), "EASY");
    EXPECT_EQ(easy->GameMode, Lexaro::GameMode::MODERN);
    EXPECT_EQ(easy->GameCreateFunnel, "HomeLobby");

    GoHome();
    Frame();
    EXPECT_EQ(TextOf("PvpCard"), "Mira | Your turn | just now");
    auto countReports = [](const char* event) {
        return Service<IEventDataService>()->GetEventOccurences(event, DateTime::Min(), DateTime::Max());
    };
    EXPECT_EQ(countReports("game_card_practicebot"), 2) << "One for the card, one for the strength";
    EXPECT_EQ(countReports("game_card_pvp"), 1) << "The game's card has appeared";
    // Only one game is running here, in English. In the test with ten games there are two
    // languages, and the card does show one.
    EXPECT_FALSE(IsShown("PvpCard/Game/Language"));
    EXPECT_FALSE(IsShown("Welcome"));

    Service<ILexaroProfileService> profile;
    // German becomes the language of the next game while the running game stays in English, so the
    // two flags compared below must differ.
    profile->SetLanguages(GameLocale::German, {GameLocale::German});
    Tap("Practice");
    auto flagOn = [this](const char* node) { return AwaitNode(node).Get<Image>()->sprite->Get(); };
    EXPECT_NE(flagOn("EASY/Words/Running/Flag"), flagOn("Language/Flag"))
        << "The running game stays in English";
    profile->SetLanguages(GameLocale::English_US, {GameLocale::English_US});
    // The strength of the running game leads back to that game. A new game would have another id.
    Tap("EASY");
    EXPECT_EQ(EnterMatch()->GameId, easy->GameId);

    GoHome();
    // It doesn't matter that all practice bots are blocked: the player chooses a strength, not an opponent.
    for (auto& bot : Service<IBotService>()->GetManyBotsByIdentity(BotIdentity::PRACTICE)) {
        // All of the practice bots are blocked, so the outcome can't depend on which of them the
        // game assigns.
        Service<ChatRoomService>()->SetUserBlocked(bot->UserId, true);
    }
    Tap("Practice");
    Tap("MASTER");
    // A strength other than that of the running game brings up this question first, because the
    // old game has to end.
    AwaitNode("GiveUp");
    EXPECT_EQ(TextOf("Cost"), "It has hardly begun, so it won’t count as a loss.");
    Tap("GiveUp");  // a new practice game replaces the running one
    EXPECT_EQ(StrengthOf(EnterMatch()), "MASTER");
    EXPECT_EQ(games->Games().size(), 1u);
}

TEST_F(NewGames, TheVersusScreenOffersThePlayersLanguages) {
    Tap("NewGame");
    Tap("Options/Language");
    Tap("German");
    Tap("Choices/Content/Sections/Section/Cards/MatchMe");
    WaitUntilStill();
    // With two languages to choose from, the versus screen waits for Play. Opening it must not
    // create a game yet.
    EXPECT_TRUE(games->Games().empty());

    auto flags = AwaitNode("Choice/Languages").Children();
    // This is an ASSERT because the next line reads flags[1], which a shorter list doesn't have.
    ASSERT_EQ(flags.size(), 2u);
    EXPECT_TRUE(flags[1]->Find("Chosen")->ActiveInHierarchy());
    TapChild("Choice/Languages", 0);  // English
    Tap("Buttons/Play");

    auto game = EnterMatch();
    EXPECT_EQ(game->GameLocale(), GameLocale::English_US);
    EXPECT_EQ(game->StartContext, StartContext::Random);
    // The funnel tells where a game was started: NewGames for this popup, HomeLobby for the
    // practice card in the first test.
    EXPECT_EQ(game->GameCreateFunnel, "NewGames");

    // The language that was chosen on the versus screen counts for that match only.
    GoHome();
    Tap("Practice");
    const std::string language = TextOf("Language/Name");
    Tap("EASY");
    TapChild("Choice/Languages", 0);
    Hand::Press(Key::Back);
    // Back leads to the strengths again. The language's name is read only once they are there.
    AwaitNode("Strengths");
    EXPECT_EQ(TextOf("Language/Name"), language);
}

TEST_F(NewGames, AFoundOpponentStaysVisibleUntilAClick) {
    auto& ownStats = Service<ILexaroProfileService>()->Self()->Stats->UserStats;
    // The first average includes puzzles and adventures.
    ownStats.Set("Words.AverageScore", 12);
    // The two averages differ so that the text reveals which one was used: 12 would be the mixed
    // one.
    ownStats.Set(LexaroStats::GetQualifiedLexaroPvPStat("Words.AverageScore"), 20);

    Tap("MatchMe");
    WaitUntil([] { return IsShown("Opponent1/Face/Avatar"); });
    EXPECT_EQ(TextOf("Self/Words"), "You | 20 points a word")
        << "The versus screen shows the same average as the player's profile";

    // Without the click the match must not get ready to open, however long the opponent has been
    // visible. The wait gives a wrong automatic start time to show itself.
    Wait(1.5);
    EXPECT_FALSE(board->reportOpened);
    Tap("ReadOn");
    WaitUntil([&] { return bool(board->reportOpened); }, 0.5);
}

TEST_F(NewGames, LeavingTheVersusScreenCallsOffTheNewMatch) {
    auto findOpponent = [this] {
        Tap("MatchMe");
        WaitUntil([] { return IsShown("Opponent1/Face/Avatar"); });
        return games->Games().back()->GameId;
    };
    findOpponent();
    // Pausing and resuming closes the versus screen but keeps the game, unlike the Back key
    // further down.
    ApplicationPauseEvent::Raise(true);
    ApplicationPauseEvent::Raise(false);
    WaitUntil([this] { return !popups->IsPopupOpen(); });
    EXPECT_EQ(games->Games().size(), 1u) << "Whoever minimises the window doesn't refuse the match";

    const Text gameId = findOpponent();
    Hand::Press(Key::Back);
    WaitUntil([this] { return games->Games().size() == 1; });
    EXPECT_FALSE(games->GetGameById(gameId));

    // Stays empty until the server has answered, so the wait can tell a missing answer from a
    // status. The callback writes to this local variable, so the test must not end before the
    // answer.
    std::optional<GameStatus> statusOnServer;
    games->GetGameFromServer(gameId, [&](const auto& answer) { statusOnServer = answer->Data->Status; });
    WaitUntil([&] { return statusOnServer.has_value(); });
    // Back removes the game from the client's list, but the server keeps the record and marks it
    // as refused.
    EXPECT_EQ(statusOnServer, GameStatus::Rejected);
}

TEST_F(NewGames, AnEarlyClickOnTheVersusScreenCounts) {
    Tap("Practice");
    Tap("EASY");
    WaitUntil([] { return IsShown("Opponent1/Words") && TextOf("Opponent1/Words") == "Mira | Easy"; });

    // The player taps before the server has created the game.
    Connection hold = HoldRequests();
    AwaitNode("ReadOn");
    Hand::Tap("ReadOn");

    // The loop below runs frames of length 0 until no request is open. So the limit of the last
    // wait covers only what happens after the server's answer, and the early tap must have been
    // remembered by then.
    hold.End();
    while (!Http::IsIdle()) Frame(0);
    WaitUntil([&] { return bool(board->reportOpened); }, 1);
}

TEST_F(NewGames, ALinkWithoutAGameAsksBeforeFindingAStranger) {
    Service<IDeepLinkService>()->GenerateDeepLink("GAME/RECENT_MY_TURN");
    AwaitNode("Buttons/Play");
    // That no search starts by itself can only be seen after giving it enough time to start.
    Wait(5);
    EXPECT_TRUE(games->Games().empty()) << "Only a tap starts the search";
    Tap("Buttons/Play");
    EnterMatch();
}

TEST_F(NewGames, TenRandomGamesHaveTenDifferentOpponents) {
    std::set<int> opponents;
    for (int i = 0; i < 10; ++i) {
        const GameLocale locale = i % 2 ? GameLocale::Spanish : GameLocale::English_US;
        // Even numbers give English games and odd ones Spanish games, five of each. Seat 0 is the
        // player's own, so seat 1 holds the opponent, and a repeated opponent would leave the set
        // smaller than 10.
        opponents.insert(CreateUnseenGame({-1}, locale)->Players[1]->UserId);
    }
    EXPECT_EQ(opponents.size(), 10u);
    EXPECT_TRUE(IsShown("PvpCard/Game/Language"));
    const auto cards = AwaitNode("PvpCard").Parent()->Children();
    // The parent can also hold inactive nodes, so only the active ones count as cards.
    EXPECT_EQ(std::ranges::count_if(cards, [](Node* card) { return card->ActiveSelf(); }), 10);
}

TEST_F(NewGames, AnInvitationCanBeAcceptedOrDeclined) {
    // The player doesn't play in Spanish. So the game first asks what to do.
    CreateUnseenGame({12}, GameLocale::Spanish);
    Tap("PvpCard");
    Tap("Buttons/Play");
    // Closing the question decides nothing: the versus screen is still there, and Play asks again.
    // Only Refuse turns the invitation down.
    Tap("Card/Close");
    Tap("Buttons/Play");
    Tap("Refuse");
    WaitUntil([&] { return games->Games().empty() && !popups->IsPopupOpen(); });
    EXPECT_FALSE(IsShown("PvpCard"));

    CreateUnseenGame({12, 13});
    Tap("MultiplayerCard");
    Tap("Buttons/Decline");
    WaitUntil([&] { return games->Games().empty() && !popups->IsPopupOpen(); });

    auto italian = CreateUnseenGame({13}, GameLocale::Italian);
    Tap("PvpCard");
    Tap("Buttons/Play");
    Tap("PlayAnyway");
    EXPECT_EQ(EnterMatch()->GameId, italian->GameId);
}

TEST_F(NewGames, AServerErrorIsReportedAndTheNextTryWorks) {
    auto expectFailure = [&] {
        Tap("MatchMe");
        WaitUntil([&] { return !IsShown("VS") && IsShown("Message"); }, 8);
        Wait(0.1);
        popups->DestroyAllPopups();
        Frame();
        // A versus screen that ends in an error must not leave the toasts paused, or later
        // messages would never appear.
        EXPECT_FALSE(Service<IToastService>()->Paused());
    };

    // Nothing takes this fault back before the next tap, which must succeed. So it may spoil only
    // the one try that expectFailure makes.
    ControlServer("route=hxgame&faults=garbage");
    expectFailure();
    Tap("MatchMe");
    EnterMatch();
    GoHome();

    RefuseRequests("hxgame");
    expectFailure();
    EXPECT_EQ(navigation->CurrentScene(), NavigationRoute::LOBBY);
}

TEST_F(NewGames, ACardSaysHowItsGameStands) {
    using enum GameCardState;
    using Game = GameDetailDto&;
    // One real game serves as the pattern. The cases change deep copies of it that only the client
    // gets to see, so they can't affect each other or the server.
    const auto newGame = CreateUnseenGame({12});
    const DateTime now = Clock::Instance()->ServerTime();
    auto ahead = [](Game game) {
        game.Players[0]->Score = 120;
        game.Players[1]->Score = 80;
    };
    auto opponentsTurn = [](Game game) { game.CurrentPlayerId = 12; };
    auto waiting = [&](Game game) {
        opponentsTurn(game);
        game.Players[1]->Score = 31;
    };
    // The opponent, user 12, has been due for 90 minutes, and a reminder has been allowed for 30.
    // Both dates lie in the past, so the card offers NUDGE instead of WAITING.
    auto overdue = [&](Game game) {
        opponentsTurn(game);
        game.LastTurnDate = now.AddMinutes(-90);
        game.NextNudgeDate = now.AddMinutes(-30);
    };
    // The same overdue game, but the player's own reminder went out 10 minutes ago, after the last
    // turn. So the card goes back to WAITING.
    auto reminded = [&](Game game) {
        overdue(game);
        game.Players[0]->LastNudgeDate = now.AddMinutes(-10);
    };
    // The player who has sent the invitation comes first.
    auto challenged = [](Game game) {
        game.Status = GameStatus::Requested;
        // After the reversal the opponent holds seat 0 and counts as the sender, which gives
        // CHALLENGE. The case "asking" has the same status without the reversal: there the player
        // is the sender, and the card says PLAY.
        std::ranges::reverse(game.Players);
    };
    auto won = [](Game game) { game.Status = GameStatus::Won; };
    // Differs from `won` only in the flag of the player's own seat. That flag alone turns RESULTS
    // into no card.
    auto seen = [&](Game game) {
        won(game);
        GetParcel<GameRulesDataParcel>(game.Data)->Players[0]->SeenGameResults = true;
    };
    auto givenUp = [](Game game) {
        game.Status = GameStatus::Resigned;
        game.ResigningPlayerId = OwnUserId();
    };

    // An empty `state` means that the lobby must not make a card for the game.
    struct {
        const char* name;
        std::function<void(Game)> change;
        std::optional<GameCardState> state;
    } cases[] = {
        {"ahead", ahead, PLAY},
        {"waiting", waiting, WAITING},
        {"overdue", overdue, NUDGE},
        {"reminded", reminded, WAITING},
        {"asking", [](Game game) { game.Status = GameStatus::Requested; }, PLAY},
        {"asked", challenged, CHALLENGE},
        {"suggested", [](Game game) { game.StartContext = StartContext::AutoInviteSuggestion; }, AUTO_INVITE},
        {"won", won, RESULTS},
        {"seen", seen, {}},
        {"given up at once", givenUp, {}},
        {"for a newer client", [](Game game) { game.Config->MinClientVersion = "9.0.0"; }, {}},
        {"no game against somebody", [](Game game) { game.GameMode = Lexaro::GameMode::GAUNTLET; }, {}},
    };
    for (auto& c : cases) {
        auto game = DeepCopy(newGame);
        // The case's name serves as the game's id, so AnnounceGame can't find the card of the
        // pattern or of an earlier case by mistake.
        game->GameId = c.name;
        c.change(*game);
        auto card = AnnounceGame<PvPGameCard>(game);
        EXPECT_EQ(card ? std::optional(card->GameState()) : std::nullopt, c.state) << c.name;
        if (card) EXPECT_EQ(card->Opponent->DisplayName(), "Amina") << c.name;
    }

    auto challenge = DeepCopy(newGame);
    challenge->Status = GameStatus::Requested;
    challenge->LastTurnDate = now.AddMinutes(-90);
    // This has to come before the next line: only after the reversal is seat 0 the opponent, whose
    // reminder the card should report.
    std::ranges::reverse(challenge->Players);
    challenge->Players[0]->LastNudgeDate = now;
    EXPECT_TRUE(AnnounceGame<PvPGameCard>(challenge)->HasNudge);
}

TEST_F(NewGames, AGroupCardListsOpponentsInTurnOrder) {
    auto game = DeepCopy(CreateUnseenGame({11, 12, 13}));
    // Gives 120 points to the player and 150, 120 and 90 to users 11, 12 and 13. Only 150 beats
    // the player, and the tie with user 12 costs no place, so the rank below is 2.
    for (size_t seat = 0; int score : {120, 150, 120, 90}) {
        game->Players[seat]->Score = score;
        ++seat;
    }
    // The list starts with whoever has the turn and goes round the seats, leaving out the player:
    // 12, 13, then 11. On the player's own turn it starts with the next seat, 11.
    for (auto [current, order] : {std::pair{12, std::vector{12, 13, 11}}, {OwnUserId(), {11, 12, 13}}}) {
        game->CurrentPlayerId = current;
        auto card = AnnounceGame<MultiplayerGameCard>(game);
        auto userId = [](auto& player) { return player->UserId; };
        EXPECT_TRUE(std::ranges::equal(card->OrganizedOpponents, order, {}, userId)) << current;
        EXPECT_EQ(card->SelfPlayerRank, 2);
    }

    Tap("MultiplayerCard");
    // The game was last announced with the order 11, 12, 13, so the third opponent is user 13.
    WaitUntil([] { return IsShown("Opponent3") && TextOf("Opponent3/Words").starts_with("Henrik"); }, 5);
}

TEST_F(NewGames, AProposedGroupGameStartsWithTheFoundPlayers) {
    // A matchmaker that the test controls. It answers at once with foundPlayers, which the test
    // extends while the popup is open.
    struct Matchmaker : IMultiplayerService {
        Players foundPlayers{Make<LexaroPlayerModel>(11, "Tobias")};
        bool IsMultiplayerEnabled() const override { return true; }
        bool IsMultiplayerVisible() const override { return true; }
        bool IsFriendsPageBigButtonVisible() const override { return false; }
        void OpenMultiplayerLobbyPopup(const ScreenNameAndCategory&, Players) override {}
        void PreselectPlayers(int, Answer<Players> answer) override { answer(foundPlayers); }
    };
    auto matchmaker = Make<Matchmaker>();
    Services::Register<IMultiplayerService>(matchmaker);
    popups->OpenPopup(Make<DynamicGamePopupConfig>("MultiplayerStartGamePopup", "popups/multiplayer.ab"));
    AwaitNode("Seat1");
    WaitUntil([] { return !IsShown("Seat2"); }, 1);

    // When another player is found, the popup gets another seat.
    matchmaker->foundPlayers.push_back(Make<LexaroPlayerModel>(12, "Amina"));
    // The event makes the popup ask for players again, so the list has to be extended before it is
    // raised.
    SocialPlayerCacheClearedEvent::Raise();
    Tap("Begin");

    auto game = EnterMatch();
    // The player and the two found users, 11 and 12.
    EXPECT_EQ(game->Players.size(), 3u);
    EXPECT_EQ(game->StartContext, StartContext::MainLobby);
    EXPECT_EQ(game->GameCreateFunnel, "MultiplayerPopup_StartMatch");
}

TEST_F(NewGames, PopupsRunTheirActionOnlyWhenAccepted) {
    int accepted = 0;
    Action<> count = [&] { ++accepted; };
    auto closed = [&] { return !popups->IsPopupOpen(); };
    popups->OpenPopup(Make<ForfeitPopupContent::Config>(count));
    // The question goes away without an answer, which must not count as accepting.
    GameRoundOverEvent::Raise();  // closes the question
    WaitUntil(closed, 1);
    EXPECT_EQ(accepted, 0);

    popups->OpenPopup(
        Make<LanguageUnavailablePopupContent::Config>(GameLocale::German, GameLocale::English_US, count));
    Tap("Card/Accept");
    WaitUntil(closed, 1);

    auto welcome = Make<WelcomeModePopup::Config>(WelcomeModePopup::WelcomeStates::MODERN_TO_CLASSIC);
    welcome->Buttons = {{"VERSUS_PLAY"_text, count}};
    popups->OpenPopup(welcome);
    Tap("Button0");
    WaitUntil(closed, 1);
    // One from the language popup and one from the welcome popup's button. The forfeit popup has
    // added nothing.
    EXPECT_EQ(accepted, 2);
}

TEST_F(NewGames, TheFacebookCardDisappearsOnceConnected) {
    struct Network : NoSocialNetwork {
        bool connected = false;
        bool IsAvailable() const override { return true; }
        bool IsConnected() const override { return connected; }
    };
    auto countCards = [](Text id) {
        const auto cards = Service<IGameCardService>()->GetCachedCards(GameCardContext::LOBBY);
        return std::ranges::count(*cards, id, [](auto& card) { return card->Id; });
    };
    EXPECT_EQ(countCards("FACEBOOK") + countCards("PUSH") + countCards("MATCH_HISTORY"), 0);

    auto network = Make<Network>();
    Services::Register<IFacebookService>(network);
    Service<IGameCardService>()->Refresh();
    EXPECT_EQ(countCards("FACEBOOK"), 1);

    network->connected = true;
    // Unlike above, no Refresh follows: the event alone must make the card service drop the card.
    FacebookAttachedEvent::Raise();
    EXPECT_EQ(countCards("FACEBOOK"), 0);
}

TEST_F(NewGames, ALiveMatchPopupReportsOnlyOneAnswer) {
    std::string answers;
    auto open = [&](LivePVPInfoType type, Ref<TimerModel> timer = nullptr) {
        auto config = Make<LivePVPGenericInfoPopupConfig>(type);
        config->Opponent = Make<LexaroPlayerModel>(12, "Amina");
        config->Timer = std::move(timer);
        config->AcceptButtonAction = [&] { answers += "accept "; };
        config->RejectButtonAction = [&] { answers += "reject "; };
        config->CloseButtonAction = [&] { answers += "close "; };
        popups->OpenPopup(config);
        Wait(0.5);
    };
    auto closed = [&] { return !popups->IsPopupOpen(); };
    auto timer = Make<TimerModel>(TimerModel::GetCurrentTime().AddMinutes(5));
    open(LivePVPInfoType::WAIT_BEFORE_LEAVING, timer);
    EXPECT_FALSE(IsShown("Card/Close"));
    // Moves the end of the timer from five minutes ahead to now, so that it runs out at once.
    timer->SetExpireTime(TimerModel::GetCurrentTime());
    WaitUntil(closed, 3);

    open(LivePVPInfoType::OPPONENT_REMATCH);
    EXPECT_EQ(TextOf("Message"), "Amina asks for a rematch.");
    Tap("Reject");
    // This closes such popups, too. But the player has answered already.
    Service<ILivePVPService>()->OnSessionStatusChanged.Raise();
    WaitUntil(closed, 1);

    open(LivePVPInfoType::OPPONENT_OFFLINE);
    popups->DestroyAllPopups();  // as when the player follows a link
    // The timer that ran out gives the first "close", the tap gives "reject", and destroying the
    // last popup gives the second "close". The session event after the tap adds nothing, as the
    // string would show by a further word.
    EXPECT_EQ(answers, "close reject close ");

    auto game = NewGame(12);
    popups->OpenPopup(Make<LivePVPOnlinePopupConfig>(Make<LexaroPlayerModel>(12, "Amina"), game));
    Tap("Card/Accept");
    EXPECT_EQ(EnterMatch()->GameId, game->GameId);
}

/*
 * Drives the navigation service in a started lobby and checks the answers, events and places that
 * follow. Callbacks and listeners write to one log string, so a single comparison checks both what
 * happened and in which order. A match opens in two steps: AwaitMatchOpening waits for the opening
 * to begin, and board->reportOpened gives the board's answer. Further tests cover where deep links
 * lead, how a new player starts, and how IJoinGameService creates games.
 */
#include "app/games/api/start_match.h"
#include "app/lobby/api/global_popup_manager.h"
#include "app/lobby/api/join_game_service.h"
#include "app/lobby/deep_links.h"
#include "app/lobby/game_entry.h"
#include "app/lobby/testing.h"
#include "education/api/onboarding_service.h"
#include "engine/device.h"
#include "engine/hand.h"
#include "engine/preferences.h"
#include "framework/shell/api/errors_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/teardown_service.h"
#include "framework/shell/api/toast_service.h"
#include "metagame/api/bot_service.h"
#include "platform/games/game_queries.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/turn_actions.h"
#include "social/api/social_card_model.h"

using namespace Lexaro;
using enum NavigationViews;

namespace {

// Places are written as route, view and id. The id of home is empty, hence the slash at the end.
constexpr auto HomePlace = "LOBBY/LOBBY_HOME/";

// Collects answers and events in log. ConsumeLog returns it and empties it, so each check covers
// what has happened since the one before.
struct Navigation : LobbyTest {
    std::string log;
    Connections listeners;

    // A callback that logs its answer, unless the test is over.
    Answer<bool> LogAnswer(const char* name) {
        // testLifetime is the last member, so it is destroyed before log and before the LobbyTest
        // base. An answer that comes during the shutdown finds the pointer empty and leaves log
        // alone.
        return [self = Weak<Tracked>(&testLifetime), this, name](bool success) {
            if (self) log += Concat(name, success, ' ');
        };
    }
    void LogNavigation() {
        // A change of scene logs "before", "switched" and the view, while a step within a scene
        // logs the view alone.
        listeners += DomainEvents::RegisterDomainEventHandler<BeforeSceneTransitionEvent>(
            [this](auto&) { log += "before "; });
        listeners += DomainEvents::RegisterDomainEventHandler<SceneTransitionEvent>(
            [this](auto&) { log += "switched "; });
        listeners += DomainEvents::RegisterDomainEventHandler<NavigationEvent>(
            [this](auto& e) { log += Concat(EnumName(e.View), ' '); });
    }
    void LogPopups(NavigationViews view) {
        // The handler writes the model to the log and opens nothing itself.
        Service<GlobalPopupManager>()->Add(view, [this](auto& nav, auto) { log += nav->ToString() + ' '; });
    }
    std::string ConsumeLog() { return std::exchange(log, ""); }

    // Ends with the test. LogAnswer's callbacks check whether it still exists.
    struct : Tracked {
    } testLifetime;
};

}

TEST(NavigationModel, EachMaxViewBelongsToTheNextRoute) {
    using R = NavigationRoute;
    // A MAX value is the exclusive end of its route and already belongs to the next one: POPUP_MAX
    // counts as native, and the value one below it is still a popup. The view NONE belongs to the
    // lobby, so InternalNavigate has to refuse it by its view, not by its route.
    const std::pair<NavigationViews, R> cases[] = {
        {NONE, R::LOBBY},
        {LOBBY_COLLECTIONS, R::LOBBY},
        {LOBBY_MAX, R::GAME},
        {GAME_MAX, R::POPUP},
        {NavigationViews(int(POPUP_MAX) - 1), R::POPUP},
        {POPUP_MAX, R::NATIVE},
        {NATIVE_MAX, R::NONE},
        {AUTH, R::NONE},
    };
    for (auto [view, route] : cases) {
        EXPECT_EQ(NavigationModel(view).Route, route) << EnumName(view);
    }
    // Links may name a popup by its number, as POPUP/3036 does below. Moving the enum values would
    // change where such links lead.
    EXPECT_EQ(int(POPUP_SELECT_AI_DIFFICULTY), 3036);
    EXPECT_EQ(NavigationModel(POPUP_MATCH_START, "42").GameId(), nullptr);
    // To Equals, an id that is left out differs from an empty one.
    EXPECT_FALSE(NavigationModel(LOBBY_HOME, "").Equals(NavigationModel(LOBBY_HOME)));
}

TEST_F(Navigation, LeadsToTheBoardAndBack) {
    StartAtHome();
    EXPECT_EQ(CurrentPlace(), HomePlace);
    auto first = NewGame();
    auto second = NewGame(11);
    LogNavigation();

    navigation->NavigateToGame(first, false, LogAnswer("first"));
    AwaitMatchOpening();
    // The first request is still waiting for the board, so this one is refused at once and the
    // first goes on.
    navigation->Navigate(LOBBY_HOME, "", LogAnswer("meanwhile"));
    EXPECT_TRUE(IsShown("NewGame"));
    board->reportOpened(true);
    // For a game the events come before the answer, because the request lasts until the board has
    // opened.
    EXPECT_EQ(ConsumeLog(), "before switched GAME_LEXARO meanwhileFalse firstTrue ");
    EXPECT_FALSE(IsShown("NewGame") || board->opensQuickly || navigation->IsBusy());
    EXPECT_EQ(navigation->CurrentScene(), NavigationRoute::GAME);

    navigation->NavigateToGame(second, false, LogAnswer("second"));
    AwaitMatchOpening();
    board->reportOpened(true);
    // Both places are games, so the scene doesn't switch and neither transition event appears.
    EXPECT_EQ(ConsumeLog(), "GAME_LEXARO secondTrue ");
    EXPECT_TRUE(board->opensQuickly);
    EXPECT_EQ(board->gameId, second->GameId);

    // No view has been saved, so BackNavigate leads to its default, LOBBY_HOME. Here the answer
    // comes between the two transition events.
    navigation->BackNavigate("", LogAnswer("back"));
    EXPECT_EQ(ConsumeLog(), "before backTrue switched LOBBY_HOME ");
    EXPECT_EQ(board->state, SceneStates::UNLOAD);
    EXPECT_TRUE(IsShown("NewGame"));
    EXPECT_EQ(navigation->Previous()->Id, second->GameId);
}

TEST_F(Navigation, FailuresLeadBackHome) {
    allowsExceptions = true;  // a plain match is opened as an arena's game
    StartAtHome();
    auto game = NewGame();
    // Waits for the answer, which has to be exactly one False, and checks that the lobby is shown
    // and that a new request would be accepted.
    auto expectFailureAtHome = [&](const char* reason) {
        WaitUntil([&] { return !log.empty(); });
        EXPECT_EQ(ConsumeLog(), "False ") << reason;
        EXPECT_EQ(CurrentPlace(), HomePlace) << reason;
        EXPECT_TRUE(IsShown("NewGame") && !navigation->IsBusy() && board->state != SceneStates::ENTER)
            << reason;
    };

    // The id is well formed but new, so the service asks the server, and fails because the game
    // still isn't in the list afterwards.
    navigation->Navigate(GAME_LEXARO, Guid::New().ToString(), LogAnswer(""));
    expectFailureAtHome("a game that the server doesn't know");
    // This kind isn't fetched. ChangePlace refuses it before the place changes.
    navigation->Navigate(GAME_GAUNTLET, "missing", LogAnswer(""));
    expectFailureAtHome("another kind of game that is not listed");
    // Here the game is listed, so the place does change, and OnGameEntered has to lead back home.
    navigation->Navigate(GAME_ARENA_RARADID, game->GameId, LogAnswer(""));
    expectFailureAtHome("a minigame without its scene");

    navigation->NavigateToGame(game, false, LogAnswer(""));
    AwaitMatchOpening();
    board->reportOpened(false);
    expectFailureAtHome("a board that refuses");

    navigation->NavigateToGame(game, false, LogAnswer(""));
    AwaitMatchOpening();
    // One long gap between frames must not use up the time allowed for the intro, so no answer is
    // expected yet.
    Skip(TimeSpan::FromDays(1));  // as if the computer had slept
    Frame();
    EXPECT_TRUE(log.empty());
    // Runs one step more than MaxIntroSeconds, so that the limit is passed.
    for (int i = 0; i <= GameEntry::MaxIntroSeconds; ++i) Frame(1);
    expectFailureAtHome("a board that never answers");
    board->reportOpened(true);  // the answer comes too late
    EXPECT_TRUE(IsShown("NewGame"));
}

TEST_F(Navigation, AnUnlistedGameIsFetchedBeforeItOpens) {
    StartAtHome();
    auto game = NewGame();
    // Empties the list, so that ChangePlace has to fetch the game. The turn saved below keeps
    // CanShowMatchTransition from leading to the versus screen instead.
    games->ClearGamesByGameMode(Lexaro::GameMode::MODERN);
    Service<ILexaroTurnService>()->SaveTurn(game->GameId, "0");  // as after the versus screen

    navigation->Navigate(GAME_LEXARO, game->GameId, LogAnswer(""));
    EXPECT_TRUE(navigation->IsBusy());
    AwaitMatchOpening();
    board->reportOpened(true);
    EXPECT_EQ(ConsumeLog(), "True ");
}

TEST_F(Navigation, AnUnseenGameOpensItsVersusScreenFirst) {
    StartAtHome();
    LogPopups(POPUP_MATCH_START);
    LogPopups(POPUP_QUIT_APPLICATION);
    auto game = CreateUnseenGame({PracticeBot});
    LogNavigation();

    navigation->NavigateToGame(game, false, LogAnswer(""));
    // ShowVersusScreen answers true before it asks for the popup. The listeners of LogNavigation
    // add nothing, because the place hasn't changed.
    EXPECT_EQ(ConsumeLog(), "True POPUP/POPUP_MATCH_START/" + game->GameId + " ");
    // The versus screen has not opened the match, so the player is still at home.
    Hand::Press(Key::Back);
    EXPECT_EQ(ConsumeLog(), "POPUP/POPUP_QUIT_APPLICATION/ ");
}

TEST_F(Navigation, AnExternalLinkStartsAMatchOnlyAfterATap) {
    StartAtHome();
    // The external link comes first, while there are no games. The second pass creates one, after
    // which the list would no longer be empty.
    for (bool isNative : {true, false}) {
        DeepLinkRoute link("NEW_GAME/11", isNative);
        EXPECT_TRUE(navigation->NavigateDeepLink(link));
        AwaitPopup("LexaroMatchStartPopupContent");
        // Long enough for the internal link to start its match without a tap. With the external
        // link the list must still be empty afterwards.
        Wait(6);
        EXPECT_EQ(games->Games().empty(), isNative);
        if (isNative) Hand::Press(Key::Back);
    }
}

TEST_F(Navigation, ClosingAVersusScreenReturnsToTheOpenBoard) {
    StartAtHome();
    auto open = NewGame(11);
    auto next = CreateUnseenGame({12});
    // The second pass can use next again, because closing its versus screen leaves the match
    // unseen.
    for (bool isNative : {false, true}) {
        DeepLinkRoute link(Concat("GAME/", open->GameId), isNative);
        EXPECT_TRUE(navigation->NavigateDeepLink(link));
        AwaitMatchOpening();
        board->reportOpened(true);
        Service<IToastService>()->SetPaused(true);  // as in the player's turn

        // The versus screen lies over the board, and the open game remains the current place.
        navigation->NavigateToGame(next, /*isRejoined=*/false, /*transition=*/nullptr);
        AwaitPopup("LexaroMatchStartPopupContent");
        WaitUntilStill();
        Hand::Press(Key::Back);
        AwaitNoPopup();
        // Closing the popup must not end the pause that was set before it opened.
        EXPECT_TRUE(Service<IToastService>()->Paused());
        EXPECT_EQ(CurrentPlace(), "GAME/GAME_LEXARO/" + open->GameId);
        // Back home, because in the next pass a link to the game that is already current would
        // make NavigateDeepLink return false.
        navigation->Navigate(LOBBY_HOME);
        WaitUntil([&] { return CurrentPlace() == HomePlace; });
    }
}

TEST_F(Navigation, ARestartWhileAGameOpensLeadsHome) {
    StartAtHome();
    navigation->NavigateToGame(NewGame(), false, LogAnswer(""));
    AwaitMatchOpening();
    Service<ITeardownService>()->Teardown("test", false);
    WaitUntil([&] { return CurrentPlace() == HomePlace; });
    // The interrupted request is answered once, with false, and the restarted service has to be
    // free for new requests.
    EXPECT_EQ(ConsumeLog(), "False ");
    EXPECT_TRUE(IsShown("NewGame") && !navigation->IsBusy());
}

TEST_F(Navigation, SettingsDecideWhetherNewPlayersStartInAMatch) {
    // With weights of 0 and 100 the second config is chosen, so in the first case its tutorial of
    // two turns applies. Settings that can't be carried out must lead to the lobby without a game.
    struct {
        const char* variants;
        bool startsInGame;
    } cases[] = {
        {R"({"Weights": [0, 100], "Configs": [{}, {"TutorialTurnsBeforeEnterLobby": 2}]})", true},
        // There is no second variant.
        {R"({"Weights": [0, 100], "Configs": [{"TutorialTurnsBeforeEnterLobby": 2}]})", false},
        // There is no such bot.
        {R"({"Weights": [100], "Configs": [{"TutorialTurnsBeforeEnterLobby": 2, "FirstChallengerBotId": 999999}]})",
            false},
    };
    for (auto& [variants, inGame] : cases) {
        clientSettings["ftue-flow-config-abtest"] = variants;
        // The popup's handler is added during the startup, because the first match is requested
        // before StartAtHome returns.
        listeners += DomainEvents::RegisterDomainEventHandler<StartupStateChangeEvent>([this](auto& e) {
            if (e.State == StartupState::NAVIGATION) LogPopups(POPUP_MATCH_START);
        });

        StartAtHome();
        EXPECT_EQ(ConsumeLog().starts_with("POPUP/POPUP_MATCH_START/"), inGame) << variants;
        EXPECT_EQ(games->Games().size(), size_t(inGame)) << variants;
        EXPECT_EQ(Service<ILexaroOnboardingService>()->IsPlayingOnboardingTurns(), inGame) << variants;
        if (inGame) {
            auto& turns = GetParcelOrFail<ClassicLexaroDataParcel>(games->Games()[0]->Data)->Actions;
            auto word = Make<PlayTilesAction>();
            word->UserId = OwnUserId();
            // Two actions by the player reach the TutorialTurnsBeforeEnterLobby of 2, so the
            // onboarding turns are over.
            turns = {word, word};
            EXPECT_FALSE(Service<ILexaroOnboardingService>()->IsPlayingOnboardingTurns());
            // Once over, these turns don't begin again, even if their game is gone.
            turns.clear();
            EXPECT_FALSE(Service<ILexaroOnboardingService>()->IsPlayingOnboardingTurns());
        }
        EXPECT_EQ(CurrentPlace(), HomePlace);
        Quit();
        // Removes what this pass has stored, so that the next one starts as a new player again.
        std::filesystem::remove_all(Device::DataFolder());
        Preferences::Shared().DeleteAll();
    }
}

TEST_F(Navigation, DeepLinksLeadToTheirScreens) {
    StartAtHome();
    // The game with 11 opens directly, while the unseen one with 12 leads to its versus screen
    // first.
    const Text old = NewGame(11)->GameId;
    const Text fresh = CreateUnseenGame({12})->GameId;
    // GAME takes a game id or an opponent. GAME/11 finds the running game with 11, but there is
    // none with 13, so a match with 13 is offered. A text such as abc becomes the opponent -1,
    // unless the link is native, in which case it is kept as a game id.
    struct {
        Text link, place;
        bool native = false;
    } cases[] = {
        {"home_lobby", HomePlace},
        {"SHOP_GEMS", "LOBBY/LOBBY_STORE/GemStore"},
        {"profile/77", "POPUP/POPUP_PROFILE/77"},
        {"POPUP/POPUP_INBOX", "POPUP/POPUP_INBOX/"},
        {"POPUP/3036", "POPUP/POPUP_SELECT_AI_DIFFICULTY/"},
        {"POPUP/HELP", "nowhere"},
        {"SETTINGS", "nowhere"},
        {"ABSOLUTE_URL/https%3A%2F%2Fexample.org", "NATIVE/URL/https://example.org"},
        {"ACCOUNT?s=key", "POPUP/POPUP_ACCOUNT_RECOVERY/key"},
        {"GAME", "nowhere"},
        {"GAME/" + old, "GAME/GAME_LEXARO/" + old},
        {"GAME/11", "GAME/GAME_LEXARO/" + old},
        {"GAME/" + fresh, "POPUP/POPUP_MATCH_START/" + fresh},
        {"GAME/13", "POPUP/POPUP_MATCH_START/13"},
        {"GAME/abc", "POPUP/POPUP_MATCH_START/-1"},
        {"GAME/abc", "GAME/GAME_LEXARO/abc", true},
        {"NEW_GAME/MATCH_ME", "POPUP/POPUP_MATCH_START/-1"},
        {"NEW_GAME/14", "POPUP/POPUP_MATCH_START/14"},
        {"NEWCHAT/13", "nowhere"},
    };
    for (auto& [text, place, native] : cases) {
        DeepLinkRoute link(text, native);
        auto nav = GetDeepLinkNavigation(link, true);
        EXPECT_EQ(nav ? nav->ToString() : "nowhere", place.Str()) << text;
    }

    DeepLinkRoute toPractice("NEW_GAME/practice");
    const Text practicePlace = GetDeepLinkNavigation(toPractice, true)->ToString();
    // The link may pick any of the practice bots, so the test asks whether the place fits one of
    // them.
    auto leadsTo = [&](auto& bot) {
        return practicePlace == Concat("POPUP/POPUP_MATCH_START/", bot->UserId);
    };
    const auto bots = Service<IBotService>()->GetManyBotsByIdentity(BotIdentity::PRACTICE);
    EXPECT_TRUE(std::ranges::any_of(bots, leadsTo)) << practicePlace;

    DeepLinkRoute toCurrentPlace("HOME_LOBBY");
    // The player is at home already, so the result is false.
    EXPECT_FALSE(navigation->NavigateDeepLink(toCurrentPlace));
    DeepLinkRoute toLatestGame("GAME/1");
    auto id = GetDeepLinkNavigation(toLatestGame, false)->Id;
    EXPECT_TRUE(id == old || id == fresh) << "1 stands for the latest game to play, not for player 1";
    // A game with 11 is running, so the link opens its board. In the table above, NEWCHAT/13 leads
    // nowhere.
    DeepLinkRoute toChat("NEWCHAT/11");
    EXPECT_TRUE(navigation->NavigateDeepLink(toChat));
    AwaitMatchOpening();
    EXPECT_EQ(board->gameId, old);

    NewGame(PracticeBot);
    DeepLinkRoute toAnother("NEW_GAME/practice");
    EXPECT_EQ(GetDeepLinkNavigation(toAnother, true)->ToString(), "POPUP/POPUP_SELECT_AI_DIFFICULTY/")
        << "A new practice game would replace the running one, so the player chooses first";
}

TEST_F(Navigation, ARequestCreatesOneGameOrReportsItsFailure) {
    StartAtHome();
    Service<IJoinGameService> join;
    auto logPracticeGame = [&] {
        // The id is empty as long as there is no practice game.
        join->GetPracticeBotGameId([&](int bot, auto& gameId, auto&) {
            EXPECT_EQ(bot, PracticeBot);
            log += gameId.Empty() ? "no practice, " : "practice, ";
        });
    };
    auto play = [&](int opponent) {
        SocialCardModel card;
        card.UserId = opponent;
        join->PlaySocial(
            card, [&] { log += "sent, "; },
            [&](Ref<GameDetailDto> game) { log += game ? "created, " : "refused, "; },
            GameLocale::English_US);
        // The log ends with "sent, " until the answer has added its own entry.
        WaitUntil([&] { return !log.ends_with("sent, "); });
    };
    listeners += DomainEvents::RegisterDomainEventHandler<ErrorDomainEvent>(
        [&](auto& e) { log += "error in " + e.FeatureRequested.Str(); });

    logPracticeGame();
    play(PracticeBot);
    logPracticeGame();
    // A refusal gives a null game, followed by an error event that names the mode that was asked
    // for.
    play(999999);
    EXPECT_EQ(ConsumeLog(), "no practice, sent, created, practice, sent, refused, error in MODERN");

    // The player repeats a request before the server has answered it. No second game is created.
    auto expectOneGame = [&](const std::function<void(IJoinGameService::OnCreate)>& request) {
        Ref<GameDetailDto> first, second;
        for (auto* game : {&first, &second}) {
            // The second request starts without waiting for the first. Both callbacks have to be
            // called, and with the same game.
            request([game](Ref<GameDetailDto> created) { *game = created; });
        }
        WaitUntil([&] { return first && second; });
        EXPECT_EQ(first->GameId, second->GameId);
    };
    expectOneGame([&](auto onCreate) {
        SocialCardModel card;
        card.UserId = PracticeBot;
        join->PlaySocial(card, nullptr, std::move(onCreate), GameLocale::English_US);
    });
    expectOneGame([&](auto onCreate) {
        auto group = Make<LexaroGameCreateRequest>();
        group->GameMode = Lexaro::GameMode::MODERN;
        LexaroGameCreateRequest::OpponentList strangers{
            Make<LexaroGameCreateOpponent>(), Make<LexaroGameCreateOpponent>()};
        // An id of -1 stands for an opponent who isn't named, as in the links to new matches
        // above.
        for (auto& stranger : strangers) stranger->OpponentUserId = -1;
        group->SetOpponents(strangers);
        join->PlayMultiplayer(group, std::move(onCreate));
    });
}

// Tests that the mode that the player chooses opens in front of every page, and not behind it.
#include <gtest/gtest.h>

#include "engine/hand.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "match/board/testing.h"
#include "metagame/api/records/dynamic_content.h"
#include "platform/foundation/domain_events.h"
#include "platform/games/api/deep_link_service.h"
#include "rules/play/api/records/game.h"

using namespace Lexaro;
using enum NavigationViews;

namespace {

// Drives a running client and looks at which page lies in front. GoogleTest builds a new fixture
// for each test, so both tests have to start the client and reach the level themselves.
struct WaysIn : testing::Test, RunningMatch {
    Service<INavigationService> navigation;
    Service<IPopupsService> popups;

    // The default argument is evaluated at the call, so a failure names the line of the test and
    // not one in here.
    void AwaitPage(std::string_view page, Where where = Where::current()) {
        WaitUntil([&] { return PageInFront() == page && !navigation->IsBusy(); }, 20, where);
        // The page has to stay in front after it has arrived. Another page that slides over it
        // within this pause makes the check below fail.
        Wait(0.6);
        EXPECT_EQ(PageInFront(), page) << "called at line " << where.line();
    }
    void GoHome() {
        navigation->Navigate(LOBBY_HOME);
        AwaitPage("LOBBY_HOME");
    }
};

}

TEST_F(WaysIn, NoPageCoversAModeThatThePlayerOpens) {
    settings["duel-module-config"] = R"({"TurnDuration": 30000, "TurnCount": 6})";
    Start();
    ReachLevel(12);
    CollectPrizes();
    // Created before the pages are opened, because the notification further down needs the id of
    // an existing game.
    const auto match = CreateGame();
    GoHome();

    // From "New game", the mode's own page opens in front, and then the board replaces both pages.
    struct {
        const char *card, *page, *play, *board;
    } modes[] = {
        {"DuelsCard", "Duels_MatchStartPopup", "Entry/Free/Play", "GAME_ARENA_DUELS"},
        {"GauntletCard", "GauntletLobbyPopup", "New/Free/Play", "GAME_GAUNTLET"},
    };
    // Each round taps "NewGame" first, so it has to end in the home lobby with its prizes
    // collected.
    for (auto& [card, page, play, board] : modes) {
        Tap("NewGame");
        AwaitPage("HomeLobbyNewGamePopup");
        Tap(Concat("Choices/Content/Sections/Section/Cards/", card));
        AwaitPage(page);
        Tap(play);
        AwaitPage(board);
        GoHome();
        CollectPrizes();
    }

    // From a page, the player goes elsewhere by navigation, an advert's button, a link within the client or a
    // desktop notification.
    auto navigate = [&] { navigation->Navigate(LOBBY_CHALLENGES); };
    auto pressAdvert = [] {
        DynamicLinkEvent advert;
        advert.Path = "EVENTS_LOBBY";
        DomainEvents::Raise(advert);
    };
    auto followLink = [] { Service<IDeepLinkService>()->GenerateDeepLink(TopLevelRoute::COIN_STORE); };
    auto clickNotification = [&] {
        const Text link = IDeepLinkService::FormatDeepLink(nullptr, TopLevelRoute::GAME, match->GameId);
        DomainEvents::Raise(DeepLinkActivatedDomainEvent{Make<DeepLinkRoute>(link, /*isNative=*/true)});
    };
    const std::pair<std::function<void()>, std::string_view> departures[] = {
        {navigate, "LOBBY_CHALLENGES"},
        {pressAdvert, "LOBBY_EVENTS"},
        {followLink, "LOBBY_STORE"},
        {clickNotification, "GAME_LEXARO"},
    };
    // Four departures from two pages make eight passes. Each goes home first, so that no pass
    // depends on where the one before ended.
    for (auto& [go, place] : departures) {
        for (auto page : {POPUP_INBOX, POPUP_MATCH_HISTORY}) {
            GoHome();
            navigation->Navigate(page);
            // The page must really be open before the player departs; otherwise nothing could
            // cover the destination and the pass would prove nothing.
            WaitUntil([&] { return popups->IsPopupOpen(); });
            Wait(0.5);
            go();
            AwaitPage(place);
        }
    }
}

TEST_F(WaysIn, ADesktopNotificationOpensItsModeInFront) {
    Start();
    ReachLevel(12);
    CollectPrizes();
    // The second value is a part of the page's name, not the whole: "Masters" fits any page in
    // front that contains it.
    const std::pair<TopLevelRoute, const char*> modes[] = {
        {TopLevelRoute::DUELS_LOBBY, "Duels_MatchStart"},
        {TopLevelRoute::ADVENTURES_LOBBY, "Welcome"},
        {TopLevelRoute::DAILY_PUZZLE, "DailyPuzzle"},
        {TopLevelRoute::EDUCATION_LOBBY, "EducationLobby"},
        {TopLevelRoute::EXERCISES, "Exercise"},
        {TopLevelRoute::SELECT_AI_DIFFICULTY, "SelectAIDifficulty"},
        {TopLevelRoute::GAME_TYPES_LOBBY, "LOBBY_ARENA"},
        {TopLevelRoute::SHOWDOWN_LOBBY, "Showdown"},
        {TopLevelRoute::MULTIPLAYER_MATCHMAKING_POPUP, "Multiplayer"},
        {TopLevelRoute::LEXARO_MASTERS, "Masters"},
        {TopLevelRoute::LEAGUES, "LeaguePopup"},
    };
    for (auto [route, mode] : modes) {
        GoHome();
        // The inbox is there to be in the way: a mode that opened below it would not be the page
        // in front.
        navigation->Navigate(POPUP_INBOX);
        WaitUntil([&] { return popups->IsPopupOpen(); });

        // Without a further argument the link consists of the route only. Marking it as native
        // makes it count as coming from outside the client.
        const Text link = IDeepLinkService::FormatDeepLink(nullptr, route);
        DomainEvents::Raise(DeepLinkActivatedDomainEvent{Make<DeepLinkRoute>(link, /*isNative=*/true)});
        WaitUntil([&] { return PageInFront().find(mode) != std::string::npos && !navigation->IsBusy(); });
        Wait(0.6);
        // A failed expectation doesn't end the test, so one run can report several modes that lie
        // below another page.
        EXPECT_NE(PageInFront().find(mode), std::string::npos) << mode << " lies below " << PageInFront();
        // Removes the inbox and the mode's own popups, so that they can't affect the next route's
        // result.
        popups->DestroyAllPopups();
    }
}

// Visits everything that the lobby leads to, in the whole client, and tries commands of the developers'
// console.
#include <gtest/gtest.h>

#include "app/games/api/question_popups.h"
#include "engine/display.h"
#include "engine/hand.h"
#include "framework/mvvm/game_console.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popup_config.h"
#include "framework/shell/api/popups_service.h"
#include "match/board/testing.h"
#include "metagame/api/level_up_service.h"
#include "platform/foundation/api/setting.h"
#include "platform/foundation/testing.h"

using namespace Lexaro;

namespace {

// Adds the steps that the tours share to a running client: waiting for a page, returning to the
// lobby, and visiting pages with the server's switches set.
struct LobbyTour : testing::Test, RunningMatch {
    Service<INavigationService> navigation;
    Service<IPopupsService> popups;

    // Runs after every test, including those that never enabled the console, so no test leaves it
    // on for the next one.
    ~LobbyTour() override {
        Quit();
        GameConsole::Disable();
    }

    // A page counts as reached only when it is in front and the navigation has finished. The
    // default for `where` is evaluated at the call, so it refers to the line of the test.
    // GoBackHome passes its own caller on for the same reason.
    void AwaitPage(std::string_view place, Where where = Where::current()) {
        WaitUntil([&] { return PageInFront() == place && !navigation->IsBusy(); }, 10, where);
        Wait(0.5);
    }
    void GoBackHome(Where where = Where::current()) {
        Hand::Press(Key::Back);
        AwaitPage("LOBBY_HOME", where);
    }
    // Turns all switches of the server's settings to `position`, except some. Then starts the game, opens
    // pages by their buttons, until a certain part of each page is there, and plays a word.
    void VisitWithSwitches(const char* position, const std::set<std::string_view>& exceptions,
        const std::vector<std::pair<const char*, const char*>>& buttonsAndParts) {
        for (auto* setting : SettingBase::All()) {
            // The cast gives null for settings of other types. Those keep their values, as the
            // exceptions do.
            const bool isSwitch = dynamic_cast<const Setting<bool>*>(setting);
            if (!isSwitch || exceptions.contains(setting->Key)) continue;
            settings[std::string(setting->Key)] = position;
        }
        Start();
        for (auto [button, part] : buttonsAndParts) {
            Tap(button);
            // Awaits a part instead of a page name, because the switches decide what a button
            // opens: NewGame leads to HomeLobbyNewGamePopupPopup with the switches on, but to
            // FriendsPagePopupPopup with them off.
            AwaitNode(part);
            Wait(0.5);
            GoBackHome();
        }
        EnterGame(CreateGame()->GameId);
        AwaitTurn();
        PlayAWord(/*skill=*/0.5);
    }
};

}

TEST_F(LobbyTour, EachButtonOpensAPageThatTheBackKeyCloses) {
    Start();
    // Listening begins after the start, so the check at the end covers only the errors of the tour
    // itself.
    Testing::HeardLog log;
    const std::pair<const char*, const char*> buttons[] = {
        {"StoreTab", "LOBBY_STORE"},
        {"QuestsTab", "LOBBY_CHALLENGES"},
        {"FriendsTab", "HomeLobbyFriendsList"},
        {"Header/Avatar", "ScorePopupContent"},
        {"SettingsButton", "ProfileOptionsPopupContent"},
        {"Header/CurrencyBar/MoreCoins", "LOBBY_STORE"},
        {"NewGame", "HomeLobbyNewGamePopup"},
    };
    for (auto [button, place] : buttons) {
        Tap(button);
        AwaitPage(place);
        GoBackHome();
    }
    // The last round of the loop has opened the page behind NewGame, so the burst on the button
    // must be gone by now.
    EXPECT_FALSE(IsShown("NewGame/Burst")) << "The player has seen that there is a new mode";

    Tap("EventsTab");
    Tap("EventCardDailyPuzzle");
    AwaitPage("DailyPuzzle_IntroScreen_PopupContent");
    Hand::Press(Key::Enter);
    AwaitPage("DailyPuzzlePopupContent");
    // One press must lead from the puzzle straight to the events page, not back to the intro that
    // came before it.
    Hand::Press(Key::Back);
    AwaitPage("LOBBY_EVENTS");
    GoBackHome();
    EXPECT_EQ(log.Messages(LogLevel::Error), std::vector<std::string>());
}

TEST_F(LobbyTour, TheServerCanSwitchEverythingOn) {
    // These would fill the log, or ask the player something first.
    VisitWithSwitches("true",
        {"logging-level-info", "terms-of-service-feature-enabled", "tutorials-enabled",
            "streamline-show-start-choice"},
        {{"StoreTab", "Shelves"}, {"EventsTab", "EventCardQuest"}, {"QuestsTab", "QuestCards"},
            {"FriendsTab", "HomeLobbyFriendsListPopup"}, {"NewGame", "HomeLobbyNewGamePopupPopup"}});
}

// Unlike the test above, this one visits ArenasTab instead of QuestsTab, and expects FriendsTab
// and NewGame to open the same popup.
TEST_F(LobbyTour, TheServerCanSwitchEverythingOff) {
    // The events page stays, but in its first layout.
    VisitWithSwitches("false", {"events-lobby-feature-enabled"},
        {{"StoreTab", "Shelves"}, {"EventsTab", "EventCardQuest"}, {"ArenasTab", "Rooms"},
            {"FriendsTab", "FriendsPagePopupPopup"}, {"NewGame", "FriendsPagePopupPopup"}});
}

TEST_F(LobbyTour, TheTopBarExistsOnlyWhileTheWindowIsWide) {
    Start();
    // The wait lets the layout follow the new size before a test reads positions or taps.
    auto resize = [this](int width, int height) {
        Display::OpenHidden(width, height);
        Wait(1);
    };
    auto makeNarrow = [&] { resize(549, 975); };
    auto makeWide = [&] { resize(1600, 900); };
    auto middlesOfParts = [] {
        std::vector<std::pair<float, float>> middles;
        for (auto* part : {"Header/Avatar", "StoreTab", "FriendsTab", "NewGame", "Wordmark/Sign",
                 "Home/Games", "Carousel"}) {
            const Vec2 middle = Hand::Middle(Hand::Find(part));
            middles.emplace_back(middle.x, middle.y);
        }
        return middles;
    };

    makeNarrow();
    // Taken before the window is ever widened. The comparison further down shows whether the
    // narrow layout comes back unchanged.
    const auto narrowPlaces = middlesOfParts();
    makeWide();
    const Vec2 player = Hand::Middle(Hand::Find("Header/Avatar"));
    const Vec2 tab = Hand::Middle(Hand::Find("EventsTab"));
    const Vec2 start = Hand::Middle(Hand::Find("NewGame"));
    // The avatar and the tabs share one row in the wide window, with the avatar on the left. The
    // tolerance of 20 allows for parts of different heights.
    EXPECT_NEAR(player.y, tab.y, 20);
    EXPECT_LT(player.x, tab.x);
    // The window is 1600 wide, so 800 is its middle.
    EXPECT_LT(start.x, 800);  // in the first column

    Tap("EventsTab");
    AwaitPage("LOBBY_EVENTS");
    Tap("HomeTab");
    AwaitPage("LOBBY_HOME");

    // Each round leaves the friends page by a tab of the bar. The second one ends in the store, so
    // the third opens the friends page from there instead of from home, and must still get back.
    for (auto [next, place] :
        {std::pair{"HomeTab", "LOBBY_HOME"}, {"StoreTab", "LOBBY_STORE"}, {"HomeTab", "LOBBY_HOME"}}) {
        Tap("FriendsTab");
        AwaitPage("HomeLobbyFriendsList");
        Tap("FriendsTab");  // the page is open already
        Wait(0.5);
        Tap(next);
        AwaitPage(place);
    }

    Tap("FriendsTab");
    AwaitPage("HomeLobbyFriendsList");
    Tap("InboxButton");
    AwaitPage("InboxPopupContent");
    EXPECT_FALSE(IsShown("HeaderToolbar/Bar")) << "The lobby's bar shows the currencies already";
    // The lobby's bar goes away with the wide window, so the page that stays open has to show its
    // own bar now.
    makeNarrow();
    EXPECT_TRUE(IsShown("HeaderToolbar/Bar"));
    makeWide();
    Tap("HomeTab");
    AwaitPage("LOBBY_HOME");
    makeNarrow();
    // The comparison is exact: after opening pages in the wide window and narrowing it again, none
    // of the seven parts may have moved at all.
    EXPECT_EQ(middlesOfParts(), narrowPlaces);

    // The window becomes narrow while the friends page is open. So the bar goes first, and then the page.
    makeWide();
    Tap("FriendsTab");
    AwaitPage("HomeLobbyFriendsList");
    makeNarrow();
    GoBackHome();
    // Opening the page once more shows that the change of layout left nothing behind that would
    // block it in the narrow window.
    Tap("FriendsTab");
    AwaitPage("HomeLobbyFriendsList");
    GoBackHome();

    makeWide();
    Tap("SettingsButton");
    AwaitPage("ProfileOptionsPopupContent");
    // A non-empty answer means that something lies over the tab and would catch the tap.
    EXPECT_NE(Hand::Obstacle("HomeTab"), "") << "This page doesn't open below the bar, but covers it";
}

TEST_F(LobbyTour, TheConsoleOpensPopupsAndTurnsLevelsIntoStars) {
    GameConsole::Enable();
    StartMatch();
    ControlServer("setting=inventory-adjust-may-credit:true");
    Testing::HeardLog log;

    const std::pair<const char*, const char*> popupCommands[] = {
        {"show-play-a-friend", "PlayAFriendPopupContent"},
        {"show-favourite-opponent", "FavouriteOpponentPopupContent"},
        {"show-refund", "RefundPopupContent"},
        {"show-butterfly-upsell", "SocialButterflyUpsellPopupContent"},
        {"native-media", "FileChooserPopupContent"},
    };
    for (auto [command, popup] : popupCommands) {
        EXPECT_TRUE(GameConsole::Parse(command));
        AwaitPage(popup);
        Hand::Press(Key::Back);
        AwaitPage("GAME_LEXARO");
    }
    // Showing the first popup has stored this key. The reset command in the next loop must remove
    // it, which is checked after that loop.
    EXPECT_TRUE(PlayerPrefsProxy::HasKey("PlayAFriendCooldown"));

    for (const char* command :
        {"reset-play-a-friend-cooldown", "account-display-user-info", "account-display-user-xp",
            "account-facebook-logout", "meta-inventory", "meta-eval", "meta-eval-by-key lock.lexaroscore",
            "meta-by-root-key lock.lexaroscore", "meta-complete-by-key lock.lexaroscore",
            "meta-reset-by-root-key lock.lexaroscore", "asset-service-disable-texture-cache",
            "asset-service-enable-texture-cache", "clear-cache-bundles"}) {
        EXPECT_TRUE(GameConsole::Parse(command)) << command;
        // Gives a command that works on after Parse has returned some time to log its errors,
        // which are checked below.
        Wait(0.2);
    }
    EXPECT_FALSE(PlayerPrefsProxy::HasKey("PlayAFriendCooldown"));
    EXPECT_EQ(log.Messages(LogLevel::Error), std::vector<std::string>());

    // The console replaces "level 3" by the stars that lead to this level.
    GameConsole::Words echoedWords;
    auto echo = GameConsole::AddCallback("echo", [&](GameConsole::Words words) { echoedWords = words; }, "");
    // The lower end of the XP range of level 3, read from the service, so the expectation follows
    // its numbers.
    const Text stars = Concat(Service<ILevelUpService>()->GetMinMaxXP(3).Min);
    // Both "level 3" and "qlevel 3" become "stars" and the amount. "level 1" stays as it is, and
    // so do "level many" and the last "level", which have no number after them. The words around a
    // replacement keep their order.
    GameConsole::Parse("echo level 3 level 1 qlevel 3 level many level");
    EXPECT_EQ(echoedWords,
        (GameConsole::Words{"stars", stars, "level", "1", "stars", stars, "level", "many", "level"}));

    for (const char* command : {"show-ban-perm", "show-ban-susp", "show-ban-susp-no-date"}) {
        EXPECT_TRUE(GameConsole::Parse(command));
        AwaitPage("BanHammerPopupContent");
        // The accept button of this popup quits the client, so the popup is destroyed directly
        // before the next command opens another.
        popups->DestroyAllPopups();
        Wait(0.5);
    }
}

TEST_F(LobbyTour, LeavingAGroupGameFirstShowsTheScores) {
    Start();
    // The two ids are the opponents. Together with the player they fill the three seats that are
    // checked below.
    EnterGame(CreateGame(Lexaro::GameMode::MODERN, {11, 12})->GameId);
    popups->OpenPopup(Make<PopupConfig>("MultiplayerUpdateGameVersionPopup", "popups/multiplayer.ab"));
    AwaitPage("MultiplayerUpdateGameVersionPopup");
    Tap("Card/Accept");
    AwaitPage("GAME_LEXARO");

    bool leaves = false;
    popups->OpenPopup(Make<ConfirmationPopupContent::Config>(
        "MultiplayerAbandonGamePopup", "popups/multiplayer.ab", [&] { leaves = true; }));
    AwaitPage("MultiplayerAbandonGamePopup");
    // Nobody has played a word yet, so each seat shows a score of 0.
    EXPECT_EQ(TextOf("Seats"), "P | Player1 | 0 | Tobias | 0 | Amina | 0");
    Tap("Leave");
    // Only the popup's callback sets this flag, so it shows that Leave has reached the code that
    // opened the popup. There is no wait here: the callback must have run by the time Tap returns.
    EXPECT_TRUE(leaves);
}

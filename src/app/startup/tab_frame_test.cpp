/*
 * Plays the client by keys: Tab leads the frame to a button, Enter taps it, and the checks look at
 * the nodes, popups and balances that follow. TabTo and ClickByKeyboard do the walking, and the
 * waits before them let a view or popup arrive first. That order matters, because TabFrame hides
 * its frame as soon as the open popups change, and an Enter after that would not reach the button.
 * Some steps use the mouse instead, among them the click that must hide the frame.
 */
#include <gtest/gtest.h>

#include "app/popups/api/interruptions.h"
#include "app/startup/quick_typist.h"
#include "engine/app.h"
#include "engine/display.h"
#include "engine/hand.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "match/board/testing.h"
#include "metagame/api/profile_model.h"
#include "metagame/api/profile_service.h"

using namespace Lexaro;

namespace {

struct ByKeyboard : testing::Test, RunningMatch {
    // Tutorials and albums are on, because their guides must not keep the keyboard from working.
    void StartWithGuides() {
        // BeginStart sends only the entries that are in settings to the server. An erased entry
        // isn't sent, so the server's own value applies. This must come before Start.
        settings.erase("tutorials-enabled");
        settings.erase("collections-enabled");
        Start();
    }
    // Presses Tab until the frame is on this button.
    void TabTo(std::string_view node, Where where = Where::current()) {
        // The targets form a ring, so a button that can't be reached would keep Tab going round
        // forever. The limit turns that into a failure.
        for (int presses = 0; presses < 100; ++presses) {
            Hand::Press(Key::Tab);
            Frame();
            // The frame is created as a child of the button it surrounds, so this path tells which
            // button has it.
            if (IsShown(Concat(node, "/TabFrame"))) return;
        }
        // Reports the line of the calling test, and lets the test go on.
        ADD_FAILURE_AT(where.file_name(), int(where.line())) << "Tab never reaches " << node;
    }
    // Moves the frame to this button, and presses Enter.
    void ClickByKeyboard(std::string_view node, Where where = Where::current()) {
        TabTo(node, where);
        Hand::Press(Key::Enter);
        Wait(1);
    }
    void AwaitView(NavigationViews view, Where where = Where::current()) {
        Service<INavigationService> navigation;
        // The view can be the current one while the navigation is still busy, so both are checked.
        WaitUntil([&] { return navigation->Current()->View == view && !navigation->IsBusy(); }, 30, where);
        Wait(1);
    }
};

}

TEST_F(ByKeyboard, AMatchCanBeStartedAndLeft) {
    Start();
    Wait(1);
    ClickByKeyboard("NewGame");
    AwaitPopup("HomeLobbyNewGamePopup");
    Wait(1);
    ClickByKeyboard("Practice");
    ClickByKeyboard("EASY");

    // Being in the game scene isn't enough. While a popup is open, it gets the keys instead of the
    // board.
    const auto isOnBoard = [] {
        return Service<INavigationService>()->CurrentScene() == NavigationRoute::GAME &&
            !Service<IPopupsService>()->IsPopupOpen();
    };
    WaitUntil(isOnBoard);
    Wait(2);

    // During a match, TabFrame leaves Tab to the board unless a popup is open. So the popup that
    // asks about leaving must come before the frame can move.
    Hand::Press(Key::Back);
    Wait(1);
    ClickByKeyboard("Button1");  // "Leave"
    WaitUntil([] {
        return !IsAtMatch() && Service<INavigationService>()->Current()->View == NavigationViews::LOBBY_HOME;
    });
}

TEST_F(ByKeyboard, TheTabFrameScrollsIntoViewAndAClickHidesIt) {
    Start();
    Service<INavigationService>()->Navigate(NavigationViews::LOBBY_STORE);
    AwaitNode("StarterPack");
    Wait(1);
    TabTo("Coins2500/Buy");
    EXPECT_EQ(Hand::Obstacle("Coins2500/Buy"), "") << "The page has scrolled to the button";
    Tap("HomeTab");
    EXPECT_FALSE(IsShown("TabFrame"));

    // The rooms open in place of the inbox, and cover the button that has opened them.
    Tap("InboxButton");
    AwaitPopup("InboxPopupContent");
    Wait(1);
    ClickByKeyboard("RoomsButton");
    // The number of popups can be the same before and after such a change. CurrentPopups also
    // returns the name of the topmost one, and by this OnTick notices the difference.
    EXPECT_FALSE(IsShown("TabFrame"));

    // A long list creates its rows only when they are about to come into view.
    Tap("Room-coffee-table");
    Tap("Accept");
    AwaitNode("Members");
    Wait(1);
    Tap("Members");
    AwaitNode("Member-12");
    Wait(1);
    TabTo("Member-12");

    // The pointer is put on the list first, so that the wheel turns there. Neither event is a
    // Down, so OnTick has no click to react to. The frame goes because the list disables the row's
    // view, which calls EndsWithItsButton.
    for (int lines = 0; lines < 10; ++lines) {
        Input::Post({Input::Event::Move, Input::Mouse, Hand::Middle(Hand::Find("People"))});
        Input::Post({Input::Event::Wheel, Input::Mouse, {0, -1}});
        Frame();
    }
    EXPECT_FALSE(IsShown("TabFrame")) << "The row now shows another player, for whom Enter isn't meant";

    Hand::Press(Key::Back);
    Wait(1);
    Tap("Members");
    AwaitNode("Member-12");
    Wait(1);

    // A set, because 40 presses may lead round the ring and reach the same row twice.
    std::set<std::string> reachedButtons;
    for (int presses = 0; presses < 40; ++presses) {
        Hand::Press(Key::Tab);
        Frame();
        if (const Node* frame = Hand::TryFind("TabFrame")) reachedButtons.insert(frame->Parent()->name.Str());
    }
    const auto reachedMembers =
        std::ranges::count_if(reachedButtons, [](auto& name) { return name.starts_with("Member-"); });
    // A smaller number would mean that Tab has passed over rows, for instance those that didn't
    // exist yet when MoveFrame gathered its targets.
    EXPECT_EQ(reachedMembers, 13);
}

TEST_F(ByKeyboard, TheTabFrameIsFullyVisibleAndShowsIconTips) {
    Start();
    Wait(1);
    ClickByKeyboard("NewGame");
    TabTo("Search");
    AwaitNode("Search/MouseTip");
    EXPECT_EQ(TextOf("Search/MouseTip"), "Find players");
    Hand::Press(Key::Tab);
    Frame();
    // Hide removes the tip from the frame's parent before the frame moves on. Without that, the
    // tip would stay on the button that was left.
    EXPECT_FALSE(IsShown("MouseTip"));
    Hand::Press(Key::Back);
    Wait(1);

    TabTo("SettingsButton");
    AwaitNode("SettingsButton/MouseTip");
    Hand::Press(Key::Enter);
    Wait(1);
    EXPECT_FALSE(IsShown("MouseTip"));

    TabTo("MenuLanguage");
    // Looks at a single column of pixels, through the middle of the button. From top to bottom, it
    // crosses the upper and the lower edge of the frame.
    const int middle = int(Hand::Middle(Hand::Find("MenuLanguage")).x);
    const auto isGolden = [&](int y) {
        return Display::Picture().Row(y)[middle].r > 200 && Display::Picture().Row(y)[middle].b < 100;
    };
    int edges = 0;
    // Counts the places where gold begins, so the thickness of an edge doesn't matter. Gold in
    // rows 100 to 103 and 140 to 143 gives 2. The loop starts at 1 because each row is compared
    // with the one above.
    for (int y = 1; y < Display::Picture().height; ++y) {
        if (isGolden(y) && !isGolden(y - 1)) ++edges;
    }
    EXPECT_EQ(edges, 2) << "The next row must not cover the frame's lower edge";
}

TEST_F(ByKeyboard, ANewPlayerCanSignUpAndPlayTheFirstWords) {
    UseNewPlayerSettings();
    // Start would tap Guest and wait for the end of the startup. This test has to stay on the
    // first page and fill it in.
    BeginStart();
    AwaitNode("NameField");
    // The field must have had the focus in an earlier tick. LeaveTextFieldByTab ignores Tab until
    // _lastReached is this field.
    Wait(1);
    Input::Post({Input::Event::Type, 0, {}, {.text = "Walter"}});
    Hand::Press(Key::Tab);  // in the same frame
    EXPECT_TRUE(IsShown("Languages/English_US/TabFrame")) << "The frame goes to what follows the text field";

    ClickByKeyboard("Known");
    AwaitPopup("EmailAccountPopupContent");
    Wait(1);
    Hand::Press(Key::Back);
    AwaitNode("NameField");
    Wait(1);

    Hand::Press(Key::Enter);  // begins the first match
    AwaitNode("ONBOARDING_play_button/Button");
    WaitUntilStill();
    Hand::Press(Key::Enter);
    WaitUntil([] { return IsShown("Bubble/Words"); });
    for (int words = 0; words < 2; ++words) {
        Wait(1);
        TypeQuickly(GameLocale::English_US, BestWord());
        // Right after typing, it may still be the player's turn. Without this wait, AwaitTurn
        // could take the old turn for the next one.
        WaitUntil([] { return Manager().State() != BoardManagerStates::READY_SELF_PLAYER; });
        AwaitTurn();
    }

    WaitUntil([] { return IsShown("Bubble/Words"); });
    Wait(2);
    Hand::Press(Key::Back);  // closes the tip first
    Wait(1);
    EXPECT_FALSE(IsShown("Bubble/Words"));

    Hand::Press(Key::Back);
    Wait(1);
    ClickByKeyboard("Button1");  // "Leave"
    AwaitView(NavigationViews::LOBBY_HOME);
    // The name was typed before the visit to the email popup and the first match, and has
    // outlasted both.
    EXPECT_EQ(Service<ILexaroProfileService>()->Self()->DisplayName(), "Walter");

    AwaitNode("Floating/Buttons/NextStep");
    Wait(1);
    Hand::Press(Key::Enter);
    Wait(1);
    EXPECT_FALSE(IsShown("Floating/Buttons"));
}

TEST_F(ByKeyboard, TheDailyDealCanBeBought) {
    StartWithGuides();
    Wait(1);
    ClickByKeyboard("StoreTab");
    AwaitView(NavigationViews::LOBBY_STORE);
    Service<ILexaroProfileService> profile;
    const int gems = profile->GetInventory("Gems");

    TabTo("DailyDeal/Buy");
    Hand::Press(Key::Enter);
    AwaitNode("Collect");
    Wait(1);
    Hand::Press(Key::Enter);
    AwaitNoPopup();
    EXPECT_GT(profile->GetInventory("Gems"), gems);
    Hand::Press(Key::Back);
    AwaitView(NavigationViews::LOBBY_HOME);
}

TEST_F(ByKeyboard, TheDailyPuzzleCanBePlayed) {
    StartWithGuides();
    AwaitNode("PuzzleCard");
    Wait(1);
    ClickByKeyboard("PuzzleCard");
    AwaitPopup("Intro");
    Wait(1);
    Hand::Press(Key::Enter);
    AwaitPopup("DailyPuzzlePopupContent");
    Wait(2);
    // TextOf joins the texts of all labels in the tile. The first character is the letter, even if
    // another label follows.
    const std::string letter = TextOf("Tile0").substr(0, 1);
    Hand::Type(letter);
    Wait(0.5);
    EXPECT_EQ(TextOf("WordPlate/Word"), letter);

    // The player buys a hint, and goes on with the word.
    Service<ILexaroProfileService> profile;
    const int gems = profile->GetInventory("Gems");
    TabTo("HintButton/Face");
    Hand::Press(Key::Enter);
    Wait(1);
    EXPECT_EQ(profile->GetInventory("Gems"), gems - 1);
    // The frame is still on the hint button. Its handler hides it on any key but Tab and Enter,
    // and lets the key pass on to the puzzle.
    Hand::Type(letter);
    Frame();
    EXPECT_FALSE(IsShown("TabFrame"));

    Hand::Press(Key::Back);  // takes the letters back
    Wait(0.5);
    Hand::Press(Key::Back);
    AwaitNoPopup();
}

TEST_F(ByKeyboard, ThePlayerCanFindHelpAndQuit) {
    StartWithGuides();
    Wait(1);
    ClickByKeyboard("SettingsButton");
    AwaitPopup("ProfileOptions");
    Wait(1);
    TabTo("Help");
    Hand::Press(Key::Enter);
    AwaitPopup("Help");
    Wait(1);
    Hand::Press(Key::Back);
    Wait(1);
    Hand::Press(Key::Back);
    AwaitNoPopup();
    Wait(1);

    // At home, the back key asks whether to quit.
    Hand::Press(Key::Back);
    Wait(1);
    ClickByKeyboard("Leave");
    EXPECT_TRUE(App::IsQuitting());
}

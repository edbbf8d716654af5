#include <gtest/gtest.h>

#include "app/games/api/start_match.h"
#include "app/startup/testing.h"
#include "engine/hand.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"

using namespace Lexaro;

namespace {

struct ByKeyboard : testing::Test, RunningGame {
    // Tab, until the frame stands on that button.
    void TabTo(std::string_view node, Where where = Where::current()) {
        for (int presses = 0; presses < 100; ++presses) {
            Hand::Press(Key::Tab);
            Frame();
            if (Sees(Concat(node, "/TabFrame"))) return;
        }
        ADD_FAILURE_AT(where.file_name(), int(where.line())) << "Tab never comes to " << node;
    }
};

}

TEST_F(ByKeyboard, OneBeginsAMatchAndComesHomeAgain) {
    Start();
    Wait(1);
    TabTo("NewGame");
    Hand::Press(Key::Enter);
    Until([] { return Service<IPopupsService>()->IsPopupOpen(); });
    Wait(1);
    TabTo("Practice");
    Hand::Press(Key::Enter);
    Wait(1);
    TabTo("EASY");
    Hand::Press(Key::Enter);
    const auto isOnBoard = [] { return Service<INavigationService>()->CurrentScene() == NavigationRoute::GAME && !Service<IPopupsService>()->IsPopupOpen(); };
    Until(isOnBoard);
    Wait(2);
    Hand::Press(Key::Back);
    Wait(1);
    TabTo("Button1");  // "Leave"
    Hand::Press(Key::Enter);
    Until([] { return !IsAtMatch() && Service<INavigationService>()->Current()->View == NavigationViews::LOBBY_HOME; });
}

TEST_F(ByKeyboard, TheFrameScrollsAlongAndGoesWithAClick) {
    Start();
    Service<INavigationService>()->Navigate(NavigationViews::LOBBY_STORE);
    Await("StarterPack");
    Wait(1);
    TabTo("Coins2500/Buy");
    EXPECT_EQ(Hand::Obstacle("Coins2500/Buy"), "") << "it has come into sight";
    Tap("HomeTab");
    EXPECT_FALSE(Sees("TabFrame"));
}

/*
 * Tests the rules for interrupting the player in a running lobby. One test goes through a table of
 * situations, begins and ends each of them, and compares the answers before and during it. The
 * other checks that an offer waits until the mouse rests, and lapses when the player isn't at
 * home. The cases share one lobby, so each must restore the quiet state that the next one starts
 * from.
 */
#include "app/popups/api/interruptions.h"

#include "app/lobby/testing.h"
#include "app/popups/api/app_state_popups.h"
#include "education/tutorial/ftue_service.h"
#include "engine/hand.h"
#include "framework/shell/api/popups_service.h"
#include "platform/foundation/common_service_factory.h"

using namespace Lexaro;

namespace {

struct Moment : LobbyTest {
    Service<IPopupsService> popups;

    // Long enough for MayInterruptPlayer, for which mouse and keyboard must rest for a second.
    void Rest() { Wait(1.1); }
};

}

TEST_F(Moment, AutomaticPopupsNeverInterruptThePlayer) {
    StartAtHome();
    // Replaces the tutorial service, so that a sequence can be started and stopped just by setting
    // `running`.
    struct FakeGuide : FtueService {
        std::optional<FtueSequences> running;
        std::optional<FtueSequences> CurrentSequence() const override { return running; }
    };
    auto guide = Make<FakeGuide>();
    CommonServiceFactory::Register<IFtueService>(guide);
    auto post = [](auto kind) { Input::Post({kind, Input::Mouse, {5, 5}}); };
    auto goHome = [&] {
        navigation->Navigate(NavigationViews::LOBBY_HOME);
        // IsAtMatch is also true while navigation is busy, so this waits for the end of the move
        // as well.
        WaitUntil([] { return !IsAtMatch(); });
    };
    auto moveMouse = [&] {
        post(Input::Event::Move);
        // Half a second is less than the second of rest that MayInterruptPlayer demands, so the
        // move still counts as recent.
        Wait(0.5);
    };
    auto type = [&] {
        Hand::Type("a");
        Wait(0.5);
    };
    auto holdButton = [&] {
        post(Input::Event::Down);
        // Five seconds would be rest enough, so this case shows that a button held down counts as
        // input even without new events.
        Wait(5);
    };
    auto openPopup = [&] {
        popups->OpenPopup(Make<QuitAppPopupContent::Config>());
        Rest();
    };
    auto closePopup = [&] { popups->DestroyAllPopups(); };
    auto openPage = [&] {
        navigation->Navigate(NavigationViews::POPUP_MATCH_HISTORY);
        Rest();
    };
    auto leavePage = [&] {
        popups->DestroyAllPopups();
        goHome();
    };
    auto showTip = [&] {
        ShowTip();
        Rest();
    };
    auto beginTutorial = [&] {
        guide->running = FtueSequences::DAILY_CHEST;
        Rest();
    };
    auto enterMatch = [&] {
        navigation->NavigateToGame(NewGame());
        AwaitMatchOpening();
        board->reportOpened(true);
        Rest();
    };

    struct Case {
        const char* name;
        // The expected answer of IsAllQuiet during the situation. It is true where only
        // MayInterruptPlayer should object, as with a moving mouse or a tutorial.
        bool isQuiet;
        std::function<void()> begin, end;
    } cases[] = {
        {"the player moves the mouse", true, moveMouse, [] {}},
        {"the player types", true, type, [] {}},
        {"the player holds the mouse button", true, holdButton, [&] { post(Input::Event::Up); }},
        {"a popup", false, openPopup, closePopup},
        {"a page", false, openPage, leavePage},
        {"a tip", true, showTip, [] { Hand::Type("a"); }},
        {"a tutorial", true, beginTutorial, [&] { guide->running.reset(); }},
        {"a match", false, enterMatch, goHome},
    };
    for (auto& [name, isQuiet, begin, end] : cases) {
        SCOPED_TRACE(name);
        Rest();
        // If this fails, the preceding case has probably not been ended completely.
        EXPECT_TRUE(IsAllQuiet() && MayInterruptPlayer());

        begin();
        EXPECT_EQ(IsAllQuiet(), isQuiet);
        EXPECT_FALSE(MayInterruptPlayer());
        // A popup is no obstacle to something that belongs on that very popup.
        if (popups->IsPopupOpen()) EXPECT_TRUE(MayInterruptPlayerAt(popups->CurrentPopupName()));

        end();
    }
}

TEST_F(Moment, OffersOpenWhenIdleAtHomeAndLapseElsewhere) {
    StartAtHome();
    Routines routines;
    int opened = 0;
    auto offer = [&] { routines.Start(OnceQuietAtHome([&] { ++opened; })); };
    offer();
    // Ten moves, half a second apart, keep the player active for five seconds without a full
    // second of rest.
    for (int i = 0; i < 10; ++i) {
        Input::Post({Input::Event::Move, Input::Mouse, {float(i), 5}});
        Wait(0.5);
    }
    EXPECT_EQ(opened, 0);
    Rest();
    EXPECT_EQ(opened, 1);

    // This offer is made away from home and lapses there, so three quiet seconds after the return
    // must not open it.
    Hand::Tap("StoreTab");
    offer();
    Rest();
    Hand::Tap("HomeTab");
    Wait(3);
    EXPECT_EQ(opened, 1);
}

// Tests what the player sees in the lobby when something goes wrong, with the whole client and the real game
// server.
#include <gmock/gmock.h>

#include "app/popups/api/app_state_popups.h"
#include "app/popups/api/generic_prompt_popup.h"
#include "app/popups/api/toasts.h"
#include "app/startup/testing.h"
#include "engine/device.h"
#include "engine/hand.h"
#include "engine/scene.h"
#include "framework/shell/api/connection_popups.h"
#include "framework/shell/api/error_message_popup.h"
#include "framework/shell/api/errors_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/startup_service.h"
#include "platform/foundation/errors.h"
#include "platform/games/api/game_data_service.h"
#include "platform/network/api/network_events.h"
#include "platform/network/harbix_network_request_factory.h"
#include "rules/board/api/lexaro_errors.h"

using namespace Lexaro;
using testing::HasSubstr;

namespace {

// Starts the whole client before a test begins. Successful requests are counted from half a second
// after the start, so earlier answers don't enter answerCount.
struct Trouble : testing::Test, RunningGame {
    Trouble() {
        Start();
        Wait(0.5);
        listeners +=
            Service<HarbixNetworkRequestFactory>()->OnRequestSuccess.Connect([this] { ++answerCount; });
    }
    // The faults must reach the server before Refresh sends its request, or that request would get
    // a normal answer.
    void RefreshGamesWith(const std::string& faults) {
        ControlServer(faults);
        games->Refresh();
    }
    // Waits for this popup, and returns its texts.
    std::string AwaitTextOf(std::string_view popup) {
        AwaitNode(popup);
        // The text is read after the popup has come to rest, not when its node first appears.
        WaitUntilStill();
        return TextOf(popup);
    }
    // Needs both a successful answer that came after this call began and a closed popup. Closed
    // popups alone prove little, because a popup may close on a retry before the answer is there.
    void AwaitRecovery() {
        WaitUntil(
            [this, before = answerCount] { return answerCount > before && !popups->IsPopupOpen(); }, 10);
    }

    Service<IPopupsService> popups;
    Service<IGameDataService> games;
    Service<IStartupService> startup;
    int answerCount = 0;
    // Declared after answerCount and so destroyed before it, since the handler writes to that
    // counter.
    Connections listeners;
};

}

TEST_F(Trouble, APopupReportsALostServerUntilItReturns) {
    RefuseRequests();
    games->Refresh();
    // A refused request isn't reported at once: after two seconds there must still be no popup,
    // and the popup comes later.
    Wait(2);
    EXPECT_FALSE(popups->IsPopupOpen());
    EXPECT_THAT(
        AwaitTextOf("NetworkDisconnectPopupContentPopup"), HasSubstr("The game server isn’t answering"));
    // The server still refuses requests, so the first retry fails and the popup has to offer Retry
    // once more.
    Tap("Retry");
    Wait(3);
    Tap("Retry");

    // Both callbacks are counted, because the popup must report the reconnection and its closing
    // exactly once each when the server is back.
    int reconnected = 0, closed = 0;
    auto timeout = Make<NetworkTimeoutPopupContent::Config>(600.f, true);
    timeout->OnReconnected = [&] { ++reconnected; };
    timeout->OnClose = [&] { ++closed; };
    popups->OpenPopup(timeout);
    EXPECT_THAT(AwaitTextOf("NetworkTimeoutPopupContentPopup"), testing::Not(HasSubstr("OK")));

    ControlServer("route=none");
    AwaitRecovery();
    EXPECT_EQ(std::pair(reconnected, closed), std::pair(1, 1));
}

TEST_F(Trouble, ALinkThatCannotBeOpenedIsShown) {
    Engine::System::OpenUrl("gopher://example.org/terms");
    EXPECT_THAT(AwaitTextOf("ErrorPopupContentPopup"), HasSubstr("gopher://example.org/terms"));
}

// Registers a popup whose asset doesn't exist and gives it high priority. The ordinary error that
// follows must still be shown, so the failed popup may not hold up the queue.
TEST_F(Trouble, AnErrorPopupThatFailsToOpenBlocksNoOther) {
    Service<IErrorsService> errors;
    errors->RegisterMessage(Errors::Games::OpponentNameNotFound, [](auto&) {
        auto config = Make<ErrorMessageConfig>("NoSuchPopup", "popups/nosuchplace.ab");
        config->ErrorPriority = ErrorPriority::HIGH;
        return config;
    });
    errors->HandleError(Errors::Games::OpponentNameNotFound, nullptr, "");
    RefreshGamesWith("route=hxgame/list&faults=garbage,500");
    EXPECT_THAT(AwaitTextOf("TextErrorPopupContentPopup"), HasSubstr("makes no sense"));
}

// The faults are used up in order: the first request gets garbage, the first retry gets status
// 500, and the second retry succeeds.
TEST_F(Trouble, ARequestWithAnInvalidAnswerCanBeRetried) {
    RefreshGamesWith("route=hxgame/list&faults=garbage,500");
    EXPECT_THAT(AwaitTextOf("TextErrorPopupContentPopup"), HasSubstr("makes no sense"));
    Tap("Accept");
    // Both errors use a popup of the same name, so the first one gets time to go before the next
    // text is read.
    Wait(1);
    EXPECT_THAT(AwaitTextOf("TextErrorPopupContentPopup"),
        AllOf(HasSubstr("Error Code: -1 | Status Code: 500 | Version "), HasSubstr(" | Help | Try again")));
    Tap("Accept");
    AwaitRecovery();

    // A second 500 is kept ready: if Close sent the request again, that answer would open another
    // popup and the check below would fail.
    RefreshGamesWith("route=hxgame/list&faults=500,500");
    Tap("Close");
    Wait(1);
    EXPECT_FALSE(popups->IsPopupOpen());
}

TEST_F(Trouble, ARefusedRequestCannotBeRetried) {
    int retries = 0;
    // A retry callback is passed although this error allows no retry. The popup must not offer it,
    // and Accept must merely close the popup.
    Service<IErrorsService>()->HandleError(Errors::Games::UserHasBlockedYou, [&] { ++retries; }, "");
    EXPECT_THAT(AwaitTextOf("TextErrorPopupContentPopup"), testing::Not(HasSubstr("Try again")));
    Tap("Accept");
    WaitUntil([&] { return !popups->IsPopupOpen(); });
    EXPECT_EQ(retries, 0);
}

TEST_F(Trouble, ARestartAfterMaintenanceLeavesNoPopupsOrNodes) {
    auto lastingNodes = [] {
        // A multiset keeps equal paths apart, so a node that exists twice after the restart makes
        // a difference.
        std::multiset<std::string> paths;
        Scene::Lasting().Find("Main")->Walk([&](Node& node) {
            paths.insert(node.Path());
            return true;
        });
        return paths;
    };
    auto before = lastingNodes();

    RefreshGamesWith("faults=569,569,569,569");
    EXPECT_THAT(AwaitTextOf("MaintenancePopupContentPopup"), HasSubstr("down for maintenance"));
    // Back must leave the maintenance popup open, because Accept is tapped in it below. The two
    // events add an error and a network notice that the restart has to clear away.
    Hand::Press(Key::Back);
    DomainEvents::Raise(ErrorDomainEvent(LexaroErrors::General::DiskFull));
    DomainEvents::Raise(SlowNetworkStatusChangedEvent{true});

    Tap("Accept");
    // IsComplete is still true from the first start. Without waiting for it to turn false, the
    // next wait would end before the restart had begun.
    WaitUntil([&] { return !startup->IsComplete(); });
    WaitUntil([&] { return startup->IsComplete(); }, 120);
    Wait(1);
    EXPECT_FALSE(popups->IsPopupOpen() || Service<IToastService>()->ToastVisible());
    EXPECT_EQ(lastingNodes(), before);
}

TEST_F(Trouble, ErrorsAreShownOneAfterAnotherAndNotRepeated) {
    auto raise = [](const ErrorRow& error) { DomainEvents::Raise(ErrorDomainEvent(error)); };
    // While the service is paused nothing opens, so the four errors meet in the queue. Two popups
    // are expected from them: the second DiskFull is a repetition, and EntityNotFound shows none.
    popups->Pause();
    raise(LexaroErrors::General::DiskFull);
    raise(Errors::Games::UserHasBlockedYou);
    raise(LexaroErrors::General::DiskFull);
    raise(Errors::General::EntityNotFound);
    popups->Unpause();

    EXPECT_THAT(AwaitTextOf("TextErrorPopupContentPopup"), HasSubstr("no room left"));
    // Removing the visible popup by force must not take the waiting error with it.
    popups->DestroyAllPopups();
    EXPECT_THAT(AwaitTextOf("TextErrorPopupContentPopup"), HasSubstr("doesn’t accept games"));

    Tap("Accept");
    Wait(1);
    EXPECT_FALSE(popups->IsPopupOpen());

    // Network errors are shown at most every 30 seconds.
    for (auto [pause, shown] : {std::pair{0, true}, {10, false}, {21, true}}) {
        Frame(pause);
        raise(Errors::General::NetworkingError);
        EXPECT_EQ(popups->IsPopupOpen(), shown) << pause;
        popups->DestroyAllPopups();
    }
}

TEST_F(Trouble, APromptConfigCanBeReused) {
    std::string pressed;
    auto config = Make<GenericPromptPopup::Config>();
    config->DefaultDescriptionText = "Resign against {0}?";
    config->DescriptionParams = "Mira";
    config->Buttons = {{{"", "Yes"}, [&] { pressed += 'y'; }}, {{"", "No"}, [&] { pressed += 'n'; }}};
    // The second button is tapped first, so the expected result is "ny". The text is compared both
    // times, to prove that opening the popup leaves the config's placeholder and parameters
    // intact.
    for (const char* button : {"Button1", "Button0"}) {
        popups->OpenPopup(config);
        EXPECT_EQ(AwaitTextOf("GenericPromptPopupContentPopup"), "Resign against Mira? | Yes | No");
        Tap(button);
        WaitUntil([&] { return !popups->IsPopupOpen(); });
    }
    EXPECT_EQ(pressed, "ny");
}

TEST_F(Trouble, TheRatingPopupUsesServerTextsAndReportsAnswers) {
    std::vector<std::string> reports;
    listeners += DomainEvents::RegisterDomainEventHandler<DynamicConversionEvent>(
        [&](auto& e) { reports.push_back(Concat(e.TemplateId, ' ', e.ComponentId, ' ', e.ComponentName)); });
    // Mixes text keys with plain texts: RATE_US_IOS_TITLE must appear translated, while "Tell the
    // world." must appear as it stands.
    auto copy = Make<RateUsPopupModel>();
    copy->HeaderCopy = "RATE_US_IOS_TITLE";
    copy->BodyCopy = "Tell the world.";
    copy->AcceptButtonCopy = "Gladly";
    copy->DismissButtonCopy = "RATE_US_FEEDBACK";
    auto config = Make<RateUsAndroidPopupContent::Config>("RateUsAndroidPopupDynamic");
    config->DynamicGamePopupModel = copy;
    config->SetDynamicData("ENTER_HOME_LOBBY", 7);

    popups->OpenPopup(config);
    EXPECT_EQ(AwaitTextOf("RateUsPopupContentPopup"),
        "Do you like Lexaro? | Tell the world. | Gladly | Leave feedback");
    Tap("LeaveFeedback");
    // This popup is opened without the config above, so its report has an empty TemplateId and the
    // ComponentId 1 instead of 7.
    Make<RateUsInterstitial>()->Display();
    Tap("Refuse");

    // Copied into a string, because setenv may invalidate the pointer that getenv returns.
    const std::string path = std::getenv("PATH");
    setenv("PATH", "/", true);  // without a browser, the client shows the page's address
    popups->OpenPopup(config);
    Tap("RateUs");
    EXPECT_THAT(AwaitTextOf("ErrorPopupContentPopup"), HasSubstr("/pages/review.html"));
    // EXPECT_THAT doesn't leave the test when it fails, so later tests in this process get their
    // PATH back in that case too.
    setenv("PATH", path.c_str(), true);

    EXPECT_EQ(reports,
        (std::vector<std::string>{"RateUsPopup 7 button_cta_leave_feedback", " 1 button_close_decline",
            "RateUsPopup 7 button_cta_rate_us"}));
}

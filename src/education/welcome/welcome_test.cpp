#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/options/popups.h"
#include "app/startup/other_accounts.h"
#include "app/startup/testing.h"
#include "engine/device.h"
#include "engine/hand.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/dynamic_game_popup.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/startup_service.h"
#include "framework/shell/api/teardown_service.h"
#include "platform/foundation/api/records/account_routes.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/network/network_request_factory.h"
#include "platform/network/network_service.h"
#include "platform/services/api/account_service.h"
#include "platform/services/user_service.h"
#include "sdk/core/core_api.h"
#include "sdk/core/service_factory.h"
#include "social/api/contacts.h"

using namespace Lexaro;
using enum StartupState;

namespace {

struct Welcome : testing::Test, RunningGame {
    Service<IStartupService> startup;

    void RunTo(StartupState state, Where where = Where::current()) {
        Until([&] { return startup->State() == state; }, 30, where);
    }
    void BeginWith(StartupState state, std::function<void()> then) {
        _listening = DomainEvents::RegisterDomainEventHandler<StartupStateChangeEvent>([=](auto& e) {
            if (e.State == state) then();
        });
        Begin();
    }

private:
    Connection _listening;
};

}

TEST_F(Welcome, TheTermsAreAcceptedOnceForAnAccount) {
    troubled = true;  // the question is taken away once
    settings["terms-of-service-feature-enabled"] = "true";
    Begin();
    Await("ToSAgreementPopUpPopup");
    Wait(1);
    Hand::Press(Key::Back);
    Look("terms");
    EXPECT_EQ(startup->State(), NAVIGATION);

    Service<IPopupsService>()->DestroyAllPopups();
    Tap("Retry");
    Tap("Accept");
    RunTo(COMPLETE);
    Wait(1);
    PlayerPrefsProxy::DeleteAll();  // the server knows it, too
    Quit();
    Start();
}

TEST_F(Welcome, WhoHasAnAccountFindsItFromTheFirstScreen) {
    settings["terms-of-service-feature-enabled"] = "true";
    auto beginElsewhere = [&] {
        Quit();
        std::filesystem::remove_all(Device::DataFolder());
        Begin();
    };
    Begin();
    Tap("Accept");
    RunTo(COMPLETE);
    Service<IAccountService> account;
    const int ann = account->UserId();
    auto awaitAnn = [&] {
        Until([&] { return account->UserId() == ann && Service<IStartupService>()->IsComplete(); });
    };
    Text code;
    bool isKept = false;
    Service<NetworkService>()->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest(
        Api::GetRecoveryCode(), [&](auto answer) { code = answer->Data->Code; }));
    account->ConnectEmail(
        "ann@example.org", "seven tiles", [] { return true; },
        [&](const Ref<Error>& error) { isKept = !error; });
    Until([&] { return isKept && !code.Empty(); });

    Service<IPopupsService>()->OpenPopup(Make<EmailAccountConfig>(true));
    AwaitPopup("EmailAccountPopupContent");
    Tap("Address");
    Hand::Type("ann@example.orgs");
    Tap("Password");
    Hand::Type("seven tiles");
    for (int press = 0; press < 2; ++press) Hand::Press(Key::Enter);
    Wait(1);
    EXPECT_THAT(Reads("Wrong"), testing::StartsWith("Your address is ann@example.org."));
    EXPECT_EQ(Service<UserService>()->User->Email, "ann@example.org")
        << "nobody has read that it is to be replaced";

    beginElsewhere();
    Corvane::SdkService<Corvane::CoreApi>()->OpenLink("lexaroqz://account/recovery?s=" + code);
    AwaitPopup("AccountRecoveryPopupContent");
    Tap("Accept");
    awaitAnn();

    beginElsewhere();
    Await("Known");
    Wait(1);
    Corvane::SdkService<Corvane::CoreApi>()->OpenLink("lexaroqz://account/recovery?s=" + code);
    AwaitPopup("AccountRecoveryPopupContent");

    beginElsewhere();
    Await("Known");
    Look("welcome");
    Tap("Known");
    AwaitPopup("EmailAccountPopupContent");
    Tap("Address");
    Hand::Type("ann@example.orgs");
    Tap("Password");
    Hand::Type("seven tiles");
    Tap("Accept");
    Until([] { return Sees("Wrong"); });
    EXPECT_TRUE(Reads("Wrong").starts_with("No account on this computer has this address and password."));
    EXPECT_TRUE(Service<UserService>()->User->IsGuest);
    Tap("Address");
    Hand::Press(Key::End);
    Hand::Press(Key::Backspace);
    Look("welcome-back");
    Tap("Accept");
    awaitAnn();
}

TEST_F(Welcome, WithoutTheServersWordOnTheTermsTheDevicesMemoryDecides) {
    settings["terms-of-service-feature-enabled"] = "true";
    auto failThreeTimes = [] { TellServer("route=terms-of-service&faults=garbage,garbage,garbage"); };
    BeginWith(INIT_KD_EXIT, failThreeTimes);
    Tap("Accept");
    RunTo(COMPLETE);
    Quit();

    ReplaceServer();  // which has no acceptance either
    // for the old account and for the new one
    BeginWith(INIT_KD_EXIT, [&] { failThreeTimes(), failThreeTimes(); });
    RunTo(COMPLETE);
}

TEST_F(Welcome, TheGateCostsAGuestOneTapAndAsksAgainOnlyWhereThereIsAChoice) {
    settings["ftue-flow-config-abtest"] = R"({"Weights": [100], "Configs": [{"ShowAuthGate": true}]})";
    Begin();
    Await("Guest");
    Look("gate");
    EXPECT_FALSE(Sees("Facebook") || Sees("Progress"));
    Tap("Guest");
    RunTo(COMPLETE);

    struct Facebook : NoSocialNetwork {
        bool IsAvailable() const override { return true; }
    };
    CommonServiceFactory::Register<IFacebookService, Facebook>();
    for (bool asksAgain : {true, false}) {
        Service<ITeardownService>()->Teardown("test", false);
        Tap("Guest");
        if (asksAgain) {
            Look("gate-confirmation");
            EXPECT_TRUE(Sees("Confirmation"));
            Tap("Guest");
        }
        RunTo(COMPLETE);
    }

    Service<IPopupsService>()->OpenPopup(
        Make<DynamicGamePopupConfig>("FTUE_WelcomeToLexaroPopup", "ftue/welcometolexaro/shared.ab"));
    for (const char* page : {"Page1", "Page2", "Page3"}) {
        Wait(0.5);
        EXPECT_TRUE(Sees(page));
        Shot(page);
        Tap("Accept");
    }
    Until([] { return !Service<IPopupsService>()->IsPopupOpen(); });
}

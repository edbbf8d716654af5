#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/options/api/privacy_popups.h"
#include "app/options/popups.h"
#include "app/startup/missing_phone_services.h"
#include "app/startup/testing.h"
#include "base/files.h"
#include "education/api/ftue_step.h"
#include "engine/device.h"
#include "engine/hand.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/dynamic_game_popup.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/startup_service.h"
#include "framework/shell/api/teardown_service.h"
#include "platform/foundation/api/records/account_routes.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/sqlite_file.h"
#include "platform/foundation/testing.h"
#include "platform/games/api/deep_link_service.h"
#include "platform/network/network_request_factory.h"
#include "platform/network/network_service.h"
#include "platform/services/api/account_service.h"
#include "platform/services/disk_based_cache.h"
#include "platform/services/user_service.h"
#include "sdk/core/core_api.h"
#include "sdk/core/service_factory.h"
#include "server/core/testing.h"
#include "social/api/contacts.h"

using namespace Lexaro;
using enum StartupState;

namespace {

struct Welcome : testing::Test, RunningGame {
    Service<IStartupService> startup;

    // Runs the client until it reaches this state of its start.
    void RunTo(StartupState state, Where where = Where::current()) {
        WaitUntil([&] { return startup->State() == state; }, 30, where);
    }
    // Begins, and carries out the action when the client reaches this state.
    void BeginAndCallAt(StartupState state, std::function<void()> action) {
        _listening = DomainEvents::RegisterDomainEventHandler<StartupStateChangeEvent>([=](auto& e) {
            if (e.State == state) action();
        });
        BeginStart();
    }
    // On the first screen, chooses the account of the first player in the list.
    void ChooseKnownPlayer() {
        Tap("Known");
        AwaitNode("KnownPlayerRow");
        Wait(0.5);  // earlier clicks don't count
        Tap("KnownPlayerRow");
    }

private:
    Connection _listening;
};

// The folder of another profile on the same computer.
struct OtherProfile {
    const std::filesystem::path folder;

    explicit OtherProfile(const char* name) : folder(Device::DataFolder().parent_path() / name) {}
    OtherProfile(const OtherProfile&) = delete;
    ~OtherProfile() { std::filesystem::remove_all(folder); }

    std::filesystem::path UserFile() const {
        const auto ownFile = Service<DiskBasedCache>()->FilePath(CacheKey::UserKey());
        return folder / ownFile.lexically_relative(Device::DataFolder());
    }
    void Save(const std::string& preferences, int userId, const std::string& session) const {
        WriteFile(folder / "preferences.json", AsBytes(preferences));
        auto user = Make<DeviceUserDto>();
        user->Id = userId;
        user->SecretKey = session;
        Service<LocalStorage> storage;
        storage->SaveObject(UserFile(), user);
        storage->FlushToDisk();
    }
};

}

TEST_F(Welcome, TheTermsAreAcceptedOnceForAnAccount) {
    allowsClientErrors = true;  // the start fails when the terms are removed
    settings["terms-of-service-feature-enabled"] = "true";
    BeginStart();
    AwaitNode("ToSAgreementPopUpPopup");
    Wait(1);
    Hand::Press(Key::Back);
    WaitUntilStill();
    EXPECT_EQ(startup->State(), NAVIGATION);

    // If the terms are removed, the player can try again.
    Service<IPopupsService>()->DestroyAllPopups();
    Tap("Retry");
    Tap("Accept");
    RunTo(COMPLETE);
    Wait(1);

    // After the preferences are lost, the server still knows that the terms were accepted.
    PlayerPrefsProxy::DeleteAll();
    Quit();
    Start();
}

TEST_F(Welcome, ExistingAccountsCanBeOpenedFromTheFirstScreen) {
    settings["terms-of-service-feature-enabled"] = "true";
    // Starts the game on a device that has never seen it.
    auto beginElsewhere = [&] {
        Quit();
        std::filesystem::remove_all(Device::DataFolder());
        BeginStart();
    };
    BeginStart();
    Tap("Accept");
    RunTo(COMPLETE);
    Service<IAccountService> account;
    const int ann = account->UserId();
    auto awaitAnn = [&] {
        WaitUntil([&] { return account->UserId() == ann && Service<IStartupService>()->IsComplete(); });
    };
    auto enterAccount = [&](const char* address, const char* password) {
        AwaitPopup("EmailAccountPopupContent");
        Tap("Address");
        Hand::Type(address);
        Tap("Password");
        Hand::Type(password);
    };

    Text code;
    bool isConnected = false;
    Service<NetworkService>()->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest(
        Api::GetRecoveryCode(), [&](auto answer) { code = answer->Data->Code; }));
    account->ConnectEmail(
        "ann@example.org", "seven tiles", [] { return true; },
        [&](const Ref<Error>& error) { isConnected = !error; });
    WaitUntil([&] { return isConnected && !code.Empty(); });

    // A new address replaces the old one only if the player confirms it after reading the warning. A double
    // Enter is too fast for that.
    Service<IPopupsService>()->OpenPopup(Make<EmailAccountConfig>(true));
    enterAccount("ann@example.orgs", "seven tiles");
    for (int press = 0; press < 2; ++press) Hand::Press(Key::Enter);
    Wait(1);
    EXPECT_THAT(TextOf("Wrong"), testing::StartsWith("Your address is ann@example.org."));
    EXPECT_EQ(Service<UserService>()->User->Email, "ann@example.org")
        << "The player can't have read yet that the address will be replaced";

    // Whoever types another name for the profile finds the account in a list. From then on, this name opens
    // it, too.
    const OtherProfile oldProfile("Anna");
    Quit();
    std::filesystem::rename(Device::DataFolder(), oldProfile.folder);
    BeginStart();
    AwaitNode("Known");
    Service<IDeepLinkService>()->GenerateDeepLink("HOME_LOBBY", "invite", "nonsense");
    ChooseKnownPlayer();
    awaitAnn();
    AwaitPopup("InvitationAcceptedPopupContent");  // the link that has started the game waits for the account
    Quit();
    BeginStart();
    RunTo(COMPLETE);
    EXPECT_EQ(account->UserId(), ann);

    auto openRecoveryLink = [&] {
        Corvane::SdkService<Corvane::CoreApi>()->OpenLink("lexaroqz://account/recovery?s=" + code);
        AwaitPopup("AccountRecoveryPopupContent");
    };
    // A recovery link that starts the game leads to the account.
    beginElsewhere();
    openRecoveryLink();
    Tap("Accept");
    awaitAnn();

    // So does one that is opened while the welcome is on the screen.
    beginElsewhere();
    AwaitNode("Known");
    Wait(1);
    openRecoveryLink();

    // The address and the password lead to the account, too.
    beginElsewhere();
    AwaitNode("Known");
    Tap("Known");
    enterAccount("ann@example.orgs", "seven tiles");
    Tap("Accept");
    WaitUntil([] { return IsShown("Wrong"); });
    EXPECT_EQ(TextOf("Wrong"),
        "No account on this computer has this address and password. After ten wrong tries, wait a minute.");
    EXPECT_TRUE(Service<UserService>()->User->IsGuest);

    // Without the letter that was too much, the address is right.
    Tap("Address");
    Hand::Press(Key::End);
    Hand::Press(Key::Backspace);
    Tap("Accept");
    awaitAnn();
}

// Folders of other profiles may be damaged, or copied from another computer.
TEST_F(Welcome, OnlyAccountsThatCanBeOpenedAreListed) {
    settings["terms-of-service-feature-enabled"] = "true";
    BeginStart();
    AwaitNode("Known");
    const std::string server = Service<NetworkService>()->BaseUrl;
    const Server::Testing::Player anna(server, "Anna"), beate(server, "Beate"), carl(server, "Carl");
    ServerDatabase().Run("DELETE FROM accepted_terms");
    const auto linkOf = [](const Server::Testing::Player& player) {
        return "lexaroqz://account/recovery?s=" +
            player.Get<AccountRecoveryInfo>("account-recovery-info")->Code;
    };
    const std::string accepted = R"({"IsLastKnownTermsOfServiceAccepted": 1})";

    const OtherProfile annas("Anna");
    annas.Save(accepted, anna.userId, anna.token);
    const OtherProfile neverPlayed("Carl");
    neverPlayed.Save("{}", carl.userId, carl.token);
    // On the other computer, somebody else has Anna's number. This folder is the newest one.
    const OtherProfile fromOtherComputer("Dora");
    fromOtherComputer.Save(accepted, anna.userId, "a session of another server");
    const OtherProfile damaged("Emil");
    WriteFile(damaged.folder / "preferences.json", AsBytes(accepted));
    WriteFile(damaged.UserFile(), AsBytes("damaged"));
    // Beate's profile has changed to another account. Only the link leads back to hers.
    WriteFile(damaged.folder / "recovery.txt",
        AsBytes(Concat("Fred: lexaroqz://account/recovery?s=used\r\nBeate: ", linkOf(beate), "\r\n\r\n???")));

    // The server is slow, so the list appears while the player is already clicking a field.
    const Testing::HeardLog log;
    Connection hold = HoldRequests();
    Tap("Known");
    AwaitNode("Address");
    Wait(1);
    hold = {};
    AwaitNode("KnownPlayerRow");
    Hand::Tap("KnownPlayerRow");
    EXPECT_EQ(TextOf("Players"), "A | Anna | Level 1 | B | Beate | Level 1");
    for (auto& line : log.Lines()) {
        std::string text = line.message + line.exception;
        for (auto& dimension : line.dimensions) text += Concat(" ", dimension.value.View());
        for (auto& secret : {anna.token, std::string("another%20server")}) {
            EXPECT_THAT(text, testing::Not(testing::HasSubstr(secret)));
        }
    }

    Wait(0.5);
    Service<IAccountService> account;
    EXPECT_NE(account->UserId(), anna.userId) << "The click wasn't meant for the list";
    TapChild("Players", 1);
    WaitUntil([&] { return account->UserId() == beate.userId; });
    AwaitNode("Accept");  // she hasn't accepted the terms yet
}

// Two profiles can open the same account. A new password in one of them signs out the other.
TEST_F(Welcome, WhoeverHasBeenSignedOutCanChooseTheAccountAgain) {
    settings["terms-of-service-feature-enabled"] = "true";
    BeginStart();
    AwaitNode("Known");
    const Server::Testing::Player anna(Service<NetworkService>()->BaseUrl, "Anna");
    ServerDatabase().Run("DELETE FROM accepted_terms");
    const OtherProfile annas("Anna");
    annas.Save(R"({"IsLastKnownTermsOfServiceAccepted": 1})", anna.userId, anna.token);
    Service<IAccountService> account;
    auto chooseAnna = [&] {
        ChooseKnownPlayer();
        WaitUntil([&] { return account->UserId() == anna.userId; });
    };
    chooseAnna();
    Tap("Accept");
    RunTo(COMPLETE);

    UserUpdateRequest change;
    change.Email = "ann@example.org";
    change.Password = "seven tiles";
    ASSERT_FALSE(anna.Failure(HttpMethod::Put, "me/profile", Server::Pack(change)));
    AwaitNode("Known");
    EXPECT_NE(account->UserId(), anna.userId);
    chooseAnna();
}

TEST_F(Welcome, NewTermsDoNotWelcomeAKnownPlayerAgain) {
    settings["terms-of-service-feature-enabled"] = "true";
    BeginStart();
    Tap("Accept");
    RunTo(COMPLETE);

    EXPECT_EQ(PlayerPrefsProxy::GetInt(TermsAcceptedKey), 1);
    PlayerPrefsProxy::DeleteKey("TermsOfServiceAcceptedBy");  // earlier versions didn't save it
    ServerDatabase().Run("DELETE FROM accepted_terms");
    Quit();
    BeginStart();
    AwaitNode("Accept");
    EXPECT_FALSE(IsShown("Known"));
    EXPECT_TRUE(PlayerPrefsProxy::HasKey(TermsAcceptedKey));
    Tap("Accept");
    RunTo(COMPLETE);
}

TEST_F(Welcome, TheDeviceRemembersTheTermsIfTheServerFails) {
    settings["terms-of-service-feature-enabled"] = "true";
    // The client asks three times whether the terms were accepted.
    auto failTermsRequests = [] { ControlServer("route=terms-of-service&faults=garbage,garbage,garbage"); };
    BeginAndCallAt(INIT_KD_EXIT, failTermsRequests);
    Tap("Accept");
    RunTo(COMPLETE);
    Quit();

    // The new server doesn't know that the terms were accepted. It doesn't know the account either, so the
    // client gets a new one. The questions about the terms fail for both accounts.
    ReplaceServer();
    BeginAndCallAt(INIT_KD_EXIT, [&] {
        failTermsRequests();
        failTermsRequests();
    });
    RunTo(COMPLETE);
}

TEST_F(Welcome, GuestsConfirmOnlyOnceAndOnlyIfOtherSignInsExist) {
    settings["ftue-flow-config-abtest"] = R"({"Weights": [100], "Configs": [{"ShowAuthGate": true}]})";
    BeginStart();
    AwaitNode("Guest");
    WaitUntilStill();
    EXPECT_FALSE(IsShown("Facebook") || IsShown("Progress"));
    int reportedStep = 0;  // the first one was that the gate appeared
    auto steps = DomainEvents::RegisterDomainEventHandler<FtueStepEvent>([&](auto& event) {
        if (event.SequenceType == FtueSequences::AUTH_GATE) reportedStep = event.Step;
    });
    Tap("Guest");
    RunTo(COMPLETE);
    EXPECT_EQ(reportedStep, 1);

    // If there is another way to sign in, the player is asked once whether to play as a guest.
    struct Facebook : NoSocialNetwork {
        bool IsAvailable() const override { return true; }
    };
    CommonServiceFactory::Register<IFacebookService, Facebook>();
    for (bool asksAgain : {true, false}) {
        Service<ITeardownService>()->Teardown("test", false);
        Tap("Guest");
        if (asksAgain) {
            EXPECT_TRUE(IsShown("Confirmation"));
            Tap("Guest");
        }
        RunTo(COMPLETE);
    }

    Service<IPopupsService>()->OpenPopup(
        Make<DynamicGamePopupConfig>("FTUE_WelcomeToLexaroPopup", "ftue/welcometolexaro/shared.ab"));
    for (const char* page : {"Page1", "Page2", "Page3"}) {
        Wait(0.5);
        EXPECT_TRUE(IsShown(page));
        Tap("Accept");
    }
    AwaitNoPopup();
}

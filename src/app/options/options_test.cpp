// Tests the settings and the account's popups, with the whole client and the real game server.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/games/start/game_language_popup.h"
#include "app/options/api/account_popups.h"
#include "app/options/api/privacy_popups.h"
#include "app/options/photo.h"
#include "app/startup/api/web_pages.h"
#include "app/startup/environment_config.h"
#include "app/startup/game_main.h"
#include "app/startup/missing_phone_services.h"
#include "app/startup/testing.h"
#include "base/files.h"
#include "engine/device.h"
#include "engine/hand.h"
#include "engine/http.h"
#include "framework/assets/api/audio_service.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/reward_service.h"
#include "framework/shell/api/startup_service.h"
#include "framework/shell/api/teardown_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/purchase_item.h"
#include "metagame/store/platform_store.h"
#include "modes/live/live_matches.h"
#include "platform/foundation/api/records/account_routes.h"
#include "platform/foundation/clock.h"
#include "platform/network/api/records/banned_event.h"
#include "platform/network/network_request_factory.h"
#include "platform/network/network_service.h"
#include "platform/services/api/account_service.h"
#include "platform/services/user_service.h"
#include "sdk/ads/ads_eligibility.h"
#include "sdk/ads/api/ads_service.h"
#include "sdk/ads/api/testing.h"
#include "sdk/care/help_desk.h"
#include "sdk/core/core_api.h"
#include "sdk/core/service_factory.h"
#include "server/core/testing.h"
#include "social/api/contacts.h"
#include "social/chat/chat_room_lexaro_service.h"
#include "social/chat/chat_room_service.h"

using namespace Lexaro;
using enum GameLocale;

namespace {

// A fake Facebook whose login succeeds at once, without a network. Tests read connected to see
// whether the client has logged out again.
struct Facebook : NoSocialNetwork {
    bool connected = false;

    bool IsAvailable() const override { return true; }
    bool IsConnected() const override { return connected; }
    // The token is the same in every instance. A second device that logs in with a new instance
    // therefore presents Ann's identity, which causes the account conflict.
    Text AccessToken() const override { return connected ? Text("Ann's token") : nullptr; }
    void Login(Answer<bool> done) override {
        connected = true;
        done(true);
    }
    void Logout() override { connected = false; }
};

// A store that can be reached but knows no products and no payments. It ignores purchases.
struct EmptyPlatformStore final : IPlatformStore {
    void Connect(Answer<Access> done) override { done(Access::Open); }
    void FetchProducts(const std::vector<Text>&, Answer<std::vector<IAPItemModel>> known) override {
        known({});
    }
    void StartPurchase(const IAPItemModel&, const Text&) override {}
    std::vector<StorePayment> UnconfirmedPayments() const override { return {}; }
    void ConfirmPayment(const Text&) override {}
    // The answer false leads to the message that no purchases were found.
    void RestorePurchases(Answer<bool> done) override { done(false); }
};

// Joins the test framework with a running client. The service members are used again after Quit
// and Start, so tests don't have to fetch them anew.
struct Options : testing::Test, RunningGame {
    Service<ILexaroProfileService> profiles;
    Service<IAccountService> account;
    Service<IPopupsService> popups;

    void OpenSettings() { OpenPage(NavigationViews::POPUP_PROFILE_OPTIONS); }
    void OpenPage(NavigationViews view, const Text& id = "") {
        Service<INavigationService>()->Navigate(view, id);
        Wait(0.5);
    }
    void TapAndWait(const char* node) {
        Tap(node);
        Wait(0.5);
    }
    // Replaces the whole name: End followed by Home with the second argument selects the old text,
    // and typing overwrites it. Enter submits the new name.
    void EnterUsername(const char* name) {
        Tap("NameField");
        Hand::Press(Key::End);
        Hand::Press(Key::Home, true);
        Hand::Type(name);
        Hand::Press(Key::Enter);
        Wait(0.5);
    }
    // Without its data folder, the client starts as a new guest, while the server keeps the
    // earlier accounts. Quit comes first, so that the old client can't write into the folder after
    // it was deleted.
    void StartOnAnotherDevice() {
        Quit();
        std::filesystem::remove_all(Device::DataFolder());
        Start();
    }
    // Returns when the client has started with this account.
    void AwaitAccount(int userId) {
        // Both conditions are needed. The old startup may still count as complete before the
        // account changes, and the new account may be known before its startup is complete.
        WaitUntil([&] { return account->UserId() == userId && Service<IStartupService>()->IsComplete(); });
    }
};

}

TEST_F(Options, RestoringPurchasesSaysWhenNoneAreFound) {
    Start();
    // Registered before the settings open, so that they offer the row "Restore", which is hidden
    // without a store.
    CommonServiceFactory::Register<IPlatformStore>(Make<EmptyPlatformStore>());
    OpenSettings();
    TapAndWait("Restore");
    EXPECT_EQ(TextOf("Message"), "No purchases were found that can be restored.");
}

// Goes through the settings in one session, then restarts the client and checks that the name,
// sound, privacy and languages have been kept.
TEST_F(Options, WhatThePlayerSetsIsKeptAfterARestart) {
    Start();
    Wait(1);
    Tap("SettingsButton");
    AwaitPopup("ProfileOptionsPopupContent");
    WaitUntilStill();
    // These rows need services that this test doesn't register. Other tests register them and then
    // use the rows.
    EXPECT_FALSE(IsShown("Facebook") || IsShown("Blocked") || IsShown("Restore"));

    // Two letters are fewer than the four required, so the name goes back to "Player1" once the
    // message is accepted.
    EnterUsername("Al");
    EXPECT_EQ(TextOf("Message"), "Your username needs to be at least four characters in length.");
    TapAndWait("Accept");
    EXPECT_EQ(TextOf("NameField"), "Player1");
    EnterUsername("Wordsmith");
    TapAndWait("Rows/Sounds");

    TapAndWait("Privacy");
    TapAndWait("Searches");
    AwaitPopup("PrivacyOptionsPopupContent");
    TapAndWait("Card/Close");

    TapAndWait("Dictionaries");
    // English_US is the only language ticked at first. This tap unticks it, so Accept finds an
    // empty selection and shows the error.
    TapAndWait("English_US");
    TapAndWait("Accept");
    EXPECT_EQ(TextOf("Message"), "You need to select at least one dictionary language!");
    TapAndWait("Accept");
    TapAndWait("German");
    TapAndWait("French");
    // The error has closed only itself. The dictionary popup is still open and has taken the two
    // taps.
    AwaitPopup("DictionaryLanguagesPopupContent");
    TapAndWait("About");
    AwaitPopup("DictionaryLanguagesAboutPopupContent");
    EXPECT_NE(TextOf("Card").find("Turkish word list"), std::string::npos);
    Hand::Press(Key::Back);
    // Back closes the popup about the sources. The next Accept must reach the dictionary popup
    // below it, so wait until that one is on top.
    WaitUntil([&] { return popups->CurrentPopupName() == "DictionaryLanguagesPopupContent"; });
    TapAndWait("Accept");

    TapAndWait("MenuLanguage");
    AwaitPopup("UILanguagePopupContent");
    TapAndWait("German");
    AwaitPopup("UILanguageChangeConfirmationPopupContent");
    TapAndWait("Accept");
    TapAndWait("Card/Close");
    // The settings stayed open during the change, so this also shows that visible texts are
    // translated at once.
    EXPECT_EQ(TextOf("Rows/Sounds"), "Töne");
    EXPECT_NE(TextOf("LockedArenas").find("Ab Level"), std::string::npos) << TextOf("LockedArenas");

    TapAndWait("Legal");
    AwaitPopup("MessagePopupContent");
    TapAndWait("Accept");
    TapAndWait("Delete");
    AwaitPopup("AccountDeletionPopupContent");

    // The pages that these popups link to exist.
    for (auto& page : {WebPages::TermsOfService(), WebPages::Privacy(), WebPages::AccountDeletion(),
             WebPages::ApplicationUpdate()}) {
        auto call = Http::Send({.url = page.Str()});
        WaitUntil([&] { return call.Ready(); });
        EXPECT_TRUE(call.Result().Ok()) << page.Str();
    }

    // After a restart, the values can't come from the memory of the old client.
    Quit();
    Start();
    Wait(1);  // until the server's profile has replaced the device's
    EXPECT_EQ(profiles->Self()->DisplayName(), "Wordsmith");
    EXPECT_FALSE(Service<IAudioService>()->SoundsEnabled());
    EXPECT_TRUE(profiles->Self()->PrivacyHideFromSearches && !profiles->Self()->PrivacyAppearOffline);
    EXPECT_EQ(profiles->PrimaryLanguage(), German) << "The main language is that of the menus";
    // German and French were ticked, and English_US was unticked. Making German the primary
    // language afterwards leaves the number at two.
    EXPECT_EQ(profiles->GameLanguages().size(), 2);
}

// Leaves the privacy popup open on purpose and ends the session in two ways: by quitting the
// program, and by a teardown that starts the client again in the same process.
TEST_F(Options, WhatAnOpenPopupSetsIsSavedOnExitAndRestart) {
    // Toggles the setting but doesn't close the popup. The first call turns hiding on, the second
    // turns it off.
    auto toggleHiding = [&] {
        OpenPage(NavigationViews::POPUP_PRIVACY_OPTIONS);
        TapAndWait("Searches");
    };
    // Whether the server hides the player from searches.
    auto isHidden = [&] {
        std::optional<bool> hidden;
        // Marks the cached profile as outdated, so that GetProfile asks the server.
        profiles->SetDirty(account->UserId());
        profiles->GetProfile(
            account->UserId(), [&](const auto& answer) { hidden = answer.Data->PrivacyHideFromSearches; });
        // The callback writes to a local variable, so the function must not return before the
        // answer has arrived.
        WaitUntil([&] { return hidden.has_value(); });
        return *hidden;
    };

    Start();
    toggleHiding();
    // Comes before Quit, while the popup still exists and the client can still send its change.
    GameMain::PrepareToQuit();
    Quit();
    Start();
    EXPECT_TRUE(isHidden());

    toggleHiding();
    Service<ITeardownService>()->Teardown("test", false);
    // First wait until the old startup no longer counts as complete. Otherwise the next wait would
    // end at once, before the restart had begun.
    WaitUntil([] { return !Service<IStartupService>()->IsComplete(); });
    WaitUntil([] { return Service<IStartupService>()->IsComplete(); });
    EXPECT_FALSE(isHidden());
}

// Ann connects Facebook on one device. A guest then does the same on another, first keeps the
// guest's account, then changes to Ann's, and finally disconnects.
TEST_F(Options, AFacebookLoginOfAnotherAccountOffersAChoice) {
    allowsClientErrors = true;
    // Registers a fresh fake that isn't connected yet, and returns it so that the test can watch
    // its state.
    auto connectFacebook = [&] {
        auto facebook = Make<Facebook>();
        CommonServiceFactory::Register<IFacebookService>(facebook);
        OpenSettings();
        TapAndWait("Facebook");
        return facebook;
    };

    Start();
    const int ann = account->UserId();
    connectFacebook();
    // Connecting an identity turns the guest's account into a permanent one.
    EXPECT_FALSE(Service<UserService>()->User->IsGuest);

    StartOnAnotherDevice();
    const int guest = account->UserId();
    auto facebook = connectFacebook();
    AwaitPopup("AccountConflictPopupContent");
    EXPECT_TRUE(account->IsSolvingAccountConflict());

    // The player stays with the guest's account, which disconnects Facebook again.
    TapAndWait("Second");
    EXPECT_EQ(account->UserId(), guest);
    // Choosing the guest's account must undo the login as well. Otherwise the device would stay
    // connected to an identity that belongs to Ann.
    EXPECT_FALSE(facebook->connected || account->IsSolvingAccountConflict());

    // Now the player changes to Ann's account.
    TapAndWait("Facebook");
    TapAndWait("First");
    // The guest's account has no identity of its own, so the client asks once more before it
    // leaves it.
    TapAndWait("Leave");
    WaitUntil([] { return Service<IStartupService>()->IsComplete(); });
    EXPECT_EQ(account->UserId(), ann);
    // The account and the profile come from different services, and both must have changed.
    EXPECT_EQ(profiles->Self()->UserId, ann);

    OpenSettings();
    // The same row now offers to disconnect, because Facebook is connected.
    TapAndWait("Facebook");
    AwaitPopup("FacebookDisconnectPopupContent");
    TapAndWait("Content/Leave");
    EXPECT_FALSE(facebook->connected);
}

// Ann sets an address and a password, then uses them on another device. There the guest first
// stays, then changes to Ann's account, and at last returns by the saved link.
TEST_F(Options, EmailAndPasswordRecoverTheAccount) {
    // Only fills in the form. The tests tap Accept themselves, as some look at the popup or
    // correct the input first.
    auto enterCredentials = [&](const char* email, const char* password) {
        OpenSettings();
        TapAndWait("Rows/Recovery");
        Tap("Address");
        Hand::Type(email);
        Tap("Password");
        Hand::Type(password);
    };

    Start();
    const int ann = account->UserId();
    enterCredentials("ann@example", "secret");
    TapAndWait("Accept");
    // The part after the @ has no dot. Typing ".online" below continues the text that is already
    // in the field.
    EXPECT_EQ(TextOf("Wrong"), "This isn’t an e-mail address.");
    Tap("Address");
    Hand::Type(".online");
    TapAndWait("Accept");
    // "secret" has six characters. With "word" added it has ten, which is why ten dots are
    // expected below.
    EXPECT_EQ(TextOf("Wrong"), "The password needs at least eight characters.");
    Tap("Password");
    Hand::Type("word");
    EXPECT_EQ(TextOf("Password/Text"), "••••••••••");
    Tap("Password/Eye");
    EXPECT_EQ(TextOf("Password/Text"), "secretword");
    TapAndWait("Accept");
    AwaitPopup("MessagePopupContent");
    TapAndWait("Accept");
    // Closes the settings too, so that the next enterCredentials opens them from the start.
    popups->DestroyAllPopups();

    // This isn't the account's address. The player has mistyped it, or means another account.
    enterCredentials("ben@example.online", "secretword");
    TapAndWait("Accept");
    EXPECT_TRUE(TextOf("Wrong").starts_with("Your address is ann@example.online.")) << TextOf("Wrong");
    popups->DestroyAllPopups();

    StartOnAnotherDevice();
    // Stops the test here, because the steps below mean nothing if the device still has Ann's
    // account.
    ASSERT_NE(account->UserId(), ann);
    // The name returns later in the title of the form, on the button "Stay Beate" and in the
    // recovery file.
    profiles->SetDisplayName("Beate");
    // The capital letter must not matter, since the address is still recognised as Ann's. The
    // question mark makes the password wrong, and the Backspace below removes it.
    enterCredentials("Ann@example.online", "secretword?");
    EXPECT_TRUE(Shows("EmailAccountPopupContentPopup", "This is Beate’s account."));
    TapAndWait("Accept");
    // Whether the password fits is known only to the server, so this message takes longer than
    // those about the form.
    WaitUntil([] { return IsShown("Wrong"); });
    EXPECT_EQ(TextOf("Wrong"),
        "This address is in use already, with another password. After ten wrong tries, wait a minute.");

    Tap("Password");
    Hand::Press(Key::Backspace);
    TapAndWait("Accept");
    AwaitPopup("AccountConflictPopupContent");
    const int guest = account->UserId();
    const auto linkFile = Device::DataFolder() / "recovery.txt";
    const std::string olderLink = "Anton: lexaroqz://account/recovery?s=1\n";
    // An entry from an earlier guest. The client must keep it when it adds its own.
    WriteFile(linkFile, olderLink);
    TapAndWait("First");
    // Without a link, nothing would lead back to the guest's account. So the client has copied and saved one.
    AwaitPopup("GuestLeavesPopupContent");
    EXPECT_EQ(TextOf("Card/Accept"), "Stay Beate");
    EXPECT_THAT(TextOf("File"), testing::EndsWith(Device::PathToShow(linkFile).Str()));
    // Here the accept button keeps the guest's account, and "Leave" is the one that changes to the
    // other.
    TapAndWait("Card/Accept");
    // Depending on what was open below, either no popup remains or the settings are on top again.
    WaitUntil(
        [&] { return !popups->IsPopupOpen() || popups->CurrentPopupName() == "ProfileOptionsPopupContent"; });
    EXPECT_EQ(account->UserId(), guest);
    // The link was copied before the player decided, so it is there although the player stayed.
    const Text linkToGuest = System::Clipboard();
    popups->DestroyAllPopups();

    enterCredentials("Ann@example.online", "secretword\n");  // pasted with the end of its line
    TapAndWait("Accept");
    AwaitPopup("AccountConflictPopupContent");
    TapAndWait("First");
    TapAndWait("Leave");
    AwaitAccount(ann);
    // The new line stands above the older one. Beate has only one line, although the client warned
    // the guest twice.
    EXPECT_EQ(ReadFile(linkFile), AsBytes(Concat("Beate: ", linkToGuest, '\n', olderLink)));
    using enum std::filesystem::perms;
    // Whoever reads the link can open the account, so group and others get no permissions.
    EXPECT_EQ(std::filesystem::status(linkFile).permissions(), owner_read | owner_write);

    Corvane::SdkService<Corvane::CoreApi>()->OpenLink(linkToGuest);
    AwaitPopup("AccountRecoveryPopupContent");
    TapAndWait("Accept");
    // No "Leave" is needed this time, because Ann's account has an address and isn't a guest's.
    AwaitAccount(guest);
}

// Copies the link in the settings of one device and opens it on another, as a player would who has
// lost the first.
TEST_F(Options, ARecoveryLinkShowsAndRestoresItsAccount) {
    Start();
    const int lostAccount = account->UserId();
    OpenSettings();
    TapAndWait("Recovery");
    TapAndWait("Link");
    // Waits for the beginning of the link, as the clipboard may hold something else until then.
    WaitUntil([] { return System::Clipboard().View().starts_with("lexaroqz://account/recovery?s="); });
    const Text link = System::Clipboard();

    StartOnAnotherDevice();
    ASSERT_NE(account->UserId(), lostAccount);
    Corvane::SdkService<Corvane::CoreApi>()->OpenLink(link);
    AwaitPopup("AccountRecoveryPopupContent");
    WaitUntilStill();
    EXPECT_THAT(TextOf("Joined"), testing::MatchesRegex("Joined [A-Z][a-z]+ [0-9]+, [0-9]+"))
        << "The date must not begin with a weekday, which would be wrong in Italian";
    TapAndWait("Accept");
    // The second device has begun with a new guest, so the client asks before it leaves that
    // account.
    TapAndWait("Leave");
    WaitUntil([] { return Service<IStartupService>()->IsComplete(); });
    EXPECT_EQ(profiles->Self()->UserId, lostAccount);
}

// Ann opens her account by a link, on a device where somebody else has played.
TEST_F(Options, ChangingAccountsClearsThePreviousPlayersData) {
    Start();
    const int ann = account->UserId();
    Text code;
    // Asks the server for the code directly, since this test is about what happens after the link
    // is opened.
    Service<NetworkService>()->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest(
        Api::GetRecoveryCode(), [&](auto answer) { code = answer->Data->Code; }));
    WaitUntil([&] { return !code.Empty(); });

    // Set between the two starts, so that it applies to the client on the second device.
    settings["ads-enabled"] = "true";
    StartOnAnotherDevice();
    ASSERT_NE(account->UserId(), ann);

    // The guest leaves something behind in every corner of the client.
    auto desk = Service<ICustomerSupportApi>().Get().As<HelpDesk>();
    desk->SendQuestion("How are points counted?");
    // The pending notification shows that the help desk has something of the guest's that must be
    // cleared.
    WaitUntil([&] { return desk->GetPendingNotificationsCount() == 1; });
    Service<ChatRoomService> chats;
    chats->GetOrCreateChatRoomModel("theirs", {profiles->Self()}, {});
    PlayerPrefsProxy::PutString(PlayerKey("contacts:file"), "friends.vcf");
    LiveMatches::Unlock();
    const PurchaseDisplayDetails coins({{"HasCooldown", "true"}, {"CooldownMinutes", "10"}}, "FreeCoins");
    // Ten minutes are longer than the test runs. If the cooldown is over at the end, it was
    // cleared and didn't expire.
    coins.StartCooldown();
    EXPECT_TRUE(coins.IsOnCooldown());
    // Once an advert was shown, the next one has to wait.
    auto whyNoAdvert = [](bool isShown) {
        // A new service for each call. What it knows of an earlier advert must therefore be stored
        // outside the object, which is what the account change has to clear.
        AdsEligibilityService adverts;
        adverts.Config = Make<AdsConfig>();
        adverts.Config->EnableInterstitials = true;
        adverts.Config->InterstitialCooldown = TimeSpan::FromMinutes(20);
        if (isShown) adverts.CountImpression(AdType::INTERSTITIAL, AdsPlacement::GAUNTLET_WON_INTERSTITIAL);
        return adverts.WhyNoInterstitial(AdsPlacement::GAUNTLET_WON_INTERSTITIAL);
    };
    const Text cooldown = whyNoAdvert(/*isShown=*/true);
    // No advert is counted in this call, but the reason is the same as before, so the impression
    // was remembered.
    EXPECT_EQ(whyNoAdvert(/*isShown=*/false), cooldown);

    Corvane::SdkService<Corvane::CoreApi>()->OpenLink("lexaroqz://account/recovery?s=" + code);
    AwaitPopup("AccountRecoveryPopupContent");
    TapAndWait("Accept");
    TapAndWait("Leave");
    AwaitAccount(ann);

    // Each check from here on looks for one of the things that the guest left behind above.
    EXPECT_EQ(desk->GetPendingNotificationsCount(), 0);
    EXPECT_EQ(desk->OpenConversation().size(), 1u);  // the help desk's welcome
    EXPECT_EQ(chats->TryGetChatRoomModel("theirs"), nullptr);
    EXPECT_EQ(PlayerPrefsProxy::GetString(PlayerKey("contacts:file")), "");
    EXPECT_FALSE(LiveMatches::IsUnlocked());
    // The same object as before the change, so the cooldown isn't kept in the object itself.
    EXPECT_FALSE(coins.IsOnCooldown());
    // Another reason may still forbid the advert. Only the cooldown must be gone.
    EXPECT_NE(whyNoAdvert(/*isShown=*/false), cooldown);
}

// To the server, the test's own client looks like another device of the player.
TEST_F(Options, APopupReportsPlayOnAnotherDevice) {
    Start();
    Server::Testing::Client otherDevice(EnvironmentConfig::ApiUrl.Str());
    // The same key makes the server see the same player, and the other device name makes it see a
    // second device.
    otherDevice.token = Service<UserService>()->User->SecretKey.Str();
    otherDevice.device = "another&c_quellon_token=another";
    // nullptr means that the request didn't fail.
    EXPECT_EQ(otherDevice.Failure(HttpMethod::Post, "users/setDevice"), nullptr);

    // The client has done nothing itself. It learns of the other device from the server.
    AwaitPopup("MultipleDeviceErrorPopupContent");
    TapAndWait("Accept");
    AwaitNoPopup();
}

// Raises three bans in turn: one that lasts 30 hours, one that has already ended, and one without
// an end.
TEST_F(Options, TheBanPopupStaysOpenUntilTheBanEnds) {
    Start();
    BannedEvent ban;
    // Counted from the server's time, because the clock of the device may differ.
    ban.BannedUntilUtc = Clock::Instance()->ServerTime().AddHours(30);
    for (int times = 0; times < 2; ++times) DomainEvents::Raise(ban);  // opens only one popup

    AwaitPopup("BanHammerPopupContent");
    WaitUntilStill();
    // Back closes other popups, but this one must remain.
    Hand::Press(Key::Back);
    Wait(0.5);
    EXPECT_EQ(popups->PopupCount(), 1);
    EXPECT_TRUE(account->IsBanned() && IsShown("Countdown"));
    // Removing the popup calls its onExpiration, so the ban counts as ended although 30 hours
    // haven't passed.
    popups->DestroyAllPopups();
    WaitUntil([&] { return !account->IsBanned(); });

    // The end lies one second in the past, so neither the ban nor its popup may remain.
    ban.BannedUntilUtc = Clock::Instance()->ServerTime().AddSeconds(-1);
    DomainEvents::Raise(ban);
    WaitUntil([&] { return !account->IsBanned() && !popups->IsPopupOpen(); });

    // Without an end there is nothing to count down to, and the message speaks of a closed
    // account.
    ban.BannedUntilUtc = {};
    DomainEvents::Raise(ban);
    Wait(1);
    EXPECT_TRUE(account->IsBanned() && !IsShown("Countdown"));
    EXPECT_EQ(TextOf("Message"), "Your account has been closed for breaking the terms of service.");
}

TEST_F(Options, ABlockedPlayerCanBeUnblocked) {
    Start();
    // Keeps the blocked players in a list, so that the test can see the result of the tap. It
    // begins with one player.
    struct Chat : ChatRoomLexaroService {
        std::vector<int> blocked{8334173};
        std::vector<int> BlockedUsers() const override { return blocked; }
        void UnBlockUser(int userId) override { std::erase(blocked, userId); }
        void UnMuteUser(int) override {}
    };
    auto chat = Make<Chat>();
    // Must be registered before the settings open, because without it they have no row "Blocked".
    CommonServiceFactory::Register<IChatRoomLexaroService>(chat);

    OpenSettings();
    TapAndWait("Blocked");
    AwaitPopup("BlockListPopupContent");
    TapAndWait("Unblock");
    EXPECT_TRUE(chat->blocked.empty() && IsShown("Message"));
}

TEST_F(Options, TheLanguageOfANewGameIsChosenInFrontOfTheHeader) {
    Start();
    // The header lies above popups, except while this one is open.
    Service<IRewardService> header;
    // Puts the header on the layer of the popups, the state that the selector has to leave and
    // later restore.
    header->EnableHeader("Popups");
    std::vector<GameLocale> acceptedLanguages;
    auto selector = Make<LanguageSelectorPopupContent::Config>();
    // Turkish is left out, so the tap on it below must not replace Spanish as the choice.
    selector->AvailableLocales = {English_US, Spanish};
    selector->PrimaryLocale = English_US;
    selector->OnAcceptHandler = [&](GameLocale locale) { acceptedLanguages.push_back(locale); };
    popups->OpenPopup(selector);

    EXPECT_NE(header->GetSortingLayer(), "Popups");
    TapAndWait("Spanish");
    TapAndWait("Turkish");
    TapAndWait("Accept");
    // Compares the whole list, so a second call of the handler would fail the test too.
    EXPECT_EQ(acceptedLanguages, std::vector{Spanish});
    EXPECT_EQ(header->GetSortingLayer(), "Popups");
    header->DisableHeader();
}

TEST_F(Options, WhatThePlayerAllowsIsReportedToAdsTrackingAndNotifications) {
    Start();
    // One object plays both services and writes into one list, so the test also checks the order
    // of the answers.
    struct Ads : QuietAds, QuietTracking {
        std::vector<std::string> answers;
        void UpdateGdpr(bool consent) override { answers.push_back(consent ? "consent" : "no consent"); }
        void IDFAPrimerPopupRefused(IDFAPrimerPopupLaunchType) override { answers.push_back("later"); }
    };
    auto ads = Make<Ads>();
    CommonServiceFactory::Register<IAdsService>(ads);
    CommonServiceFactory::Register<IAdTrackingService>(ads);

    popups->OpenPopup(Make<DynamicGamePopupConfig>("MopubConsentPopupContent", "popups/mopubconsent.ab"));
    // Closing the popup without an answer counts as a refusal, which is reported as "no consent".
    TapAndWait("Card/Close");
    popups->OpenPopup(Make<IDFAConsentConfig>(IDFAPrimerPopupLaunchType::START));
    TapAndWait("Later");
    popups->OpenPopup(Make<PushUpsellConfig>(PushUpsellConfig::Variants::LEXARO,
        [&](bool yes) { ads->answers.push_back(yes ? "push" : "no push"); }));
    AwaitPopup("PushUpsellPopupContent");
    TapAndWait("Accept");
    EXPECT_EQ(ads->answers, (std::vector<std::string>{"no consent", "later", "push"}));
}

// Tells two failures apart: a secret that the server refuses, and a request that gets no proper
// answer.
TEST_F(Options, AFailedRecoveryByLinkIsExplained) {
    Start();
    // This link is used up.
    OpenPage(NavigationViews::POPUP_ACCOUNT_RECOVERY, "nobodys");
    AwaitPopup("ZizSupportPopupContent");
    EXPECT_EQ(TextOf("Message"), "Recovery token expired.");
    popups->DestroyAllPopups();

    // The answer about this one is lost.
    ControlServer("route=player/secret&faults=500");
    OpenPage(NavigationViews::POPUP_ACCOUNT_RECOVERY, "anybodys");
    // The error 500 says nothing about the link, so the client must report a network problem and
    // not an expired token.
    AwaitPopup("NetworkTimeoutPopupContent");
}

TEST_F(Options, PhotoUploadCorrectsTheNameAndReportsALostServer) {
    const auto home = Device::DataFolder() / "home";
    std::filesystem::create_directories(home);
    // Two copies of one picture: "gone.png" is deleted after it has been listed, and "amina.png"
    // is uploaded.
    for (auto* name : {"amina.png", "gone.png"}) {
        std::filesystem::copy_file(Device::ContentFolder() / "pictures/amina.png", home / name);
    }
    // The player chooses among the files of the home folder.
    const std::string homeBefore = std::getenv("HOME");
    // Runs when the test ends, even after a failure, so that later tests find the old home folder.
    // The path is held in a string, as setenv may invalidate what getenv returned.
    const Connection homeChange([=] { setenv("HOME", homeBefore.c_str(), true); });
    setenv("HOME", home.c_str(), true);
    Start();

    ChoosePhoto();
    AwaitNode("gone.png");
    // The list already shows the file, so the tap below chooses a picture that can no longer be
    // read.
    std::filesystem::remove(home / "gone.png");
    TapAndWait("gone.png");
    EXPECT_EQ(TextOf("Message"), "Couldn’t load the picture, please try again.");
    TapAndWait("Accept");

    ChoosePhoto();
    Tap("amina.png");
    AwaitPopup("UploadPhotoConfirmation");
    Tap("Card/container/Content/Name");
    Hand::Press(Key::End);
    // The name may not contain this letter. The client says so and puts a plain "e" in its place.
    Hand::Type("é");
    Hand::Press(Key::Enter);
    AwaitPopup("ErrorPopupContent");
    // The popup below has an Accept button too, so the path names the error popup.
    TapAndWait("ErrorPopupContentPopup/Card/Accept");
    EXPECT_TRUE(TextOf("Name/Inside/Text").ends_with("e")) << TextOf("Name/Inside/Text");

    // While this connection lives, requests are held back, so the upload gets no answer and must
    // end in an error popup.
    const Connection hold = HoldRequests();
    TapAndWait("Accept");
    AwaitPopup("ErrorPopupContent");
}

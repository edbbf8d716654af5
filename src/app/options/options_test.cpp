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
#include "app/startup/other_accounts.h"
#include "app/startup/testing.h"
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

struct Facebook : NoSocialNetwork {
    bool connected = false;

    bool IsAvailable() const override { return true; }
    bool IsConnected() const override { return connected; }
    Text AccessToken() const override { return connected ? Text("Ann's token") : nullptr; }
    void Login(Answer<bool> done) override {
        connected = true;
        done(true);
    }
    void Logout() override { connected = false; }
};

struct EmptyPlatformStore final : IPlatformStore {
    void Connect(Answer<Access> done) override { done(Access::Open); }
    void FetchProducts(const std::vector<Text>&, Answer<std::vector<IAPItemModel>> known) override {
        known({});
    }
    void StartPurchase(const IAPItemModel&, const Text&) override {}
    std::vector<StorePayment> Unconfirmed() const override { return {}; }
    void Confirm(const Text&) override {}
    void Restore(Answer<bool> done) override { done(false); }
};

struct Options : testing::Test, RunningGame {
    Service<ILexaroProfileService> profiles;
    Service<IAccountService> account;
    Service<IPopupsService> popups;

    void OpenSettings() { Open(NavigationViews::POPUP_PROFILE_OPTIONS); }
    void Open(NavigationViews view, const Text& id = "") {
        Service<INavigationService>()->Navigate(view, id);
        Wait(0.5);
    }
    // Returns when this popup is in front, and saves a picture of it.
    void Show(const char* popup, const char* shot) {
        Until([&] { return popups->CurrentPopupName() == popup; });
        Look(shot);
    }
    void Press(const char* node) {
        Tap(node);
        Wait(0.5);
    }
    void Rename(const char* name) {
        Tap("NameField");
        Hand::Press(Key::End);
        Hand::Press(Key::Home, true);
        Hand::Type(name);
        Hand::Press(Key::Enter);
        Wait(0.5);
    }
    void StartOnAnotherDevice() {
        Quit();
        std::filesystem::remove_all(Device::DataFolder());
        Start();
    }
    // Returns when the client has started with this account.
    void AwaitAccount(int userId) {
        Until([&] { return account->UserId() == userId && Service<IStartupService>()->IsComplete(); });
    }
};

}

TEST_F(Options, RestoringPurchasesSaysWhenNoneAreFound) {
    Start();
    CommonServiceFactory::Register<IPlatformStore>(Make<EmptyPlatformStore>());
    OpenSettings();
    Press("Restore");
    EXPECT_EQ(Reads("Message"), "No purchases were found that can be restored.");
}

TEST_F(Options, WhatThePlayerSetsIsKeptAfterARestart) {
    Start();
    Wait(1);
    Tap("SettingsButton");
    Show("ProfileOptionsPopupContent", "options");
    EXPECT_FALSE(Sees("Facebook") || Sees("Blocked") || Sees("Restore"));

    Rename("Al");
    EXPECT_EQ(Reads("Message"), "Your username needs to be at least four characters in length.");
    Press("Accept");
    EXPECT_EQ(Reads("NameField"), "Player 1");
    Rename("Wordsmith");
    Press("Rows/Sounds");

    Press("Privacy");
    Press("Searches");
    Show("PrivacyOptionsPopupContent", "privacy");
    Press("Card/Close");

    Press("Dictionaries");
    Press("English_US");
    Press("Accept");
    EXPECT_EQ(Reads("Message"), "You need to select at least one dictionary language!");
    Press("Accept");
    Press("German");
    Press("French");
    Show("DictionaryLanguagesPopupContent", "dictionaries");
    Press("About");
    Show("DictionaryLanguagesAboutPopupContent", "word-lists");
    EXPECT_NE(Reads("Card").find("Turkish word list"), std::string::npos);
    Hand::Press(Key::Back);
    Until([&] { return popups->CurrentPopupName() == "DictionaryLanguagesPopupContent"; });
    Press("Accept");

    Press("MenuLanguage");
    Show("UILanguagePopupContent", "menu-language");
    Press("German");
    Show("UILanguageChangeConfirmationPopupContent", "menu-language-confirmation");
    Press("Accept");
    Press("Card/Close");
    EXPECT_EQ(Reads("Rows/Sounds"), "Töne");
    EXPECT_NE(Reads("LockedArenas").find("Ab Level"), std::string::npos) << Reads("LockedArenas");
    Shot("options-german");

    Press("Legal");
    Show("MessagePopupContent", "legal");
    Press("Accept");
    Press("Delete");
    Show("AccountDeletionPopupContent", "deletion");

    // The pages that these popups link to exist.
    for (auto& page : {WebPages::TermsOfService(), WebPages::Privacy(), WebPages::AccountDeletion(),
             WebPages::ApplicationUpdate()}) {
        auto call = Http::Send({.url = page.Str()});
        Until([&] { return call.Ready(); });
        EXPECT_TRUE(call.Result().Ok()) << page.Str();
    }

    Quit();
    Start();
    Wait(1);  // until the server's profile has replaced the device's
    EXPECT_EQ(profiles->Self()->DisplayName(), "Wordsmith");
    EXPECT_FALSE(Service<IAudioService>()->SoundsEnabled());
    EXPECT_TRUE(profiles->Self()->PrivacyHideFromSearches && !profiles->Self()->PrivacyAppearOffline);
    EXPECT_EQ(profiles->PrimaryLanguage(), German) << "The main language is that of the menus";
    EXPECT_EQ(profiles->GameLanguages().size(), 2);
}

TEST_F(Options, WhatAnOpenPopupSetsIsSavedOnExitAndRestart) {
    auto toggleHiding = [&] {
        Open(NavigationViews::POPUP_PRIVACY_OPTIONS);
        Press("Searches");
    };
    // Whether the server hides the player from searches.
    auto isHidden = [&] {
        std::optional<bool> hidden;
        profiles->SetDirty(account->UserId());
        profiles->GetProfile(
            account->UserId(), [&](const auto& answer) { hidden = answer.Data->PrivacyHideFromSearches; });
        Until([&] { return hidden.has_value(); });
        return *hidden;
    };

    Start();
    toggleHiding();
    GameMain::TakeLeave();
    Quit();
    Start();
    EXPECT_TRUE(isHidden());

    toggleHiding();
    Service<ITeardownService>()->Teardown("test", false);
    Until([] { return !Service<IStartupService>()->IsComplete(); });
    Until([] { return Service<IStartupService>()->IsComplete(); });
    EXPECT_FALSE(isHidden());
}

TEST_F(Options, AFacebookLoginOfAnotherAccountOffersAChoice) {
    troubled = true;
    auto connect = [&] {
        auto facebook = Make<Facebook>();
        CommonServiceFactory::Register<IFacebookService>(facebook);
        OpenSettings();
        Press("Facebook");
        return facebook;
    };

    Start();
    const int ann = account->UserId();
    connect();
    EXPECT_FALSE(Service<UserService>()->User->IsGuest);

    StartOnAnotherDevice();
    const int guest = account->UserId();
    auto facebook = connect();
    Show("AccountConflictPopupContent", "conflict");
    EXPECT_TRUE(account->IsSolvingAccountConflict());

    // The player stays with the guest's account, which disconnects Facebook again.
    Press("Second");
    EXPECT_EQ(account->UserId(), guest);
    EXPECT_FALSE(facebook->connected || account->IsSolvingAccountConflict());

    // Now the player changes to Ann's account.
    Press("Facebook");
    Press("First");
    Press("Leave");
    Until([] { return Service<IStartupService>()->IsComplete(); });
    EXPECT_EQ(account->UserId(), ann);
    EXPECT_EQ(profiles->Self()->UserId, ann);

    OpenSettings();
    Press("Facebook");
    Show("FacebookDisconnectPopupContent", "disconnect");
    Press("Content/Leave");
    EXPECT_FALSE(facebook->connected);
}

TEST_F(Options, EmailAndPasswordRecoverTheAccount) {
    auto enter = [&](const char* email, const char* password) {
        OpenSettings();
        Press("Rows/Recovery");
        Tap("Address");
        Hand::Type(email);
        Tap("Password");
        Hand::Type(password);
    };

    Start();
    const int ann = account->UserId();
    enter("ann@example", "secret");
    Press("Accept");
    EXPECT_EQ(Reads("Wrong"), "This is no e-mail address.");
    Tap("Address");
    Hand::Type(".online");
    Press("Accept");
    EXPECT_EQ(Reads("Wrong"), "The password needs at least eight characters.");
    Tap("Password");
    Hand::Type("word");
    Look("email-account");
    Press("Accept");
    AwaitPopup("MessagePopupContent");
    Press("Accept");
    popups->DestroyAllPopups();

    // This isn't the account's address. The player has mistyped it, or means another account.
    enter("ben@example.online", "secretword");
    Press("Accept");
    EXPECT_TRUE(Reads("Wrong").starts_with("Your address is ann@example.online.")) << Reads("Wrong");
    popups->DestroyAllPopups();

    StartOnAnotherDevice();
    ASSERT_NE(account->UserId(), ann);
    profiles->SetDisplayName("Beate");
    enter("Ann@example.online", "secretword?");
    Press("Accept");
    Until([] { return Sees("Wrong"); });
    EXPECT_EQ(Reads("Wrong"),
        "This address is in use already, with another password. After ten wrong tries, wait a minute.");
    Look("email-taken");

    Tap("Password");
    Hand::Press(Key::Backspace);
    Press("Accept");
    AwaitPopup("AccountConflictPopupContent");
    const int guest = account->UserId();
    Press("First");
    // Without a link, nothing would lead back to the guest's account. So the client has copied one.
    Show("GuestLeavesPopupContent", "guest-leaves");
    EXPECT_EQ(Reads("Card/Accept"), "Stay Beate");
    Press("Card/Accept");
    Until(
        [&] { return !popups->IsPopupOpen() || popups->CurrentPopupName() == "ProfileOptionsPopupContent"; });
    EXPECT_EQ(account->UserId(), guest);
    const Text linkToGuest = System::Clipboard();
    popups->DestroyAllPopups();

    enter("Ann@example.online", "secretword");
    Press("Accept");
    AwaitPopup("AccountConflictPopupContent");
    Press("First");
    Press("Leave");
    AwaitAccount(ann);

    Corvane::SdkService<Corvane::CoreApi>()->OpenLink(linkToGuest);
    AwaitPopup("AccountRecoveryPopupContent");
    Press("Accept");
    AwaitAccount(guest);
}

TEST_F(Options, ARecoveryLinkShowsAndRestoresItsAccount) {
    Start();
    const int lost = account->UserId();
    OpenSettings();
    Press("Recovery");
    Press("Link");
    Until([] { return System::Clipboard().View().starts_with("lexaroqz://account/recovery?s="); });
    const Text link = System::Clipboard();

    StartOnAnotherDevice();
    ASSERT_NE(account->UserId(), lost);
    Corvane::SdkService<Corvane::CoreApi>()->OpenLink(link);
    Show("AccountRecoveryPopupContent", "recovery");
    EXPECT_THAT(Reads("Joined"), testing::MatchesRegex("Joined [A-Z][a-z]+ [0-9]+, [0-9]+"))
        << "The date must not begin with a weekday, which would be wrong in Italian";
    Press("Accept");
    Press("Leave");
    Until([] { return Service<IStartupService>()->IsComplete(); });
    EXPECT_EQ(profiles->Self()->UserId, lost);
}

// Ann opens her account by a link, on a device where somebody else has played.
TEST_F(Options, ChangingAccountsClearsThePreviousPlayersData) {
    Start();
    const int ann = account->UserId();
    Text code;
    Service<NetworkService>()->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest(
        Api::GetRecoveryCode(), [&](auto answer) { code = answer->Data->Code; }));
    Until([&] { return !code.Empty(); });

    settings["ads-enabled"] = "true";
    StartOnAnotherDevice();
    ASSERT_NE(account->UserId(), ann);

    // The guest leaves something behind in every corner of the client.
    auto desk = Service<ICustomerSupportApi>().Get().As<HelpDesk>();
    desk->Ask("How are points counted?");
    Until([&] { return desk->GetPendingNotificationsCount() == 1; });
    Service<ChatRoomService> chats;
    chats->GetOrCreateChatRoomModel("theirs", {profiles->Self()}, {});
    PlayerPrefsProxy::PutString(OwnKey("contacts:file"), "friends.vcf");
    LiveMatches::Unlock();
    const PurchaseDisplayDetails coins({{"HasCooldown", "true"}, {"CooldownMinutes", "10"}}, "FreeCoins");
    coins.StartCooldown();
    EXPECT_TRUE(coins.IsOnCooldown());
    // Once an advert was shown, the next one has to wait.
    auto whyNoAdvert = [](bool isShown) {
        AdsEligibilityService adverts;
        adverts.Config = Make<AdsConfig>();
        adverts.Config->EnableInterstitials = true;
        adverts.Config->InterstitialCooldown = TimeSpan::FromMinutes(20);
        if (isShown) adverts.Shown(AdType::INTERSTITIAL, AdsPlacement::GAUNTLET_WON_INTERSTITIAL);
        return adverts.WhyNoInterstitial(AdsPlacement::GAUNTLET_WON_INTERSTITIAL);
    };
    const Text cooldown = whyNoAdvert(/*isShown=*/true);
    EXPECT_EQ(whyNoAdvert(/*isShown=*/false), cooldown);

    Corvane::SdkService<Corvane::CoreApi>()->OpenLink("lexaroqz://account/recovery?s=" + code);
    Show("AccountRecoveryPopupContent", "recovery-here");
    Press("Accept");
    Press("Leave");
    AwaitAccount(ann);

    EXPECT_EQ(desk->GetPendingNotificationsCount(), 0);
    EXPECT_EQ(desk->Conversation().size(), 1u);  // the help desk's welcome
    EXPECT_EQ(chats->TryGetChatRoomModel("theirs"), nullptr);
    EXPECT_EQ(PlayerPrefsProxy::GetString(OwnKey("contacts:file")), "");
    EXPECT_FALSE(LiveMatches::IsUnlocked());
    EXPECT_FALSE(coins.IsOnCooldown());
    EXPECT_NE(whyNoAdvert(/*isShown=*/false), cooldown);
}

// To the server, the test's own client looks like another device of the player.
TEST_F(Options, APopupReportsPlayOnAnotherDevice) {
    Start();
    Server::Testing::Client elsewhere(EnvironmentConfig::ApiUrl.Str());
    elsewhere.token = Service<UserService>()->User->SecretKey.Str();
    elsewhere.device = "another&c_quellon_token=another";
    EXPECT_EQ(elsewhere.Failure(HttpMethod::Post, "users/setDevice"), nullptr);

    Show("MultipleDeviceErrorPopupContent", "two-devices");
    Press("Accept");
    AwaitNoPopup();
}

TEST_F(Options, TheBanPopupStaysOpenUntilTheBanEnds) {
    Start();
    BannedEvent ban;
    ban.BannedUntilUtc = Clock::Instance()->ServerTime().AddHours(30);
    for (int times = 0; times < 2; ++times) DomainEvents::Raise(ban);  // opens only one popup

    Show("BanHammerPopupContent", "ban");
    Hand::Press(Key::Back);
    Wait(0.5);
    EXPECT_EQ(popups->PopupCount(), 1);
    EXPECT_TRUE(account->IsBanned() && Sees("Countdown"));
    popups->DestroyAllPopups();
    Until([&] { return !account->IsBanned(); });

    ban.BannedUntilUtc = Clock::Instance()->ServerTime().AddSeconds(-1);
    DomainEvents::Raise(ban);
    Until([&] { return !account->IsBanned() && !popups->IsPopupOpen(); });

    ban.BannedUntilUtc = {};
    DomainEvents::Raise(ban);
    Wait(1);
    EXPECT_TRUE(account->IsBanned() && !Sees("Countdown"));
    EXPECT_EQ(Reads("Message"), "Your account has been closed for breaking the terms of service.");
}

TEST_F(Options, PopupsReportThePlayersAnswerToTheirCaller) {
    Start();
    struct Chat : ChatRoomLexaroService {
        std::vector<int> blocked{8334173};
        std::vector<int> BlockedUsers() const override { return blocked; }
        void UnBlockUser(int userId) override { std::erase(blocked, userId); }
        void UnMuteUser(int) override {}
    };
    auto chat = Make<Chat>();
    CommonServiceFactory::Register<IChatRoomLexaroService>(chat);

    // The list of blocked players.
    OpenSettings();
    Press("Blocked");
    Show("BlockListPopupContent", "block-list");
    Press("Unblock");
    EXPECT_TRUE(chat->blocked.empty() && Sees("Message"));
    popups->DestroyAllPopups();

    // The language of a new game. While this popup is open, the header doesn't lie above popups.
    Service<IRewardService> header;
    header->EnableHeader("Popups");
    std::vector<GameLocale> accepted;
    auto selector = Make<LanguageSelectorPopupContent::Config>();
    selector->AvailableLocales = {English_US, Spanish};
    selector->PrimaryLocale = English_US;
    selector->OnAcceptHandler = [&](GameLocale locale) { accepted.push_back(locale); };
    popups->OpenPopup(selector);

    EXPECT_NE(header->GetSortingLayer(), "Popups");
    Press("Spanish");
    Press("Turkish");
    Shot("selector");
    Press("Accept");
    EXPECT_EQ(accepted, std::vector{Spanish});
    EXPECT_EQ(header->GetSortingLayer(), "Popups");
    header->DisableHeader();

    // What the player allows: personal adverts, tracking and notifications.
    struct Ads : QuietAds, QuietTracking {
        std::vector<std::string> heard;
        void UpdateGdpr(bool consent) override { heard.push_back(consent ? "consent" : "no consent"); }
        void IDFAPrimerPopupRefused(IDFAPrimerPopupLaunchType) override { heard.push_back("later"); }
    };
    auto ads = Make<Ads>();
    CommonServiceFactory::Register<IAdsService>(ads);
    CommonServiceFactory::Register<IAdTrackingService>(ads);

    popups->OpenPopup(Make<DynamicGamePopupConfig>("MopubConsentPopupContent", "popups/mopubconsent.ab"));
    Press("Card/Close");
    popups->OpenPopup(Make<IDFAConsentConfig>(IDFAPrimerPopupLaunchType::START));
    Press("Later");
    popups->OpenPopup(Make<PushUpsellConfig>(PushUpsellConfig::Variants::LEXARO,
        [&](bool yes) { ads->heard.push_back(yes ? "push" : "no push"); }));
    Show("PushUpsellPopupContent", "push");
    Press("Accept");
    EXPECT_EQ(ads->heard, (std::vector<std::string>{"no consent", "later", "push"}));

    // A recovery link that is used up, and then one whose answer is lost.
    Open(NavigationViews::POPUP_ACCOUNT_RECOVERY, "nobodys");
    Show("ZizSupportPopupContent", "recovery-expired");
    EXPECT_EQ(Reads("Message"), "Recovery token expired.");
    popups->DestroyAllPopups();

    TellServer("route=player/secret&faults=500");
    Open(NavigationViews::POPUP_ACCOUNT_RECOVERY, "anybodys");
    AwaitPopup("NetworkTimeoutPopupContent");
}

TEST_F(Options, PhotoUploadCorrectsTheNameAndReportsALostServer) {
    const auto home = Device::DataFolder() / "home";
    std::filesystem::create_directories(home);
    std::filesystem::copy_file(Device::ContentFolder() / "pictures/amina.png", home / "amina.png");
    // The player chooses among the files of the home folder.
    const std::string homeBefore = std::getenv("HOME");
    const Connection homeChange([=] { setenv("HOME", homeBefore.c_str(), true); });
    setenv("HOME", home.c_str(), true);
    Start();

    ChoosePhoto();
    Tap("amina.png");
    AwaitPopup("UploadPhotoConfirmation");
    Tap("Card/container/Content/Name");
    Hand::Press(Key::End);
    Hand::Type("é");
    Hand::Press(Key::Enter);
    AwaitPopup("ErrorPopupContent");
    Press("ErrorPopupContentPopup/Card/Accept");
    EXPECT_TRUE(Reads("Name/Inside/Text").ends_with("e")) << Reads("Name/Inside/Text");

    const Connection hold = HoldRequests();
    Press("Accept");
    AwaitPopup("ErrorPopupContent");
}

/*
 * Runs the popups that ask about privacy, the terms of service, tracking and notifications, and
 * passes the answers to the services concerned. ProcessConfig fills a popup's observables from the
 * profile, its config or a service, and Fields exposes them to the screen. The privacy switches
 * are saved in one go, whereas the data sharing consent is sent on each click, and the terms popup
 * first waits for a check if a new name was entered. The yes-or-no popups share a base class that
 * turns Accept and Cancel into one answer.
 */
#include "app/games/start/game_language_popup.h"
#include "app/lobby/api/records/settings.h"
#include "app/options/api/account_popups.h"
#include "app/options/api/privacy_popups.h"
#include "app/options/popups.h"
#include "app/popups/api/toasts.h"
#include "app/startup/api/web_pages.h"
#include "base/culture.h"
#include "engine/device.h"
#include "framework/assets/api/localization_service.h"
#include "framework/shell/api/native_popups.h"
#include "metagame/api/dynamic_content_rule_service.h"
#include "metagame/api/profile_service.h"
#include "modes/api/live_pvp_service.h"
#include "platform/games/api/deep_link_service.h"
#include "sdk/ads/api/ads_service.h"
#include "sdk/analytics/api/cpra_service.h"
#include "sdk/care/api/customer_care.h"
#include "social/api/chat_room_service.h"

namespace Lexaro {

namespace {

// The settings are sent to the server together, when the popup closes or is removed.
class PrivacyOptionsPopupContent final : public PopupContent {
    // A switch, with the names under which the screen file finds its two fields.
    struct Switch {
        const char *stateName, *toggleName;
        // Both pointers must name the same setting: ProcessConfig reads the first and Settle
        // writes the second. The compiler can't notice a mix-up, since both point to bools.
        bool LexaroProfileModel::* profileMember;
        bool PrivacySettings::* settingsMember;
        Observable<bool> isOn{};
        // Captures the address of this Switch, so a copy would toggle the original. The entries
        // are therefore built in place in _switches and visited by reference.
        Observable<Action<>> toggle{[this] { isOn.Set(!isOn); }};
    };

    void Fields(ObservableBinder& binder) override {
        for (auto& each : _switches) {
            binder.Field(each.stateName, each.isOn);
            binder.Field(each.toggleName, each.toggle);
        }
        SCREEN_FIELDS(binder, _hasChat, _isLivePVPEnabled, _hasCPRA, _showCPRA, _hasTracking,
            _showTrackingNativeEntryPoint, _privacyPolicy);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        for (auto& each : _switches) each.isOn.Set(*_profiles->Self().*each.profileMember);
        _hasChat.Set(Service<IChatRoomLexaroService>()->IsAvailable());
        _isLivePVPEnabled.Set(Service<ILivePVPService>()->IsFeatureEnabled());
        _hasCPRA.Set(Service<ICPRAService>()->IsAvailable());
        _hasTracking.Set(Service<IAdTrackingService>()->CanRequestIDFAAuthorization());
    }
    void Settle() override {
        // Every switch is copied, changed or not, because the settings go out as a whole. The
        // comparison is with the profile's present values, so one switch flipped twice sends
        // nothing, while one flipped once sends all six.
        PrivacySettings settings;
        bool hasChanged = false;
        for (auto& each : _switches) {
            settings.*each.settingsMember = each.isOn;
            hasChanged |= settings.*each.settingsMember != *_profiles->Self().*each.profileMember;
        }
        if (hasChanged) _profiles->SetPrivacySettings(settings);
    }

    using Profile = LexaroProfileModel;
    // Fields, ProcessConfig and Settle loop over this table, so a new setting needs one more row
    // and a larger size. A size above the number of rows would leave null member pointers for the
    // loops to dereference. _isLiveToggleOn holds RestrictLivePVPGames unchanged, so on means
    // restricted.
    Switch _switches[6] = {
        {"_isAppearingOffline", "_toggleAppearOffline", &Profile::PrivacyAppearOffline,
            &PrivacySettings::AppearOffline},
        {"_isHidingFromSearches", "_toggleHideFromSearches", &Profile::PrivacyHideFromSearches,
            &PrivacySettings::HideFromSearches},
        {"_isHidingFromSocial", "_toggleHideFromSocial", &Profile::PrivacyHideFromSocial,
            &PrivacySettings::HideFromSocial},
        {"_isHidingSensitiveWords", "_toggleHideSensitiveWords", &Profile::PrivacyHideSensitiveWords,
            &PrivacySettings::HideSensitiveWords},
        {"_isChatGlobalMuteEnabled", "_toggleChatGlobalMute", &Profile::PrivacyChatGlobalMute,
            &PrivacySettings::ChatGlobalMute},
        {"_isLiveToggleOn", "_toggleLivePVP", &Profile::RestrictLivePVPGames,
            &PrivacySettings::RestrictLivePVPGames},
    };
    Observable<bool> _hasChat, _isLivePVPEnabled, _hasCPRA, _hasTracking;
    Observable<Action<>> _privacyPolicy{[] { System::OpenUrl(WebPages::InLanguage(WebPages::Privacy())); }};
    Observable<Action<>> _showCPRA{[] { OpenPopup(ProfilePopup("CPRAScreen")); }};
    Observable<Action<>> _showTrackingNativeEntryPoint{[] {
        Service<IAdTrackingService>()->TryPromptNativeTrackingAuthorization(
            "privacy_settings", /*goToNativeSettings=*/true);
    }};
    Service<ILexaroProfileService> _profiles;
};

class CPRAPopupContent final : public PopupContent {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _isConsentGranted, _toggleConsent);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        // Connected before the first read, so that a change in between isn't missed.
        _consentChanged = _consent->OnConsentGrantedChanged.Connect(
            [this](bool granted) { _isConsentGranted.Set(granted); });
        _isConsentGranted.Set(_consent->IsConsentGranted());
    }

    Service<ICPRAService> _consent;
    Observable<bool> _isConsentGranted;
    // Only asks the service for the opposite of the shown state. The switch itself moves when
    // OnConsentGrantedChanged reports the new value.
    Observable<Action<>> _toggleConsent{[this] { _consent->UpdateDataSharingConsent(!_isConsentGranted); }};
    Connection _consentChanged;
};

// Asks the player to accept the terms of service. A new player also enters a name and chooses a language,
// or signs in to an existing account.
class TosPopupContent final : public BaseLanguagePopup {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, TermsOfServiceParsedText, _isNewPlayer, _name, _usualName, _onNameChange,
            _nameProblem, _isNameRefused, _askAgain, _openAccount);
        BaseLanguagePopup::Fields(binder);
    }
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        _isNewPlayer.Set(ConfigAs<TosPopupConfig>().IsNewPlayer);
        _usualName.Set(_profiles->Self()->DisplayName());
        _nameProblem.Set("NAME_RULES"_text);
        AddLanguageRows(MenuLocales);
        ShowTexts();
        // The terms text is formatted once with links for one language, so it must be built again
        // when the localizations change.
        _textsUpdated = DomainEvents::RegisterDomainEventHandler<LocalizationsUpdatedEvent>(
            [this](auto&) { ShowTexts(); });
    }
    // The player may have started the game through an account recovery link, or may open one while the popup
    // is shown.
    void OnIntroComplete() override {
        // Peeks at the queue instead of emptying it, because OpenAccountRecovery removes only
        // account links and leaves the others.
        if (auto link = Service<IDeepLinkService>()->PeekQueue()) OpenAccountRecovery(*link);
        _linkActivated = DomainEvents::RegisterDomainEventHandler<DeepLinkActivatedDomainEvent>(
            [](auto& e) { OpenAccountRecovery(*e.Route); });
    }
    static void OpenAccountRecovery(DeepLinkRoute& link) {
        if (link.TopLevelRoute != TopLevelRoute::ACCOUNT) return;
        OpenPopup(Make<AccountRecoveryConfig>(link.GetNamedParam("s")));
        Service<IDeepLinkService>()->Remove(link);
    }
    void ShowTexts() {
        auto& config = ConfigAs<TosPopupConfig>();
        TermsOfServiceParsedText.Set(Format("GDPR_TOAST_LINK"_text.Localize(),
            WebPages::InLanguage(config.TermsOfServiceUrl), WebPages::InLanguage(config.LearnMoreUrl)));
        ShowCurrentLanguage(_texts->Locale());
    }
    void SelectLanguage(GameLocale locale) override {
        // The click has moved the keyboard focus away from the name field. This moves it back.
        if (_isNewPlayer) _askAgain.Raise();
        // Checked after the focus has been restored, since a click on the current language moves
        // it away as well.
        if (locale == _currentLocale) return;
        ShowCurrentLanguage(locale);
        _texts->ChangeLocale(locale, nullptr);
        _profiles->SetLanguages(locale, {locale});
    }
    void Accept() override {
        // A running timer means that an answer about the name is awaited, so further clicks are
        // ignored.
        if (_nameTimeout) return;
        if (_name.Value().Empty() || _name.Value() == _profiles->Self()->DisplayName()) {
            return PopupContent::Accept();
        }
        // The timer decides what an answer means. After 1 second it is still running, so the
        // answer goes to OnNameChecked. By 4 seconds it has fired and the name has counted as
        // free, so a late "free" needs nothing and a late "taken" is told in a toast.
        const auto result = _profiles->SetDisplayName(_name, [self = Weak(this)](bool isFree) {
            if (self && self->_nameTimeout) {
                self->OnNameChecked(isFree);
            } else if (!isFree) {
                // The popup has stopped waiting for this answer.
                ShowNameTakenToast();
            }
        });
        if (result != LexaroUsernameResultCodes::OK) return RefuseName(result);
        _nameTimeout = TickerTimeout(NameTimeoutSeconds, [this] { OnNameChecked(/*isNameFree=*/true); });
    }
    // A name with forbidden characters is replaced by the closest valid one, which another click accepts.
    void RefuseName(LexaroUsernameResultCodes result) {
        // Other results leave closestName null, as does a name without a valid neighbour. Both get
        // the plain reason instead of an offer.
        const Text closestName =
            result == LexaroUsernameResultCodes::ERROR_UNKNOWN ? ClosestValidName(_name) : nullptr;
        if (closestName == nullptr) return ShowNameProblem(NameErrorMessage(result));
        // The name is replaced before the offer is shown, because _onNameChange clears a shown
        // problem and would wipe the offer if the screen reported the replacement at once.
        _name.Set(closestName);
        ShowNameProblem({"", Format("NAME_OFFER"_text.Localize(), closestName)});
    }
    // Called with the server's answer. If none comes in time, the name counts as free.
    void OnNameChecked(bool isNameFree) {
        // Whether the answer or the timer came first, this ends the wait: Accept takes clicks
        // again after a refusal, and a later answer no longer leads here.
        _nameTimeout.Dispose();
        if (isNameFree) {
            PopupContent::Accept();
        } else {
            // It may be the player's own name, in an account from another profile.
            ShowNameProblem("WELCOME_NAME_TAKEN"_text);
        }
    }
    void ShowNameProblem(const LocalizableString& problem) {
        _nameProblem.Set(problem);
        _isNameRefused.Set(true);
        _askAgain.Raise();
    }
    static void ShowNameTakenToast() {
        auto toast = Make<LexaroToastModel>();
        toast->ToastType = ToastType::Notification;
        toast->Theme = ToastUITheme::SYSTEM_MESSAGE;
        toast->Message = "TAKEN_NAME_ERROR_POPUP_MESSAGE"_text;
        Service<IToastService>()->QueueToast(toast);
    }
    // The caller is told once the outro after an acceptance is complete, not at the click.
    void OnOutroAfterAcceptComplete() override { ConfigAs<TosPopupConfig>().OnAcceptCallback(true); }

    static constexpr double NameTimeoutSeconds = 3;

    Observable<Text> TermsOfServiceParsedText, _name;
    Observable<Text> _usualName;  // the current name, which the player keeps by entering none
    Observable<bool> _isNewPlayer, _isNameRefused;
    Observable<LocalizableString> _nameProblem;
    ObservableEvent _askAgain;
    Observable<Action<>> _onNameChange{[this] {
        // The first edit after a refusal brings back the general rules. Later edits change nothing
        // until another name is refused.
        if (!_isNameRefused) return;
        _isNameRefused.Set(false);
        _nameProblem.Set("NAME_RULES"_text);
    }};
    Observable<Action<>> _openAccount{[] { OpenPopup(Make<EmailAccountConfig>(/*offersLink=*/false)); }};
    Connection _textsUpdated, _linkActivated;
    TickerTimeout _nameTimeout;  // runs while the server is asked whether the name is free
    Service<ILexaroProfileService> _profiles;
    Service<ILocalizationService> _texts;
};

// A yes-or-no question. Closing the popup counts as "no".
class ConsentPopup : public DynamicGamePopupContent {
    void Accept() override {
        DynamicGamePopupContent::Accept();
        OnAnswered(true);
    }
    void Cancel() override {
        DynamicGamePopupContent::Cancel();
        OnAnswered(false);
    }
    // Runs after the base class has handled the click. A subclass that overrides Accept or Cancel
    // must still call the versions above, or the answer is lost.
    virtual void OnAnswered(bool yes) = 0;
};

class MopubConsentPopupContent final : public ConsentPopup {
    void OnAnswered(bool yes) override { Service<IAdsService>()->UpdateGdpr(yes); }
};

class PushUpsellPopupContent final : public ConsentPopup {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _visualState);
        ConsentPopup::Fields(binder);
    }
    void ProcessConfig() override {
        ConsentPopup::ProcessConfig();
        _visualState.Set(ConfigAs<PushUpsellConfig>().Option);
    }
    void OnAnswered(bool yes) override {
        if (yes) Service<IPushNotificationService>()->PromptForPushOrOptions();
        // The callback is optional and gets both answers, whereas only a yes leads to the
        // notification prompt.
        if (auto& callback = ConfigAs<PushUpsellConfig>().Callback) callback(yes);
    }

    Observable<PushUpsellConfig::Variants> _visualState;
};

class IDFAConsentPopupContent final : public ConsentPopup {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _showAskMeLaterButton, _bodyText);
        ConsentPopup::Fields(binder);
    }
    void ProcessConfig() override {
        ConsentPopup::ProcessConfig();
        _showAskMeLaterButton.Set(Settings::IdfaAskLaterButtonEnabled());
        _bodyText.Set({Settings::IdfaPromptAuthGateText(), {}});
        _tracking->IDFAPrimerPopupOpened(LaunchType());
    }
    void OnAnswered(bool yes) override {
        if (yes) {
            _tracking->IDFAPrimerPopupAllowed(LaunchType());
        } else {
            _tracking->IDFAPrimerPopupRefused(LaunchType());
        }
    }
    IDFAPrimerPopupLaunchType LaunchType() const { return ConfigAs<IDFAConsentConfig>().LaunchType; }

    Observable<bool> _showAskMeLaterButton;
    Observable<LocalizableString> _bodyText;
    Service<IAdTrackingService> _tracking;
};

// The operating system's own question about tracking, which only phones have.
class IDFANativePopupContent final : public NativePopupContent {
    void DisplayImpl() override {
        Service<IAdTrackingService>()->TryPromptNativeTrackingAuthorization(
            "first_startup", /*goToNativeSettings=*/false);
        // Called as soon as the request returns, without looking at a result, since this class
        // shows no popup content of its own.
        PopupDismissedHandler();
    }
};

}

void RegisterPrivacyPopups() {
    // IDFANativePopupContent isn't listed, because NamePrivacyPopups creates it directly instead
    // of naming it in a config.
    REGISTER_PARTS(CPRAPopupContent, IDFAConsentPopupContent, MopubConsentPopupContent,
        PrivacyOptionsPopupContent, PushUpsellPopupContent, TosPopupContent);
}

void NamePrivacyPopups() {
    using enum PushUpsellConfig::Variants;
    Service<IDynamicContentRuleService> rules;
    // The first name is the one the rules use. The second must match the class registered in
    // RegisterPrivacyPopups.
    rules->RegisterGamePopup("MopubConsentPopup",
        Make<DynamicGamePopupConfig>("MopubConsentPopupContent", "popups/mopubconsent.ab"));
    // Each ending gives the same content another name and variant: "Arena" makes
    // "PushUpsellPopupContentArena", which opens with ARENA. The first entry spells out std::pair,
    // so that the others can be plain braces.
    for (auto [ending, variant] :
        {std::pair{"", DEFAULT}, {"Arena", ARENA}, {"Duels", DUELS}, {"Pvp", LEXARO}}) {
        rules->RegisterGamePopup(Concat("PushUpsellPopupContent", ending), Make<PushUpsellConfig>(variant));
    }
    rules->RegisterNativePopup("NativeIDFAConsent", Make<IDFANativePopupContent>());
}

}

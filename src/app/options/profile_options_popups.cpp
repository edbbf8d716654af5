// The player's settings and the list of blocked players.
// Settings that this device or the server doesn't support are hidden.
#include "app/options/popups.h"
#include "app/startup/api/identity_providers.h"
#include "app/startup/api/version_extension.h"
#include "app/startup/api/web_pages.h"
#include "engine/device.h"
#include "engine/input_field.h"
#include "framework/assets/api/audio_service.h"
#include "framework/assets/api/localization_service.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/observer.h"
#include "framework/mvvm/view_model.h"
#include "framework/shell/brand_controller.h"
#include "metagame/api/player_service.h"
#include "metagame/api/profile_service.h"
#include "modes/api/streamline_service.h"
#include "platform/foundation/names.h"
#include "platform/network/network_request_factory.h"
#include "platform/network/network_service.h"
#include "platform/services/api/account_service.h"
#include "platform/services/api/iap_service.h"
#include "sdk/care/api/customer_care.h"
#include "social/api/chat_room_service.h"
#include "social/api/contacts.h"
#include "social/api/facebook_connect_event.h"

namespace Lexaro {

// Copies what the services report into observables that the screen binds to. A switch changes its
// service first, and ShowSettings then reads the state again. Connecting an account and restoring
// purchases finish later through callbacks, which hold the popup weakly because it may have closed
// by then. A typed name goes to the profile service, and its result passes through OpenNameError,
// which can offer a corrected spelling or explain the error. In the block list, each row lifts the
// block itself and then asks the popup around it to drop the player.
static const char* NameErrorPrefix(LexaroUsernameResultCodes result) {
    using enum LexaroUsernameResultCodes;
    if (result == ERROR_TOOSHORT) return "TOO_SHORT";
    if (result == ERROR_TOOLONG) return "TOO_LONG";
    if (result == ERROR_PROFANITY) return "BAD_WORD";
    return "INVALID";
}

// Builds the text key from the result: ERROR_TOOSHORT gives "TOO_SHORT_NAME_ERROR_POPUP_MESSAGE".
// OK would give the INVALID text as well, so callers must rule it out first.
LocalizableString NameErrorMessage(LexaroUsernameResultCodes result) {
    return {Concat(NameErrorPrefix(result), "_NAME_ERROR_POPUP_MESSAGE"), {}};
}

// Returns the first plain spelling that the profile service accepts, or a null text if there is
// none.
Text ClosestValidName(const Text& name) {
    const bool isGerman = Service<ILocalizationService>()->Locale() == GameLocale::German;
    // In German, "ü" becomes "ue". "Juergen" may be too long where "Jurgen" isn't, so both are tried.
    for (const Text plain : {PlainName(Trim(name), isGerman), PlainName(Trim(name))}) {
        // A candidate equal to the input is skipped, since offering the refused name again would
        // be no help. The comparison uses the untrimmed input, so for " Anna " the plain "Anna"
        // counts as a different name and can be offered.
        if (plain != name &&
            Service<ILexaroProfileService>()->IsNameValid(plain) == LexaroUsernameResultCodes::OK) {
            return plain;
        }
    }
    return nullptr;
}

// Passed to SetDisplayName as its callback. It uses nothing of the settings popup, so the answer
// may arrive after that popup has closed.
void ShowErrorIfNameIsTaken(bool isFree) {
    if (!isFree) OpenErrorPopup("TAKEN_NAME_ERROR_POPUP_TITLE"_text, "TAKEN_NAME_ERROR_POPUP_MESSAGE"_text);
}

void OpenNameError(LexaroUsernameResultCodes result, const Text& name) {
    using enum LexaroUsernameResultCodes;
    // Only ERROR_UNKNOWN leads to a search for another spelling. A name that is too short, too
    // long or profane gets the message about that problem instead.
    const Text closestName = result == ERROR_UNKNOWN ? ClosestValidName(name) : nullptr;
    if (closestName != nullptr) {
        auto question = Make<ErrorPopupContent::Config>();
        question->localizedTitle = "INVALID_NAME_ERROR_POPUP_TITLE"_text;
        question->localizedMessage = "NAME_OFFER"_text;
        // Takes the place of {0} in the NAME_OFFER text, so the player sees the exact name that
        // the main button would set.
        question->Args = closestName;
        question->mainButtonLocalizationKey = "NAME_OFFER_TAKE";
        // The button is pressed after this function has returned, so the name is captured by
        // value. The result of SetDisplayName isn't looked at here because ClosestValidName has
        // already had OK for this name. Only a name that is taken still has to be reported.
        question->mainButtonCallback = [closestName] {
            Service<ILexaroProfileService>()->SetDisplayName(closestName, ShowErrorIfNameIsTaken);
        };
        question->isCloseButtonVisible = true;
        return OpenPopup(question);
    }
    // ERROR_UNKNOWN arrives here when no spelling could be offered, and then gets the texts that
    // begin with INVALID.
    if (result != OK && result != ERROR_INVALID) {
        OpenErrorPopup(
            {Concat(NameErrorPrefix(result), "_NAME_ERROR_POPUP_TITLE"), {}}, NameErrorMessage(result));
    }
}

namespace {

class ProfileOptionsPopupContent final : public PopupContent {
    using Self = ProfileOptionsPopupContent;

public:
    static void Describe(PartFields& f) {
        PopupContent::Describe(f);
        PART_FIELDS(f, Self, _nameInputField);
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _player, _name, _submitNewName, _userIDparams, _copyUserID, _userIDisCopied,
            _copyDisplayName, _versionNumber);

        SCREEN_FIELDS(binder, _isSoundsEnabled, _toggleSounds, _isTileTrailEnabled, _toggleTileTrails,
            _hasPush, _isPushEnabled, _goToNativePushNotificationsSettings, _uiLocale, _primaryLocale,
            _moreLocales, _hasBlockedUsers, _canChangeMode, _changeGameMode);

        SCREEN_FIELDS(binder, _hasFacebook, _isFBConnected, _connectToFacebook, _hasPlatform,
            _isPlatformGameCenterConnected, _connectToPlatformGameCenter, _isSIWAActive, _isSIWASignedIn,
            _connectToSIWA, _isAddressBookEnabled, _isAddressBookConnected, _connectToAddressBook);

        SCREEN_FIELDS(binder, _hasHelp, _hasPurchases, _restorePurchases, _openEmailAccount, _termsOfService,
            _legal, _openAccountDeletionPopup);
        PopupContent::Fields(binder);
    }

    // Fills what stays the same while the popup is open, registers for changes from outside, and
    // leaves the rest to ShowSettings.
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        _player.Set(_profiles->Self());
        _name.Set(_profiles->Self()->DisplayName());
        _userIDparams.Set(Concat(_account->UserId()));
        _versionNumber.Set(VersionExtension::DisplayVersionFull());
        _connections += DomainEvents::RegisterDomainEventHandler<LexaroProfileEvent>([this](auto& e) {
            // While the field has the focus, the event is ignored. Otherwise a profile update
            // arriving in the middle of typing would replace the player's text.
            if (e.Model == _profiles->Self() && !_nameInputField->IsFocused()) {
                _name.Set(e.Model->DisplayName());
            }
        });
        _connections += DomainEvents::RegisterDomainEventHandler<FacebookDetachedEvent>(
            [this](auto&) { _isFBConnected.Set(false); });
        _connections += DomainEvents::RegisterDomainEventHandler<AddressBookConnectedStatusChangedEvent>(
            [this](auto&) { ShowSettings(); });
        ShowSettings();
    }
    // Also called when a popup that was opened from here closes: it may have changed what is shown.
    void OnEnabled() override {
        // Without a config there is nothing to refresh yet. ProcessConfig calls ShowSettings
        // itself once there is one.
        if (popupConfig) ShowSettings();
    }
    void OnIntroComplete() override {
        // Set when the popup was opened for changing the name. The field gets the focus only after
        // the intro has ended.
        if (ConfigAs<ProfileOptionsConfig>().InstantNameSelection) _nameInputField->Focus();
    }

    // Reads the state from the services again, so it can be called at any time and as often as
    // needed. It leaves _name alone, so a refresh doesn't discard a name that is being typed.
    void ShowSettings() {
        _isSoundsEnabled.Set(_audio->SoundsEnabled());
        _isTileTrailEnabled.Set(_profiles->Self()->SettingIsTileTrailEnabled);
        _hasPush.Set(_push->IsAvailable());
        _isPushEnabled.Set(_push->IsPushEnabled());
        _uiLocale.Set(Service<ILocalizationService>()->Locale());
        _primaryLocale.Set(_profiles->PrimaryLanguage());
        size_t languageCount = _profiles->GameLanguages().size();
        // With three languages this gives "+2", with one an empty text. The check also covers an
        // empty list: the count is unsigned, so 0 - 1 would wrap around to a huge number.
        _moreLocales.Set(languageCount > 1 ? Concat('+', languageCount - 1) : "");
        _hasBlockedUsers.Set(!Service<IChatRoomLexaroService>()->BlockedUsers().empty());
        _canChangeMode.Set(Service<IStreamlineGameModeService>()->ShouldShowSettingsChoice());

        _hasFacebook.Set(Service<IFacebookService>()->IsAvailable());
        _isFBConnected.Set(_account->IsFacebookConnected());
        _hasPlatform.Set(
            Service<IMobilePlatformService>()->Platform() != IMobilePlatformService::PlatformType::NONE);
        // Either state counts as connected, and ConnectToPlatformGameCenter then does nothing.
        _isPlatformGameCenterConnected.Set(
            _account->IsMobilePlatformConnected() || _account->IsMobilePlatformAttached());
        _isSIWAActive.Set(Service<AppleSigninService>()->IsServiceAvailable());
        // Reads _isSIWAActive, so it must come after the line that sets it. An account with Apple
        // attached is still shown as not signed in where the service is unavailable.
        _isSIWASignedIn.Set(_isSIWAActive && _account->IsSignInWithAppleAttached());
        _isAddressBookEnabled.Set(_addressBook->IsEnabled());
        // Other players can find this player by a verified phone number.
        _isAddressBookConnected.Set(
            _addressBook->IsEnabled() && Service<ILexaroProfileService>()->Self()->IsPhoneNumberVerified);
        _hasHelp.Set(Service<ICustomerSupportApi>()->IsAvailable());
        _hasPurchases.Set(Service<IIAPService>()->CanRestore());
    }

    void SubmitNewName() {
        using enum LexaroUsernameResultCodes;
        // Keeps the typed text, because _name is overwritten below and OpenNameError needs the
        // original to find a similar spelling.
        const Text name = _name;
        // An empty or unchanged name counts as OK, so nothing is sent and no error opens.
        bool unchanged = name.Empty() || name == _profiles->Self()->DisplayName();
        auto result = unchanged ? OK : _profiles->SetDisplayName(name, ShowErrorIfNameIsTaken);
        // Puts the profile's current name back into the field. After an empty or refused entry,
        // the player sees the name that still applies.
        _name.Set(_profiles->Self()->DisplayName());
        // The name can be submitted while the popup is closing, and then no further popup is
        // opened.
        if (!IsBeingClosed()) OpenNameError(result, name);
    }

    void CopyUserIDToClipboard() {
        System::CopyText(_userIDparams.Value());
        _userIDisCopied.Set(true);
    }

    void ToggleSounds() {
        _audio->SetSoundsEnabled(!_audio->SoundsEnabled());
        // Both settings are sent together, so the tile trail setting is passed along unchanged.
        // SoundsEnabled already returns the new value here, because the audio service was switched
        // first.
        _profiles->ChangePlayerSettings(
            {_audio->SoundsEnabled(), _profiles->Self()->SettingIsTileTrailEnabled});
        ShowSettings();
    }

    void TogglePush() {
        // Asks for the opposite of what is shown. ShowSettings then reads the service again, so
        // the switch follows what the service reports and not what was asked for.
        _push->SetPushEnabled(!_isPushEnabled);
        ShowSettings();
    }

    void ToggleTileTrails() {
        // The sound setting is taken from the profile and passed along, as ChangePlayerSettings
        // expects both values.
        _profiles->ChangePlayerSettings({_profiles->Self()->SettingIsAudioEnabled, !_isTileTrailEnabled});
        ShowSettings();
    }

    // Ignores further calls until the connection has succeeded or failed, and then updates the rows.
    void ConnectOnce(const Function<void(Answer<bool>)>& startConnecting) {
        // Sets the flag and returns its old value in one step. The flag is shared, so a Facebook
        // connection in progress also holds back Game Center and Apple.
        if (std::exchange(_isConnecting, true)) return;
        // The outcome isn't needed here, since ShowSettings asks the account service for it. Every
        // path of startConnecting must end by calling this answer, or the buttons stay blocked
        // while the popup is open.
        startConnecting([self = Weak(this)](bool) {
            if (!self) return;
            self->_isConnecting = false;
            self->ShowSettings();
        });
    }
    void OnFacebookButtonPressed() {
        // When connected, the same button leads to disconnecting. This doesn't go through
        // ConnectOnce, so it works even while another connection is in progress.
        if (_isFBConnected) return OpenPopup(ProfilePopup("FacebookDisconnectPopupContent"));
        ConnectOnce([this](Answer<bool> done) {
            // The user ID is read before connecting starts, so the event carries the ID from the
            // moment of the click. The callback doesn't use the popup, so the event is published
            // even if the popup has closed.
            _account->ConnectFacebook([user = _account->UserId(), done = std::move(done)](bool connected) {
                AnalyticsModule().Publish(FacebookConnectEvent(
                    user, FacebookConnectEvent::ProfilePopupOptions, InteractionType::CLICK, connected));
                done(connected);
            });
        });
    }
    void ConnectToPlatformGameCenter() {
        if (!_isPlatformGameCenterConnected) {
            ConnectOnce([this](Answer<bool> done) {
                _account->ConnectMobilePlatform(std::move(done), /*forceUI=*/true);
            });
        }
    }
    void ConnectToSIWA() {
        if (!_isSIWASignedIn) {
            ConnectOnce([this](Answer<bool> done) { _account->ConnectSignInWithApple(std::move(done)); });
        }
    }

    void RestorePurchase() {
        if (std::exchange(_isRestoringPurchases, true)) {
            return Log::Info("ProfileOptionsPopupContent.RestorePurchase :: it's busy");
        }
        // The result is shown even if the settings have been closed meanwhile. Only resetting the
        // flag needs the popup to exist.
        Service<IIAPService>()->RestoreTransaction([self = Weak(this)](bool restored) {
            if (self) self->_isRestoringPurchases = false;
            if (restored) {
                OpenPopup(ProfilePopup("RestoreTransactionPopupContent"));
            } else {
                OpenErrorPopup("OPTIONS_RESTORE"_text, "RESTORE_FAILED_TEXT"_text);
            }
        });
    }

    static void GoToLegal() {
        auto notice = Make<MessagePopupContent::Config>();
        bool isKestrow = Service<BrandController>()->GetBrand(false) == GameBrand::KESTROW;
        // Every brand other than KESTROW gets the second text.
        notice->localizedMessage =
            isKestrow ? "LEGAL_TRADEMARKLINE_KESTROW"_text : "LEGAL_TRADEMARKLINE_VELMORA"_text;
        OpenPopup(notice);
    }

    Service<ILexaroProfileService> _profiles;
    Service<IAccountService> _account;
    Service<IAudioService> _audio;
    Service<IPushNotificationService> _push;
    Service<IAddressBookService> _addressBook;

    Weak<InputField> _nameInputField;
    Observable<Ref<LexaroPlayerModel>> _player;
    Observable<Text> _name, _userIDparams, _versionNumber;
    Observable<GameLocale> _uiLocale, _primaryLocale;
    Observable<Text> _moreLocales;  // "+2": the number of game languages besides the primary one
    Observable<bool> _userIDisCopied, _isSoundsEnabled, _isTileTrailEnabled, _isPushEnabled;
    Observable<bool> _isFBConnected, _isPlatformGameCenterConnected, _isSIWASignedIn, _isAddressBookConnected;
    Observable<bool> _hasPush, _hasBlockedUsers, _canChangeMode, _hasHelp, _hasPurchases;
    Observable<bool> _hasFacebook, _hasPlatform, _isSIWAActive, _isAddressBookEnabled;

    Observable<Action<>> _submitNewName{{this, &Self::SubmitNewName}};
    Observable<Action<>> _copyUserID{{this, &Self::CopyUserIDToClipboard}};
    Observable<Action<>> _copyDisplayName{[this] { System::CopyText(_profiles->Self()->DisplayName()); }};
    Observable<Action<>> _toggleSounds{{this, &Self::ToggleSounds}};
    Observable<Action<>> _toggleTileTrails{{this, &Self::ToggleTileTrails}};
    Observable<Action<>> _goToNativePushNotificationsSettings{{this, &Self::TogglePush}};
    Observable<Action<>> _changeGameMode{[] { Service<IStreamlineGameModeService>()->OpenSettingsChoice(); }};
    Observable<Action<>> _connectToFacebook{{this, &Self::OnFacebookButtonPressed}};
    Observable<Action<>> _connectToPlatformGameCenter{{this, &Self::ConnectToPlatformGameCenter}};
    Observable<Action<>> _connectToSIWA{{this, &Self::ConnectToSIWA}};
    // Doesn't use ConnectOnce. The rows are updated by AddressBookConnectedStatusChangedEvent, for
    // which ProcessConfig has registered.
    Observable<Action<>> _connectToAddressBook{[this] {
        _addressBook->StartAddressBookUIFlow(AddressBookIntegrationPoint::PLAYER_PROFILE_SETTINGS);
    }};
    Observable<Action<>> _restorePurchases{{this, &Self::RestorePurchase}};
    Observable<Action<>> _openEmailAccount{[] { OpenPopup(Make<EmailAccountConfig>(/*offersLink=*/true)); }};
    Observable<Action<>> _termsOfService{
        [] { System::OpenUrl(WebPages::InLanguage(WebPages::TermsOfService())); }};
    Observable<Action<>> _legal{[] { GoToLegal(); }};
    Observable<Action<>> _openAccountDeletionPopup{
        [] { OpenPopup(ProfilePopup("AccountDeletionPopupContent")); }};

    // Shared by Facebook, Game Center and Apple, so only one of them connects at a time.
    bool _isConnecting = false;
    bool _isRestoringPurchases = false;  // while purchases are being restored
    // The handlers registered in ProcessConfig capture a bare this, so their connections belong to
    // the popup and mustn't outlive it.
    Connections _connections;
};

class BlockListPopupContent final : public PopupContent {
public:
    // Called by a row after it has unblocked its player. The list is changed in place and not
    // loaded again, and the flag turns false with the last player.
    void RemovePlayer(Ref<LexaroPlayerModel> player) {
        _players.Remove(player);
        _hasBlockedUsers.Set(_players.Count() > 0);
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _players, _hasBlockedUsers);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        auto blocked = Service<IChatRoomLexaroService>()->BlockedUsers();
        // A first answer from the IDs alone, so that the list doesn't look empty while the players
        // are loading. The callback corrects it if no player could be loaded.
        _hasBlockedUsers.Set(!blocked.empty());
        Service<ILexaroPlayerService>()->GetPlayers(blocked, [self = Weak(this)](const auto& players) {
            if (!self) return;
            for (auto& player : players) self->_players.Add(player);
            self->_hasBlockedUsers.Set(!players.empty());
        });
    }

    ObservableList<Ref<LexaroPlayerModel>> _players;
    Observable<bool> _hasBlockedUsers;
};

class BlockedUserRowVM final : public ViewModel<LexaroPlayerModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _playerModel, _name, _removeUserFromBlockList);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        _playerModel.Set(Model());
        _name.Set(Model()->DisplayName());
    }
    void RemoveUserFromBlockList() {
        Service<IChatRoomLexaroService> chat;
        // Blocking and muting are separate in the chat service, so both are lifted.
        chat->UnBlockUser(Model()->UserId);
        chat->UnMuteUser(Model()->UserId);
        // Looks for the popup among the parents, so the row works only inside a
        // BlockListPopupContent.
        node->GetInParents<BlockListPopupContent>()->RemovePlayer(Model());
    }

    Observable<Ref<LexaroPlayerModel>> _playerModel;
    Observable<Text> _name;
    Observable<Action<>> _removeUserFromBlockList{{this, &BlockedUserRowVM::RemoveUserFromBlockList}};
};

}

// The classes are in an unnamed namespace, so other files can't refer to them directly and open
// these popups by class name.
void RegisterProfileOptionsPopups() {
    REGISTER_PARTS(ProfileOptionsPopupContent, BlockListPopupContent, BlockedUserRowVM);
}

}

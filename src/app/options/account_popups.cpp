/*
 * Implements the popups in which players link, recover, switch, leave or delete an account, or
 * learn that they are banned. Typically, Fields binds observables to the names that the screen
 * uses, ProcessConfig fills them from the configuration, and Accept, Cancel or Settle carries out
 * the decision. Answers to requests can arrive after a popup has closed, so the callbacks that
 * touch a popup hold it weakly and check its state first. The recovery and e-mail popups keep
 * their pending request in a field, which Settle empties to withdraw it.
 */
#include "app/options/api/account_popups.h"

#include "app/options/known_accounts.h"
#include "app/options/popups.h"
#include "app/startup/api/web_pages.h"
#include "base/awaited.h"
#include "base/culture.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "engine/device.h"
#include "framework/mvvm/main.h"
#include "framework/mvvm/observable_list.h"
#include "framework/mvvm/view_model.h"
#include "framework/shell/api/loading_screen_service.h"
#include "metagame/api/player_service.h"
#include "metagame/api/profile_service.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/names.h"
#include "platform/network/api/network_health_service.h"
#include "platform/network/network_service.h"
#include "platform/services/api/account_service.h"
#include "platform/services/user_service.h"
#include "sdk/care/api/customer_care.h"
#include "social/api/facebook_connect_event.h"

namespace Lexaro {

namespace {

class AccountDeletionPopupContent final : public PopupContent {
    // Nothing is deleted here. The popup only opens a web page in the player's language and then
    // closes as usual.
    void Accept() override {
        System::OpenUrl(WebPages::InLanguage(WebPages::AccountDeletion()));
        PopupContent::Accept();
    }
};

// The popup lists two accounts. The fields named _current belong to the first one: this device's account if
// it is already connected to Facebook, otherwise the conflicting account.
class AccountConflictPopupContent final : public PopupContent {
    struct Account {
        Observable<Ref<LexaroPlayerModel>> player;
        Observable<Text> name;
        Observable<int> level;
        Observable<bool> isSocial, isOnDevice;
        Observable<Action<>> choose;
    };

    void Fields(ObservableBinder& binder) override {
        binder.Field("_currentAccount", _first.player);
        binder.Field("_currentDisplayName", _first.name);
        binder.Field("_currentLevel", _first.level);
        binder.Field("_currentSocial", _first.isSocial);
        binder.Field("_currentIsOnDevice", _first.isOnDevice);
        binder.Field("_chooseCurrentAccount", _first.choose);
        binder.Field("_conflictAccount", _second.player);
        binder.Field("_conflictDisplayName", _second.name);
        binder.Field("_conflictLevel", _second.level);
        binder.Field("_conflictSocial", _second.isSocial);
        binder.Field("_conflictIsOnDevice", _second.isOnDevice);
        binder.Field("_chooseConflictAccount", _second.choose);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        auto& config = ConfigAs<AccountConflictConfig>();
        // If the device's account isn't connected to Facebook, the conflicting account goes to
        // _first and is shown in the _current fields. So these names don't tell which account is
        // on the device. Only isOnDevice does.
        const bool isDeviceFirst = config.currentPlayer->IsFacebookConnected();
        ShowAccount(isDeviceFirst ? _first : _second, config.currentPlayer, /*isOnDevice=*/true);
        ShowAccount(isDeviceFirst ? _second : _first, config.conflictPlayer, /*isOnDevice=*/false);
    }
    void ShowAccount(Account& account, const Ref<LexaroPlayerModel>& player, bool isOnDevice) {
        account.player.Set(player);
        account.name.Set(player->DisplayName());
        account.level.Set(player->Level);
        account.isSocial.Set(player->IsFacebookConnected());
        account.isOnDevice.Set(isOnDevice);
        // The action depends on the account and not on its place in the popup. Choosing the
        // device's account cancels, so onAction gets false; choosing the other one accepts, so it
        // gets true. Swapping _first and _second doesn't change the answer.
        account.choose.Set(isOnDevice ? _onCancelPopup : _onAcceptPopup);
    }
    // The answer is given after the popup has disappeared, because switching accounts restarts the client.
    void OnOutroAfterAcceptComplete() override { ConfigAs<AccountConflictConfig>().onAction(true); }
    void OnOutroAfterCancelComplete() override { ConfigAs<AccountConflictConfig>().onAction(false); }

    Account _first, _second;
};

// The accept button keeps the current account, and the Leave link gives it up.
class GuestLeavesPopupContent final : public PopupContent {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _name, _linkFile, _leave);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        auto& name = ConfigAs<GuestLeavesConfig>().Name;
        _name.Set(name);
        _linkFile.Set(ConfigAs<GuestLeavesConfig>().LinkFile);
        acceptButtonString = Format("ACCOUNT_LEAVE_STAY"_text.Localize(), name);
    }
    // Only the _leave action sets the flag, so every other way of closing the popup reports that
    // the player stays.
    void Settle() override { ConfigAs<GuestLeavesConfig>().OnDecided(_isLeaving); }

    Observable<Text> _name, _linkFile;
    Observable<Action<>> _leave{[this] {
        // Must come before Accept, because Settle reads the flag while the popup closes. In the
        // other order, a player who leaves could be reported as staying.
        _isLeaving = true;
        Accept();
    }};
    bool _isLeaving = false;
};

class AccountRecoveryPopupContent final : public PopupContent {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _account, _accountName, _level, _xpPercent, _joinedDate, _hasJoinedDate,
            _isLoading, _isBusy);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        using Player = Ref<LexaroPlayerModel>;
        auto onPlayerLoaded = [self = Weak(this)](const Player& player, const Ref<Error>& error) {
            // The player may have closed the popup while the request was running. Then nothing is
            // shown, and no error popup appears for a link that no longer matters.
            if (!self || self->IsBeingClosed()) return;
            if (player) return self->ShowPlayer(player);
            // A link without a code has no account, either.
            const bool hasNoAccount =
                Errors::General::UserNotFound.Is(error) || Errors::General::EntityNotFound.Is(error);
            if (hasNoAccount) return self->CloseWithErrorPopup(/*expired=*/true);
            // The server couldn't be asked, so the link may still be valid.
            self->PopupContent::Cancel();
            NetworkHealthHelper::ShowNetworkTimeoutPopup();
        };
        Service<ILexaroPlayerService>()->GetBySecret(Secret(), onPlayerLoaded);
    }
    void ShowPlayer(const Ref<LexaroPlayerModel>& player) {
        _isLoading.Set(false);
        _isBusy.Set(false);
        _account.Set(player);
        _accountName.Set(player->DisplayName());
        _level.Set(player->Level);
        _xpPercent.Set(player->XpPercent());
        _hasJoinedDate.Set(bool(player->AccountCreated));
        // The date can be missing. Then _joinedDate stays unset, and _hasJoinedDate tells the
        // screen so.
        if (player->AccountCreated) {
            _joinedDate.Set(Format("SCORE_JOINED"_text.Localize(), player->AccountCreated->ToLocalTime()));
        }
    }

    void Accept() override {
        // _isBusy starts as true and only ShowPlayer clears it. So beyond this line the account
        // has been loaded, and _account.Value() can be used without a check. The flag then stays
        // set, so a second click does nothing.
        if (_isBusy) return;
        _isBusy.Set(true);
        // Nothing is lost by recovering the account that is already in use, so no confirmation is needed.
        if (_account.Value()->UserId == Service<IAccountService>()->UserId()) return RecoverAccount();
        Service<IAccountService>()->ConfirmLeaving([self = Weak(this)](bool leaves) {
            if (!self || self->IsBeingClosed() || self->_beingDestroyed) return;
            if (leaves) {
                self->RecoverAccount();
            } else {
                // The base class closes the popup silently. The Cancel of this class would open an
                // error popup, though the player has merely decided to stay.
                self->PopupContent::Cancel();
            }
        });
    }
    void RecoverAccount() {
        _recoveryRequest = Service<IAccountService>()->PostAccountRecovery(
            Secret(), [self = Weak(this)](const Ref<Error>& error) {
                // Settle empties _recoveryRequest, so an answer that comes after the request was
                // withdrawn is ignored even if the popup still exists.
                if (!self || !self->_recoveryRequest) return;
                self->_loading->StopLoading(self.Get());
                if (error) {
                    self->CloseWithErrorPopup(Errors::Users::ExpiredAccountRecoveryLink.Is(error));
                } else {
                    self->PopupContent::Accept();
                }
            });
        // The loading screen gets the popup's cancel action, so the player can give up while the
        // request is running. It is stopped by the answer, or by OnDisabled if the popup goes
        // first.
        _loading->StartLoading(this, _onCancelPopup);
    }
    // Cancelling isn't silent: it leads to the error popup with the support button. Code that
    // should close without it calls PopupContent::Cancel directly.
    void Cancel() override { CloseWithErrorPopup(/*expired=*/false); }
    void OnDisabled() override { _loading->StopLoading(this); }
    // Withdraws a request that is still waiting: a player who closes the popup keeps the current account.
    void Settle() override {
        // The field is emptied before the request is cancelled. If cancelling calls back at once,
        // the callback finds no request and returns. A second call of Settle does nothing.
        if (auto request = std::exchange(_recoveryRequest, nullptr)) request->Cancel();
    }

    void CloseWithErrorPopup(bool isExpired) {
        // Several paths lead here, such as a cancel and a failed request. Only the first one may
        // open an error popup.
        if (IsBeingClosed()) return;
        // Names the base class because this class's own Cancel would call this method again.
        PopupContent::Cancel();
        auto error = Make<ZizErrorPopupContent::SupportConfig>();
        error->localizedTitle =
            isExpired ? "ACCOUNTRECOVERYEXPIRE_TITLE"_text : "ACCOUNTRECOVERYERROR_TITLE"_text;
        error->localizedMessage =
            isExpired ? "ACCOUNTRECOVERYEXPIRE_MESSAGE"_text : "ACCOUNTRECOVERYERROR_MESSAGE"_text;
        error->isCloseButtonVisible = true;
        error->CustomerSupportButtonModel = CustomerSupportButtonModel::Default();
        error->CustomerSupportButtonModel.IsVisible = Service<ICustomerSupportApi>()->IsAvailable();
        error->UpdateAnalyticsData(PopupContentAnalyticsModel::AccountRecovery());
        OpenPopup(error);
    }
    const Text& Secret() const { return ConfigAs<AccountRecoveryConfig>().RecoverySecret; }

    Observable<Ref<LexaroPlayerModel>> _account;
    Observable<Text> _accountName, _joinedDate;
    Observable<int> _level;
    Observable<float> _xpPercent;
    Observable<bool> _hasJoinedDate, _isLoading{true}, _isBusy{true};
    // Empty until the player accepts, and again after Settle. The callback takes an empty field as
    // a sign that its answer is no longer wanted.
    Ref<NetworkRequest> _recoveryRequest;
    Service<ILoadingScreenService> _loading;
};

// Links the account to an e-mail address and a password, or copies a recovery link. Either lets the player
// return to the account later. A new player signs in to an existing account here instead. Those who have
// played on this computer only need to click their name.
class EmailAccountPopupContent final : public PopupContent {
public:
    static void Describe(PartFields& f) {
        PopupContent::Describe(f);
        PART_FIELDS(f, EmailAccountPopupContent, _list);
    }
    // Signs in as a player from the list.
    void SignInAs(int userId) {
        // The list may have appeared just before the click, which was then meant for a field below it.
        constexpr double minReadingSeconds = 0.5;
        if (Frame::Now() - _listedAt < minReadingSeconds) return;
        // Tests and sets the flag in one step, so a double click sends one request.
        // OnRequestAnswered clears it again.
        if (std::exchange(_isBusy, true)) return;
        // ListPlayers stores a secret for each player before it shows the rows, so at() finds the
        // id of any row.
        _linkRequest = _account->PostAccountRecovery(_secretsByUser.at(userId),
            [self = Weak(this), userIdBefore = _account->UserId()](const Ref<Error>& error) {
                if (self && self->IsOpen()) self->OnRequestAnswered(error, userIdBefore);
            });
    }

private:
    static constexpr size_t MinPasswordLength = 8;

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _email, _password, _isPasswordShown, _togglePassword, _explanation, _ownName,
            _isRefused, _refusal, _hasLink, _copyRecoveryLink, _players, _hasPlayers);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        const bool offersLink = ConfigAs<EmailAccountConfig>().OffersLink;
        if (!offersLink) titleLocalizationKey = "WELCOME_KNOWN";
        PopupContent::ProcessConfig();
        _explanation.Set(offersLink ? "EMAIL_ACCOUNT_TEXT"_text : "EMAIL_ACCOUNT_SIGN_IN"_text);
        _ownName.Set(Service<ILexaroProfileService>()->Self()->DisplayName());
        // From here on, _hasLink also tells the mode of the popup: true for linking this account,
        // false for signing in to another. OwnAddress and OnRequestAnswered depend on it.
        _hasLink.Set(offersLink);
        if (!offersLink) _routines.Start(ListPlayers());
    }
    bool IsOpen() const { return !IsBeingClosed() && !_beingDestroyed; }
    // Lists those whose accounts the server still knows under their secrets. A folder may come from another
    // computer or an older backup.
    Routine ListPlayers() {
        using Player = Ref<LexaroPlayerModel>;
        const std::vector<Text> secrets = FindAccountSecrets();
        // All requests are sent before the first answer is awaited, so they run side by side. The
        // loop below awaits them by index, so the list keeps the order of the secrets, whichever
        // answer comes first.
        std::vector<Awaited<Player>> owners(secrets.size());
        for (size_t i = 0; i < secrets.size(); ++i) {
            // The error is ignored. A lookup that fails gives an empty owner, which is skipped
            // below, so one bad secret doesn't spoil the list.
            Service<ILexaroPlayerService>()->GetBySecret(secrets[i],
                [setOwner = owners[i].Callback()](const Player& owner, const auto&) { setOwner(owner); });
        }
        std::vector<Player> players;
        for (size_t i = 0; i < secrets.size(); ++i) {
            const Player owner = co_await owners[i];
            // The account in use is left out as well, since signing in to it would change nothing.
            if (!owner || owner->UserId == _account->UserId()) continue;
            // Other players' surnames are shortened, but here, a family must be able to tell its names apart.
            owner->AddFlag(LexaroPlayerFlags::FB_FRIEND);
            // Two secrets may lead to the same player. try_emplace then keeps the first secret and
            // returns false, so the player gets only one row.
            const bool isNew = _secretsByUser.try_emplace(owner->UserId, secrets[i]).second;
            if (isNew) players.push_back(owner);
        }
        // Without anyone to choose from, the popup remains a plain form for address and password,
        // with its first explanation.
        if (players.empty()) co_return;
        _explanation.Set("EMAIL_ACCOUNT_CHOOSE"_text);
        _players.AddRange(players);
        _hasPlayers.Set(true);
        _listedAt = Frame::Now();
        constexpr float rowHeight = 88, gap = 8;
        constexpr float maxHeight = 328;  // cuts the fourth row in two, which shows that there are more
        // There is no gap after the last row. Two players need 2 * 96 - 8 = 184. Four would need
        // 376, which is cut to 328: three rows with their gaps take 288, and 40 of the fourth
        // row's 88 remain visible.
        const float fullHeight = float(players.size()) * (rowHeight + gap) - gap;
        _list->SetSizeKeepingAnchors(/*axis=*/1, std::min(fullHeight, maxHeight));
    }
    void Accept() override {
        const Text email = Trim(_email.Value().View());
        if (_isBusy) return;
        if (!LooksLikeEmailAddress(email)) return ShowRefusal("EMAIL_ACCOUNT_NO_ADDRESS");
        // Counts code points instead of bytes, so a character that takes several bytes counts
        // once.
        if (CodePoints(_password.Value()).size() < MinPasswordLength) {
            return ShowRefusal("EMAIL_ACCOUNT_SHORT_PASSWORD");
        }
        const Text current = OwnAddress();
        // An account without an address has nothing to replace, and the same address in other
        // letter case is no change. When signing in, OwnAddress is empty, so no confirmation is
        // asked for there.
        const bool isReplacement = !current.Empty() && !EqualIgnoreCase(email, current);
        if (isReplacement && !ConfirmReplacement(current, email)) return;
        // Set only after all checks have passed, so each return above leaves the popup ready for
        // another try. OnRequestAnswered clears it.
        _isBusy = true;
        _isRefused.Set(false);
        // The service gets this test, too, so it can ask whether the popup is still open before it
        // goes on.
        auto isWanted = [self = Weak(this)] { return self && self->IsOpen(); };
        auto onAnswered = [self = Weak(this), isWanted, userIdBefore = _account->UserId()](
                              const Ref<Error>& error) {
            if (isWanted()) self->OnRequestAnswered(error, userIdBefore);
        };
        if (ConfigAs<EmailAccountConfig>().OffersLink) {
            // Only this request is kept, so Settle can withdraw it. When signing in by e-mail
            // there is none to withdraw, and isWanted alone tells that the popup has closed.
            _linkRequest = _account->ConnectEmail(email, _password, isWanted, onAnswered);
        } else {
            _account->SignInByEmail(email, _password, isWanted, onAnswered);
        }
    }
    // A new address must be confirmed by a second click. The first one shows a warning and returns false.
    bool ConfirmReplacement(const Text& current, const Text& email) {
        // The new address is remembered at once, even if it only leads to a warning. Whoever is
        // warned about one address and then types another is warned again, and also when going
        // back to the first.
        const Text lastReplacement = std::exchange(_warnedAddress, email);
        if (!EqualIgnoreCase(email, lastReplacement)) {
            _warnedAt = Frame::Now();
            _refusal.Set(Format("EMAIL_ACCOUNT_REPLACES"_text.Localize(), current));
            _isRefused.Set(true);
            return false;
        }
        // A double click doesn't confirm: the player can't have read the warning yet.
        constexpr double minReadingSeconds = 1;
        // An early click leaves _warnedAt as it was, so the time keeps running. After a warning at
        // 10.0 seconds, a click at 10.4 is refused and one at 11.0 confirms.
        return Frame::Now() - _warnedAt >= minReadingSeconds;
    }
    // The e-mail address of the player's account. Empty if it has none, or if the popup is used to sign in.
    Text OwnAddress() const {
        const auto& user = Service<UserService>()->User;
        return _hasLink && user ? user->Email : Text();
    }
    void OnRequestAnswered(const Ref<Error>& error, int userIdBefore) {
        // Cleared before the errors are looked at, because most of them leave the popup open for
        // another try.
        _isBusy = false;
        if (Errors::Sessions::InvalidLogin.Is(error)) {
            // The same error has two meanings. While linking, the address is taken and this
            // password doesn't fit it. While signing in, address and password match no account.
            return ShowRefusal(_hasLink ? "EMAIL_ACCOUNT_TAKEN" : "EMAIL_ACCOUNT_UNKNOWN");
        }
        if (Errors::Users::InvalidEmailAddress.Is(error)) return ShowRefusal("EMAIL_ACCOUNT_NO_ADDRESS");
        if (Errors::General::UserCancelledOperation.Is(error)) return Cancel();
        if (Errors::Users::ExpiredAccountRecoveryLink.Is(error)) {
            return OpenErrorPopup("ACCOUNTRECOVERYEXPIRE_TITLE"_text, "ACCOUNTRECOVERYEXPIRE_MESSAGE"_text);
        }
        // Any other error leaves the popup and its input in place, so the player can try again
        // once the network is back.
        if (error) return NetworkHealthHelper::ShowNetworkTimeoutPopup();
        PopupContent::Accept();
        // The player has switched to another account, so the client restarts.
        if (_account->UserId() != userIdBefore) return;
        // Reached only if the user id is unchanged, so the account was linked and not switched.
        // The notice opens after this popup has been accepted.
        auto notice = Make<MessagePopupContent::Config>();
        notice->localizedMessage = "EMAIL_ACCOUNT_KEPT"_text;
        OpenPopup(notice);
    }
    void Settle() override {
        // Withdraws a link by e-mail or a sign-in from the list, since both are kept in this
        // field.
        if (auto request = std::exchange(_linkRequest, nullptr)) request->Cancel();
    }
    // The link leads back to this account if the player ever loses access to it.
    void CopyRecoveryLink() {
        // Shares the flag with Accept and SignInAs, so none of the three can start while another
        // one waits for its answer.
        if (std::exchange(_isBusy, true)) return;
        _account->CopyRecoveryLink([self = Weak(this)](bool copied) {
            // Only the flag needs the popup. The result is shown even if the popup has closed
            // meanwhile, because the player still has to know whether there is a link to paste.
            if (self) self->_isBusy = false;
            if (!copied) return OpenErrorPopup("OPTIONS_RECOVERY"_text, "OPTIONS_RECOVERY_FAILED"_text);
            auto notice = Make<MessagePopupContent::Config>();
            notice->localizedMessage = "OPTIONS_RECOVERY_COPIED"_text;
            OpenPopup(notice);
        });
    }

    void ShowRefusal(const char* reason) {
        _refusal.Set(LocalizableString{reason}.Localize());
        _isRefused.Set(true);
    }

    Service<IAccountService> _account;
    Ref<NetworkRequest> _linkRequest;
    Observable<Text> _email{""}, _password{""}, _refusal, _ownName;
    Observable<LocalizableString> _explanation;
    Observable<bool> _isPasswordShown, _isRefused, _hasLink;
    Observable<Action<>> _togglePassword{[this] { _isPasswordShown.Set(!_isPasswordShown); }};
    Observable<Action<>> _copyRecoveryLink{{this, &EmailAccountPopupContent::CopyRecoveryLink}};
    bool _isBusy = false;
    Text _warnedAddress = "";  // the new address that the last warning was about
    double _warnedAt = 0;

    // With sorting off, the rows stay in the order in which ListPlayers added them.
    ObservableList<Ref<LexaroPlayerModel>> _players{/*disableSorting=*/true};
    Observable<bool> _hasPlayers;
    Weak<RectTransform> _list;
    double _listedAt = 0;  // when the list appeared
    std::map<int, Text> _secretsByUser;  // open the accounts of _players
    Routines _routines;
};

// A row for one player in the list of EmailAccountPopupContent. It knows no secret: a click hands
// the user id to the popup, which looks the secret up. The row must lie below such a popup,
// because it finds it through its parents.
class KnownPlayerRowVM final : public ViewModel<LexaroPlayerModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _player, _name, _level, _signIn);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        _player.Set(Model());
        _name.Set(Model()->DisplayName());
        _level.Set(Model()->Level);
    }

    Observable<Ref<LexaroPlayerModel>> _player;
    Observable<Text> _name;
    Observable<int> _level;
    Observable<Action<>> _signIn{
        [this] { node->GetInParents<EmailAccountPopupContent>()->SignInAs(Model()->UserId); }};
};

class BanHammerPopupContent final : public PopupContent {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _banType, _timer, _timerEnd, _hasSupport);
        PopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        using enum BanType;
        PopupContent::ProcessConfig();
        auto& config = ConfigAs<BanHammerConfig>();
        BanType type = config.banType;
        // EXPIRATION_DERIVED becomes SUSPENSION if there is an end date, otherwise PERM. A type
        // that is given explicitly is kept, whatever the date says.
        if (type == EXPIRATION_DERIVED) type = config.banExpiration ? SUSPENSION : PERM;
        _banType.Set(type);
        _timer.Set(config.banExpiration);
        _hasSupport.Set(Service<ICustomerSupportApi>()->IsAvailable());
    }
    // Ends the client instead of closing the popup, so a banned player can't go on by accepting.
    void Accept() override { Main::Quit(); }
    void OnTimerEnd() {
        // If the time runs out while the popup is closing anyway, onExpiration isn't called.
        if (IsBeingClosed()) return;
        ConfigAs<BanHammerConfig>().onExpiration();
        Cancel();
    }

    Observable<BanType> _banType;
    Observable<std::optional<DateTime>> _timer;
    Observable<Action<>> _timerEnd{{this, &BanHammerPopupContent::OnTimerEnd}};
    Observable<bool> _hasSupport;
};

class FacebookConnectPopupContent final : public DynamicGamePopupContent {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _contentType);
        DynamicGamePopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        DynamicGamePopupContent::ProcessConfig();
        _contentType.Set(ConfigAs<FacebookConnectConfig>().ContentType);
    }
    void Accept() override {
        // The popup begins to close before the connection is made, so the callback below uses
        // nothing of it. It captures only the user id from before the attempt, under which the
        // event is reported even if connecting changes the account.
        DynamicGamePopupContent::Accept();
        Service<IAccountService> account;
        account->ConnectFacebook([user = account->UserId()](bool connected) {
            AnalyticsModule().Publish(FacebookConnectEvent(
                user, FacebookConnectEvent::FacebookPopup, InteractionType::IMPRESSION, connected));
        });
    }

    Observable<FBUpsellType> _contentType;
};

class FacebookDisconnectPopupContent final : public PopupContent {
    void Accept() override {
        // The connection may already be gone when the player accepts. Then only the popup closes.
        if (Service<IAccountService> account; account->IsFacebookConnected()) account->DisconnectFacebook();
        PopupContent::Accept();
    }
};

}

// The classes above are in an unnamed namespace, so other files can't name them and depend on this
// registration. A new popup or row class has to be added to the list.
void RegisterAccountPopups() {
    REGISTER_PARTS(AccountConflictPopupContent, AccountDeletionPopupContent, AccountRecoveryPopupContent,
        BanHammerPopupContent, EmailAccountPopupContent, FacebookConnectPopupContent,
        FacebookDisconnectPopupContent, GuestLeavesPopupContent, KnownPlayerRowVM);
}

}

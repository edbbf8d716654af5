/*
 * Links the player's account to Facebook, the mobile platform or an e-mail address, and settles
 * what happens if that identity belongs to another account. The user service gets the identity
 * with two handlers: one loads the other profile and lets the player choose, the other takes the
 * result. A guest who wants to switch must first confirm in ConfirmLeaving, which saves a link
 * back. If the user id has changed in the end, the client restarts. Init connects this to events
 * for logins, profiles and bans, keeps the error reports up to date and adds console commands.
 */
#include "app/startup/account_service.h"

#include <unistd.h>

#include "app/options/api/account_popups.h"
#include "app/popups/api/error_popups.h"
#include "app/popups/file_chooser.h"
#include "app/startup/api/auth_service.h"
#include "app/startup/api/game_loader_service.h"
#include "base/files.h"
#include "base/numbers.h"
#include "engine/device.h"
#include "framework/assets/api/audio_service.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/game_console.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/dynamic_game_popup.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/teardown_events.h"
#include "framework/shell/api/teardown_service.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/records/vanity.h"
#include "metagame/api/reward_popups.h"
#include "metagame/api/vanity_models.h"
#include "metagame/api/vanity_service.h"
#include "metagame/api/records/dynamic_content.h"
#include "platform/foundation/api/common_constants.h"
#include "platform/foundation/api/error_reporter.h"
#include "platform/foundation/api/records/account_recovery.h"
#include "platform/foundation/api/records/account_routes.h"
#include "platform/foundation/api/records/statistics.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/data_event_service.h"
#include "platform/foundation/errors.h"
#include "platform/network/api/records/banned_event.h"
#include "platform/network/network_request_factory.h"
#include "platform/network/network_service.h"
#include "sdk/analytics/api/framework_events.h"
#include "sdk/core/core_api.h"
#include "sdk/core/service_factory.h"
#include "sdk/core/service_host.h"

namespace Lexaro {

// Opens a popup even while the popups service is paused.
static void OpenPopupDespitePause(Ref<PopupConfig> config) {
    Service<IPopupsService>()->OpenPopup(
        std::move(config), /*forceNew=*/false, /*opened=*/nullptr, /*ignorePause=*/true);
}
// The callers use this once another account has taken over, so the disk cache is cleared along
// with the running client.
static void RestartClient(const Text& reason) {
    Service<ITeardownService>()->Teardown(reason, /*clearDiskCache=*/true);
}
static void ReportUserValue(const Text& name, const Text& value) {
    Service<Corvane::IErrorReporterApi>()->SetCustomData("user", name, value);
}
// A bare string literal as the second argument would select this overload, since a pointer
// converts to bool before it converts to a class. Wrap such values in Text.
static void ReportUserValue(const Text& name, bool flag) {
    // The explicit Text leads to the overload above. Without it, this function would call itself
    // endlessly.
    ReportUserValue(name, Text(flag ? "True" : "False"));
}

void AccountService::Init() {
    // The header is a function, so the session token is read when the header is asked for and not
    // fixed at the time of Init.
    Corvane::SdkService<Corvane::ServiceHost>()->SessionHeader = [] {
        return std::pair(std::string(CommonConstants::Api::SessionTokenHeaderKey),
            Service<NetworkService>()->SessionToken.Str());
    };
    _connections += DomainEvents::RegisterDomainEventHandler<UserLoggedInEvent>([this](auto& e) {
        // Must be set before ReportUser, which sends this flag too.
        _isNewUser = e.IsNewUser;
        ReportUser();
    });
    // The flag belongs to one login. After a teardown it stays false until the next
    // UserLoggedInEvent sets it again.
    _connections +=
        DomainEvents::RegisterDomainEventHandler<TeardownStartEvent>([this](auto&) { _isNewUser = false; });
    _connections += DomainEvents::RegisterDomainEventHandler<UserLoggedOutEvent>(
        [](auto&) { Corvane::SdkService<Corvane::CoreApi>()->SetProfileUserId(nullptr); });
    _connections += DomainEvents::RegisterDomainEventHandler<LexaroProfileInitEvent>([this](auto& e) {
        ReportUserValue("Level", Concat(e.Model->Level));
        // The account keeps this setting, so the player may have changed it on another device.
        Service<IAudioService>()->SetSoundsEnabled(e.Model->SettingIsAudioEnabled);
        // Depends on _isNewUser from the login event, and needs the profile service to have its
        // profile, whose name it may change.
        ApplyPlatformName();
    });
    _connections += DomainEvents::RegisterDomainEventHandler<LevelUpEvent>(
        [](auto& e) { ReportUserValue("Level", Concat(e.CurrentLevel)); });
    _connections += DomainEvents::RegisterDomainEventHandler<UserSwitchDomainEvent>([this](auto& e) {
        // Handles the response in the event as if the player had just logged in. An error leaves
        // the client running as it is.
        _user->HandleUserLoginResponse(
            Response::Success<UserLoginResponse>(e.UserLoginResponse), [](const Ref<Error>& error) {
                if (!error) RestartClient("UserSwitchDomainEvent");
            });
    });
    _connections += DomainEvents::RegisterDomainEventHandler<UserNukeDomainEvent>(
        [](auto&) { Log::Info("User nuked, please restart"); });
    _connections += DomainEvents::RegisterDomainEventHandler<BannedEvent>([this](auto& e) {
        // Further ban events are ignored while the ban popup is up. The popup's callback lowers
        // the flag again, so a later ban is shown.
        if (std::exchange(_isBanned, true)) return;
        OpenPopupDespitePause(
            Make<BanHammerConfig>(BanType::EXPIRATION_DERIVED, e.BannedUntilUtc, [self = Weak(this)] {
                if (self) self->_isBanned = false;
            }));
    });
    AddCommands();
    // The player may have logged in before this service was listening, in which case no login
    // event would come to trigger the report.
    ReportUser();
}

// Adds the player to error reports. They must never contain the player's e-mail address.
void AccountService::ReportUser() {
    if (!_user->IsLoggedIn()) return;
    Corvane::SdkService<Corvane::CoreApi>()->SetProfileUserId(Concat(UserId()));
    ReportUserValue("id", Concat(UserId()));
    ReportUserValue("Name", _user->User->Name);
    ReportUserValue("DisplayName", _user->User->DisplayName);
    ReportUserValue("IsGuest", _user->User->IsGuest);
    ReportUserValue("IsNewUser", _isNewUser);
    // The key ends with the user id, for example "startup-block-config-settings42" for user 42. So
    // this is about the first start of this account on the device, and a second account counts as
    // new here.
    ReportUserValue(
        "IsFirstDeviceStartup", !PlayerPrefsProxy::HasKey(Concat("startup-block-config-settings", UserId())));
}

Ref<NetworkRequest> AccountService::PostAccountRecovery(const Text& secret, Answer<Ref<Error>> callback) {
    return _user->RecoverAccount(secret, [callback = std::move(callback)](const Ref<Error>& error) {
        if (error) Log::Warn("PostAccountRecovery returned error", {{"error_message", error->Message}});
        // The caller gets its answer first, because the restart tears down the client around it.
        // After an error there is no restart, and the player can try again.
        callback(error);
        if (!error) RestartClient("Account recovered");
    });
}

// Answers with a link that signs in to this account, or with an empty text if the server gives none.
static void RequestRecoveryLink(Answer<Text> onReceived) {
    auto onCodeReceived = [onReceived = std::move(onReceived)](
                              const Ref<ResponseOf<AccountRecoveryInfo>>& answer) {
        // A failed request and a successful one without data are treated alike, so callers need to
        // test just for an empty text.
        const bool hasCode = answer->IsSuccess && answer->Data;
        onReceived(hasCode ? "lexaroqz://account/recovery?s=" + answer->Data->Code : Text());
    };
    Service<NetworkService>()->QueueNetworkRequest(
        NetworkRequestFactory::CreateNetworkRequest(Api::GetRecoveryCode(), std::move(onCodeReceived)));
}

void AccountService::CopyRecoveryLink(Answer<bool> onCopied) {
    RequestRecoveryLink([onCopied = std::move(onCopied)](const Text& link) {
        // Without a link the clipboard keeps what it had, and the caller is told false.
        if (!link.Empty()) System::CopyText(link);
        onCopied(!link.Empty());
    });
}

// Adds a line to the file, unless it has the link already. Returns false if the link can't be saved.
static bool SaveRecoveryLink(const std::filesystem::path& file, const Text& name, const Text& link) {
    // Three cases follow: an existing file that can't be read stops here, a missing file counts as
    // empty and is created, and a readable one is extended.
    const auto saved = ReadFile(file);
    // A file that can't be read may hold the only way back to another account, so it isn't replaced.
    if (!saved && std::filesystem::exists(file)) return false;
    const std::string lines = saved ? std::string(saved->begin(), saved->end()) : "";
    // A link that is already in the file counts as saved, and the file isn't written again.
    const bool hasLink = lines.find(link.View()) != lines.npos;
    // The newest link comes first, because older ones may have been used already.
    return hasLink || WriteFile(file, Concat(name, ": ", link, '\n', lines));
}

// Asks a guest before his account is left behind, since without a link he couldn't return to it.
// For a registered player, or if nobody is signed in, the answer is true at once.
void AccountService::ConfirmLeaving(Answer<bool> onDecided) {
    // A guest who is still asked to accept the terms of service has just arrived, and loses nothing.
    if (!_user->User || !_user->User->IsGuest || Service<GameLoaderService>()->ShowTOS) {
        return onDecided(true);
    }
    RequestRecoveryLink([self = Weak(this), onDecided = std::move(onDecided)](const Text& link) mutable {
        if (!self || !self->_user->User) return;
        // _user->User has the name from the account's creation, the profile has the current one.
        const Text name = Service<ILexaroProfileService>()->Self()->DisplayName();
        // The clipboard is empty when the program has ended, so the link is also saved.
        const auto file = Device::DataFolder() / "recovery.txt";
        // The file comes first: the clipboard is touched once the link is safely written, and a
        // failure of either the request or the file leads to the notice below.
        if (!link.Empty() && SaveRecoveryLink(file, name, link)) {
            System::CopyText(link);
            return OpenPopupDespitePause(
                Make<GuestLeavesConfig>(name, Device::PathToShow(file), std::move(onDecided)));
        }
        auto notice = Make<ErrorPopupContent::Config>();
        notice->localizedTitle = "ACCOUNT_LEAVE_TITLE"_text;
        notice->localizedMessage = "ACCOUNT_LEAVE_FAILED"_text;
        notice->Args = name;
        OpenPopupDespitePause(notice);
        // Without a saved link the guest stays in his account. The notice merely explains this, so
        // the answer doesn't wait until it is closed.
        onDecided(false);
    });
}

// Gives a new account the player's name on the mobile platform. Accounts that aren't new keep
// their name, as the player may have chosen it. An empty name or "Uninitialized" is not taken
// over.
void AccountService::ApplyPlatformName() {
    Text name = _platform->PlayerName();
    if (_isNewUser && _platform->IsConnected() && !name.Empty() && name != "Uninitialized") {
        Service<ILexaroProfileService>()->SetDisplayName(name);
    }
}

// ---- Another identity ----

bool AccountService::IsSignInWithAppleAttached() const {
    // Either sign is enough: the flag stored on this device or the entry in the account's own list
    // of identities.
    return PlayerPrefsProxy::GetBool("IsSignInWithAppleActive") || IsAttached(SsoType::SignInWithApple);
}

void AccountService::ConnectFacebook(Answer<bool> onFinish, Function<void()> onBeforeAttach) {
    // The second half of the connection, run at once if Facebook has a session with a token, or
    // else after the login.
    Answer<bool> attach = [self = Weak(this), onFinish = std::move(onFinish),
                              onBeforeAttach = std::move(onBeforeAttach)](bool success) mutable {
        if (!self) return;
        // A login can report success and still leave no token. There would be nothing to attach,
        // so this counts as a failure.
        if (!success || self->_facebook->AccessToken().Empty()) {
            self->Log().Error("Failed to login to Facebook");
            return onFinish(false);
        }
        // Set as soon as Facebook has given a token, before the server has accepted the link.
        PlayerPrefsProxy::PutBool(IAuthService::FacebookActiveKey, true);
        // Runs after a successful login and directly before the request, so a cancelled login
        // doesn't trigger it.
        if (onBeforeAttach) onBeforeAttach();
        self->_user->AttachFacebookAccessToken(self->_facebook->AccessToken(),
            self->MakeConflictHandler(Provider::FACEBOOK),
            self->MakeAttachedHandler(Provider::FACEBOOK, std::move(onFinish)));
    };
    if (_facebook->IsConnected() && !_facebook->AccessToken().Empty()) {
        attach(true);
    } else {
        _facebook->Login(std::move(attach));
    }
}

void AccountService::DisconnectFacebook() {
    _facebook->Logout();
    // The session on the device is ended in any case, but the link on the server can be removed
    // only for a signed-in user.
    if (_user->IsLoggedIn()) _user->LogoutFromSso(SsoType::Facebook, nullptr);
}

void AccountService::ConnectMobilePlatform(Answer<bool> callback, bool forceUI) {
    _platform->Login(
        [self = Weak(this), callback = std::move(callback)](bool success) mutable {
            // If the service is gone by the time the platform answers, the caller still hears
            // false.
            if (self && success) {
                self->AttachMobilePlatform(std::move(callback));
            } else {
                callback(false);
            }
        },
        forceUI);
}

void AccountService::AttachMobilePlatform(Answer<bool> callback) {
    Provider provider = _platform->Platform();
    // Game Center identifies the player by a signed request, while the branch below works with a
    // token.
    if (provider == Provider::GAME_CENTER) {
        return _user->AttachGameCenter(_platform->GCAuthRequest(), MakeConflictHandler(provider),
            MakeAttachedHandler(provider, std::move(callback)));
    }
    // Having nothing to attach is no failure, so the caller gets true and can go on.
    if (_platform->Token().Empty() || _platform->PlatformDisabledForUser()) return callback(true);
    // AttachGooglePlay calls either `onNoAccount` or its last callback, so both share the answer.
    auto sharedCallback = Make<Answer<bool>>(std::move(callback));
    auto onNoAccount = [self = Weak(this), sharedCallback] {
        (*sharedCallback)(true);
        if (self) self->AssociateUserWithMobilePlatform();
    };
    _user->AttachGooglePlay(_platform->Token(), MakeConflictHandler(provider), onNoAccount,
        MakeAttachedHandler(provider, [sharedCallback](bool success) { (*sharedCallback)(success); }));
}

void AccountService::AssociateUserWithMobilePlatform() {
    if (_platform->Token().Empty()) return;
    // AttachGooglePlay may have sent the present token already, so a fresh one is fetched for the
    // update. The present one merely shows that the player is signed in to the platform.
    _platform->RefreshToken([self = Weak(this)](const Text& token) {
        // Checked when the token arrives, because the service may have gone in the meantime.
        // Platforms other than Google Play have no use for this request.
        if (!self || token.Empty() || self->_platform->Platform() != Provider::GOOGLE_PLAY) return;
        auto request = Make<GooglePlayGamesRequest>();
        request->AuthCode = token;
        self->_user->Update(request, nullptr);
    });
}

void AccountService::ConnectSignInWithApple(Answer<bool> callback) {
    Log().Warn("Sign in with Apple not available in non-iOS builds.");
    callback(false);
}

// First tries to add the address to the current account. If the address is taken, the same e-mail
// and password are used to sign in to the account that has it.
Ref<NetworkRequest> AccountService::ConnectEmail(
    const Text& email, const Text& password, Function<bool()> isWanted, Answer<Ref<Error>> callback) {
    auto request = Make<UserUpdateRequest>();
    request->Email = email;
    request->Password = password;
    return _user->Update(request,
        [self = Weak(this), email, password, isWanted = std::move(isWanted), callback = std::move(callback)](
            const Ref<Error>& error) mutable {
            // Success and errors other than EmailInUse go straight to the caller.
            if (!self || !Errors::Users::EmailInUse.Is(error)) return callback(error);
            // The player may have given up while the first request was running. Then he must not
            // be led into another account, and the caller gets UserCancelledOperation.
            if (!isWanted()) return callback(Errors::General::UserCancelledOperation);
            self->SignInByEmail(email, password, std::move(isWanted), std::move(callback));
        });
}

void AccountService::SignInByEmail(
    const Text& email, const Text& password, Function<bool()> isWanted, Answer<Ref<Error>> callback) {
    // The id is noted here, before the request. If it was 12 and is 34 afterwards, the player has
    // switched and the client restarts; if it is still 12, the client goes on.
    auto onAttached = [before = UserId(), self = Weak(this), callback = std::move(callback)](
                          const Ref<Error>& error) {
        callback(error);
        if (!error && self && self->UserId() != before) {
            RestartClient("Account switched after account conflict");
        }
    };
    // Provider::NONE stands for e-mail here: there is no session with a provider to end if the
    // player decides to stay.
    _user->AttachEmail(
        email, password, MakeConflictHandler(Provider::NONE, std::move(isWanted)), std::move(onAttached));
}

UserService::ErrorCallback AccountService::MakeAttachedHandler(Provider provider, Answer<bool> callback) {
    return [self = Weak(this), provider, before = UserId(), callback = std::move(callback)](
               const Ref<Error>& error) {
        if (!self) return;
        if (error) self->Log().Warn(error->Message);
        // As in SignInByEmail, the answer comes before the restart, so the caller can still react
        // to it.
        callback(!error);
        if (error) return;
        if (self->UserId() != before) {
            RestartClient("Account switched after account conflict");
        } else if (provider == Provider::FACEBOOK) {
            // Raised if Facebook was added to the same account. After a switch the restart takes
            // its place.
            FacebookAttachedEvent::Raise();
        }
    };
}

UserService::UserFound AccountService::MakeConflictHandler(Provider provider, Function<bool()> isWanted) {
    return [self = Weak(this), provider, isWanted = std::move(isWanted)](
               Ref<UserLoginResponse> other, Answer<bool> answer) mutable {
        // To find out who owns the identity, UserService has signed in to the other account, and the
        // server has assigned this device to it. If the player stays, this must be undone.
        Answer<bool> shouldSwitch = [answer = std::move(answer)](bool switches) {
            if (!switches) {
                // Queued before the answer is passed on, so the device is claimed back for every
                // refusal, whether it came from the player, from a missing profile or from
                // isWanted.
                Service<NetworkService>()->QueueNetworkRequest(
                    NetworkRequestFactory::CreateNetworkRequest(Api::SetDevice(), nullptr));
            }
            answer(switches);
        };
        // The login response is not enough for the popup, which shows both profiles, so the other
        // one is loaded first.
        Service<ILexaroProfileService>()->GetProfile(other->Id,
            [self, provider, isWanted = std::move(isWanted), shouldSwitch = std::move(shouldSwitch)](
                const auto& conflict) mutable {
                if (!self) return;
                // Asked once the profile has arrived, because loading takes time and the player
                // may have left. Without an isWanted the question is shown in any case.
                if (isWanted && !isWanted()) return shouldSwitch(false);
                if (conflict.Data) {
                    return self->ShowAccountConflictPopup(conflict.Data, provider, std::move(shouldSwitch));
                }
                self->Log().Error(
                    "An error occured attaching your Facebook Account to you Kindrel Profile. Please try again later.");
                // Without the other profile the player couldn't compare the accounts, so he stays
                // in his own.
                shouldSwitch(false);
            });
    };
}

void AccountService::ShowAccountConflictPopup(
    Ref<LexaroProfileModel> conflict, Provider provider, Answer<bool> shouldSwitch) {
    FacebookConflictEvent::Raise();
    // An account with Sign in with Apple isn't exchanged for one with Facebook. The player isn't
    // asked: the event is logged, Facebook is signed out and the switch refused.
    if (conflict->IsFacebookConnected() && IsSignInWithAppleAttached()) {
        ScreenInteractionEvent event;
        event.InteractionType = EnumName(InteractionType::IMPRESSION);
        event.InteractionCategory = "profile";
        event.ScreenName = "conflict_in_profiles";
        event.EntityName = "from_siwa_to_fb";
        Service<IDataEventService>()->Publish(event);
        _facebook->Logout();
        return shouldSwitch(false);
    }
    // The player is signing in from the terms of service, which offer this to players who already have
    // an account. There is no need to ask again.
    if (provider == Provider::NONE && Service<GameLoaderService>()->ShowTOS) return shouldSwitch(true);
    // Set after the early exits, which show no popup. It stays true until onDecided runs, and so
    // also while a guest is confirming that he leaves.
    _isSolvingAccountConflict = true;
    // Signs out of the identity whose account the player didn't choose. Otherwise, the next start would
    // ask the same question again.
    Answer<bool> onDecided = [self = Weak(this), provider, shouldSwitch = std::move(shouldSwitch)](
                                 bool switched) {
        if (!self) return;
        self->_isSolvingAccountConflict = false;
        // Facebook is given up if it caused the conflict and the player stays, or if something
        // else caused it and he switches. In the other two cases the mobile platform is signed
        // out, if it is connected. After an e-mail conflict, staying signs out of nothing.
        const bool isFacebookGivenUp = (provider == Provider::FACEBOOK) != switched;
        if (isFacebookGivenUp) {
            self->_facebook->Logout();
        } else if (provider != Provider::NONE && self->_platform->IsConnected()) {
            self->_platform->Logout();
        }
        shouldSwitch(switched);
    };
    // Choosing the other account isn't final yet. ConfirmLeaving gives the last word, so a guest
    // who changes his mind there ends up with false, just as if he had chosen to stay.
    auto onChosen = [self = Weak(this), onDecided = std::move(onDecided)](bool switches) mutable {
        if (self && switches) {
            self->ConfirmLeaving(std::move(onDecided));
        } else {
            onDecided(false);
        }
    };
    OpenPopupDespitePause(Make<AccountConflictConfig>(
        Service<ILexaroProfileService>()->Self(), std::move(conflict), std::move(onChosen)));
}

// Turns a level into the words "stars" and the number of stars that the player lacks for it. A command gets
// them in place of "level 5". Returns nothing if the player has reached the level already.
static GameConsole::Words StarsUpTo(const Text& level) {
    auto number = ParseNumber<int>(level);
    if (!number) return {};
    // If the level starts at 400 stars and the player has 370, the command gets "stars" and "30".
    const int requiredXp = Service<ILevelUpService>()->GetMinMaxXP(*number).Min;
    const int ownXp = Service<ILexaroProfileService>()->Self()->Xp;
    // A level that starts below 1 star is rejected, so a level starting at 0 counts as invalid
    // too.
    if (requiredXp < 1) {
        Log::Error("Invalid level specified", {{"passed_level", level}});
    } else if (ownXp >= requiredXp) {
        Log::Error("Already past or on this level");
    } else {
        return {"stars", Concat(requiredXp - ownXp)};
    }
    return {};
}

void AccountService::AddCommands() {
    // Wraps a command so that it gets a print function which logs under the command's name. The
    // name is kept as a pointer, so it must outlive the command, as a literal does.
    auto add = [this](const char* name, const char* description,
                   Function<void(std::function<void(const Text&)> print)> run) {
        auto print = [name](const Text& message) {
            Log::Warn("Console_Output", {{"command", name}, {"message", message}});
        };
        // The command is moved into a shared object, so copies of the callback all run the same
        // one.
        _connections += GameConsole::AddCallback(
            name, [print, run = Make<decltype(run)>(std::move(run))] { (*run)(print); }, description);
    };
    add("Account-display-user-info", "Who is signed in", [this](auto print) {
        if (auto& user = _user->User) {
            print(Concat("UserId  : ", user->Id, "\nIsGuest : ", user->IsGuest ? "True" : "False",
                "\nName    : ", user->Name));
        } else {
            print("User is not logged in!");
        }
    });
    add("Account-display-user-xp", "How far he is from the next level", [](auto) {
        auto self = Service<ILexaroProfileService>()->Self();
        // Logs the total needed for the next level, not the difference: at level 4 it is the
        // minimum of level 5.
        Log::Warn("Console_Output",
            {{"current_xp", self->Xp},
                {"next_level", Service<ILevelUpService>()->GetMinMaxXP(self->Level + 1).Min}});
    });
    add("Account-facebook-login", "Links this account", [this](auto print) {
        if (IsFacebookConnected()) return print("Unable to login into Facebook, User is already connected!");
        // The result is printed when the connection has ended, which may be long after the command
        // itself has returned.
        ConnectFacebook([print](bool success) {
            print(success ? "User logged into Facebook Successfully" : "Error logging into Facebook");
        });
    });
    add("Account-facebook-logout", "Ends the link", [this](auto print) {
        if (!IsFacebookConnected()) return print("Unable to logout, user is not logged into Facebook");
        DisconnectFacebook();
        print("User logged out of Facebook");
    });
    add("Show-play-a-friend", "", [](auto) {
        OpenPopupDespitePause(Make<DynamicGamePopupConfig>("PlayAFriendPopupContent", "popups/social.ab"));
    });
    add("Show-refund", "Of nothing",
        [](auto) { OpenPopupDespitePause(RewardPopups::Refund(Make<RefundDTO>())); });
    add("Show-butterfly-upsell", "While its tile is locked", [](auto) {
        auto isLocked = [](auto& tile) {
            return tile->LockReason == MetagameLockReason::SOCIAL && !tile->IsComplete();
        };
        // Opens the popup if at least one unfinished tile is locked for the SOCIAL reason.
        // Otherwise the command does nothing.
        if (std::ranges::any_of(Service<IVanityService>()->GetAllTileModels(), isLocked)) {
            Service<INavigationService>()->Navigate(NavigationViews::POPUP_SOCIAL_VIP);
        }
    });
    add("native-media", "Chooses a picture, and logs where it lies", [](auto) {
        const auto folder = Device::PicturesFolder();
        // Tests with access whether the folder can be read. The result is just logged, and the
        // chooser opens either way.
        Log::Warn(
            "Permission result", {{"permission", access(folder.c_str(), R_OK) == 0 ? "Granted" : "Denied"}});
        auto onChosen = [](const Text& file) { Log::Warn("Image path", {{"path", file}}); };
        OpenPopupDespitePause(Make<FileChooserConfig>("Select image", PictureFiles, folder, onChosen));
    });
    add("Reset-play-a-friend-cooldown", "", [](auto) { PlayerPrefsProxy::DeleteKey("PlayAFriendCooldown"); });
    add("Show-favourite-opponent", "In a match", [](auto) {
        OpenPopupDespitePause(
            Make<DynamicGamePopupConfig>("FavouriteOpponentPopupContent", "globals/prefabs.ab"));
    });
    add("show-ban-perm", "", [](auto) { OpenPopupDespitePause(Make<BanHammerConfig>(BanType::PERM)); });
    add("show-ban-susp", "", [](auto) {
        // Ends 60 seconds after the current server time, so the end of a suspension can be watched
        // without a long wait.
        OpenPopupDespitePause(
            Make<BanHammerConfig>(BanType::SUSPENSION, Clock::Instance()->ServerTime().AddSeconds(60)));
    });
    add("show-ban-susp-no-date", "",
        [](auto) { OpenPopupDespitePause(Make<BanHammerConfig>(BanType::SUSPENSION_NO_DATE)); });
    // Replaces words in other commands: "level 5" becomes "stars" with the missing number before
    // the command runs.
    _connections +=
        GameConsole::AddOverride("level", StarsUpTo, "With a number: the stars that lead to this level");
    _connections += GameConsole::AddOverride(
        "qlevel",
        [](const Text& level) {
            // Set before the level is examined, so the popups are to be skipped even if StarsUpTo
            // returns nothing.
            PlayerPrefsProxy::PutBool("levelupskiptoggle", true);
            return StarsUpTo(level);
        },
        "As level, and asks that its popups be skipped");
}

}

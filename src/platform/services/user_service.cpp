#include "platform/services/user_service.h"

#include "base/guid.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "platform/foundation/api/records/account_routes.h"
#include "platform/foundation/domain_events.h"
#include "platform/foundation/errors.h"
#include "platform/network/network_service.h"
#include "platform/services/api/commodity_service.h"
#include "platform/services/guest_identity.h"

namespace Kindrel {

void UserService::RequiresUserLoggedIn() const {
    if (!User) throw InvalidOperation("One must first authenticate before trying to take action on a user.");
}
void UserService::EnsureUserNotAlreadyLoggedIn(bool mayBeGuest) const {
    if (User && !mayBeGuest) {
        throw InvalidOperation("You are attempting to authenticate and a user is already logged in");
    }
    if (User && !User->IsGuest) {
        throw InvalidOperation(
            "You are attempting to authenticate and a non guest user is already logged in");
    }
}

UserService::UserService() {
    _connections += _network->GuestReceived.Connect(
        [this](int userId, const Text& token) { HandleReceivedGuestUser(userId, token); });
    _connections += DomainEvents::RegisterDomainEventHandler<UserPictureUpdatedEvent>(
        [this](const UserPictureUpdatedEvent& e) {
            if (!User) return;
            User->UserPicture = e.Pictures;
            UserInfoUpdated();
        });
}

void UserService::Initialize(Answer<> callback) {
    _cache->GetAsync<Ref<DeviceUserDto>>(
        CacheKey::UserKey(), [self = Weak(this), callback = std::move(callback)](Ref<DeviceUserDto> user) {
            const bool isUnknownToServer = user && user->SecretKey.Empty();
            if (isUnknownToServer && GuestIdentity::IsTemporary()) {
                self->_network->GuestId = GuestIdentity::GetOrCreateId();
            } else if (isUnknownToServer) {
                user = nullptr;  // the file is damaged, but the server still knows this device
            }
            self->User = user;
            // Old files lack this date.
            if (user && !user->FirstLoginDate) user->FirstLoginDate = user->Created;
            if (user) self->_network->SessionToken = user->SecretKey;
            callback();
        });
}

// ---- Signing in by device ----

void UserService::AttemptAutoLogin(Answer<Ref<UserLoginResponse>, Ref<Error>> callback) {
    EnsureUserNotAlreadyLoggedIn();
    _network->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest(Api::SignInByDevice(),
        [self = Weak(this), callback = std::move(callback)](Ref<ResponseOf<UserLoginResponse>> answer) {
            if (self->_isLoggingIn) {
                callback(nullptr, Errors::Autologin::Aborted);
            } else {
                callback(answer->Data, answer->Error);
            }
        }));
}

void UserService::AutoLogin(Ref<UserLoginResponse> user, ErrorCallback callback) {
    if (_isLoggingIn) return callback(Errors::Autologin::Aborted);
    OnUserLoggedIn(std::move(user));
    callback(nullptr);
}

void UserService::AttemptMultipleAccountAutoLogin(Answer<Ref<AutoLoginResponse>, Ref<Error>> callback) {
    auto onAnswer = [self = Weak(this), callback = std::move(callback)](
                        Ref<ResponseOf<AutoLoginResponse>> answer) {
        if (self->_isLoggingIn) {
            callback(nullptr, Errors::Autologin::Aborted);
        } else {
            callback(answer->Data, answer->Error);
        }
    };
    _network->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest(
        Api::ListAccountsOfDevice().At(NetworkRequestPriority::Alone), std::move(onAnswer)));
}

// ---- Signing in by name, and creating accounts ----

template <class R>
static Ref<R> MakePasswordRequest(const Text& email, const Text& password) {
    if (email.Empty() || password.Empty()) throw InvalidArgument("An e-mail address and a password");
    auto request = Make<R>();
    request->Email = email;
    request->Password = password;
    return request;
}

void UserService::Login(const Text& email, const Text& password, ErrorCallback callback) {
    Login(MakePasswordRequest<UserLoginRequest>(email, password), std::move(callback));
}

void UserService::Login(SsoType type, const Text& token, ErrorCallback callback) {
    if (token.Empty()) throw InvalidArgument("ssoToken");
    auto request = Make<UserLoginRequest>();
    request->SsoType = type;
    request->SsoToken = token;
    Login(request, std::move(callback));
}

void UserService::Login(Ref<UserLoginRequest> request, ErrorCallback callback, bool mayBeGuest) {
    _isLoggingIn = true;
    EnsureUserNotAlreadyLoggedIn(mayBeGuest);
    _network->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest(
        Api::SignIn(std::move(request)), [self = Weak(this), callback = std::move(callback)](auto answer) {
            self->HandleUserLoginResponse(answer, callback);
        }));
}

void UserService::Create(ErrorCallback callback, const Text& name) {
    Create(Make<UserCreateRequest>(), name, std::move(callback));
}

void UserService::Create(const Text& email, const Text& password, ErrorCallback callback, const Text& name) {
    Create(MakePasswordRequest<UserCreateRequest>(email, password), name, std::move(callback));
}

void UserService::Create(Ref<UserCreateRequest> request, const Text& name, ErrorCallback callback) {
    _isLoggingIn = true;
    request->Name = name;
    request->AutoGenerateName = name.Empty();
    EnsureUserNotAlreadyLoggedIn();
    _network->QueueNetworkRequest(
        NetworkRequestFactory::CreateNetworkRequest(Api::CreateAccount(std::move(request)),
            [self = Weak(this), callback = std::move(callback)](
                auto answer) { self->HandleUserLoginResponse(answer, callback); }));
}

void UserService::LoginOrCreate(
    const Text& email, PasswordPrompt promptForPassword, Answer<bool, Ref<Error>> callback) {
    auto onCreated = [self = Weak(this), email, askPassword = std::move(promptForPassword),
                         callback = std::move(callback)](const Ref<Error>& error) mutable {
        if (!Errors::Users::EmailInUse.Is(error)) return callback(true, error);
        askPassword([self, email, callback = std::move(callback)](const Text& password) mutable {
            self->Login(email, password,
                [callback = std::move(callback)](const Ref<Error>& error) { callback(false, error); });
        });
    };
    Create(email, Guid::New().ToString(), std::move(onCreated));
}

void UserService::LoginOrCreate(SsoType type, const Text& token, Answer<bool, Ref<Error>> callback) {
    Login(type, token,
        [self = Weak(this), type, token, callback = std::move(callback)](const Ref<Error>& error) mutable {
            if (!Errors::Sessions::SsoTokenHasNoAccount.Is(error)) return callback(false, error);
            auto account = Make<UserCreateRequest>();
            account->SsoType = type;
            account->SsoToken = token;
            self->Create(account, nullptr,
                [callback = std::move(callback)](const Ref<Error>& error) { callback(true, error); });
        });
}

void UserService::LoginOrCreate(Ref<GameCenterAuthRequest> identity, Answer<bool, Ref<Error>> callback) {
    auto loginRequest = Make<UserLoginRequest>();
    loginRequest->GameCenterAuthRequest = identity;
    Login(loginRequest,
        [self = Weak(this), identity, callback = std::move(callback)](Ref<Error> error) mutable {
            if (!Errors::Sessions::GameCenterPlayerIdHasNoAccount.Is(error)) return callback(false, error);
            auto account = Make<UserCreateRequest>();
            account->GameCenterAuthRequest = identity;
            account->DisplayName = identity->PlayerName;
            self->Create(account, nullptr,
                [callback = std::move(callback)](Ref<Error> error) { callback(true, error); });
        });
}

// ---- Without a server ----

static Routine RunInNextFrame(Function<void()> action) {
    co_await NextFrame();
    action();
}

void UserService::CreateOffline(ErrorCallback callback, const Text& name) {
    EnsureUserNotAlreadyLoggedIn();
    _routines.Start(RunInNextFrame([this, name, callback = std::move(callback)] {
        auto guest = Make<UserLoginResponse>();
        guest->Name = guest->DisplayName = name;
        guest->IsGuest = true;
        guest->FirstLoginForGame = true;
        guest->FirstLoginDate = guest->Created = DateTime::UtcNow();
        OnUserLoggedIn(guest);
        GuestIdentity::SetTemporary(true);
        _network->GuestId = GuestIdentity::GetOrCreateId();
        callback(nullptr);
    }));
}

void UserService::HandleReceivedGuestUser(int userId, const Text& sessionToken) {
    if (!User || !User->SecretKey.Empty()) return;
    if (userId > 0) User->Id = userId;
    User->SecretKey = sessionToken;
    GuestIdentity::SetTemporary(false);
    _network->GuestId = nullptr;
    SaveUser();
}

Ref<NetworkRequest> UserService::RecoverAccount(const Text& code, ErrorCallback callback) {
    auto recoveryRequest = Api::RecoverAccount(code).At(NetworkRequestPriority::Alone);
    auto request = NetworkRequestFactory::CreateNetworkRequest(
        std::move(recoveryRequest), [self = Weak(this), callback = std::move(callback)](auto answer) {
            self->HandleUserLoginResponse(answer, callback);
        });
    _network->QueueNetworkRequest(request);
    return request;
}

void UserService::HandleUserLoginResponse(
    const Ref<ResponseOf<UserLoginResponse>>& response, const ErrorCallback& callback) {
    Ref<Error> error = response->Error;
    if (response->IsSuccess && response->Data) {
        if (User) Logout();
        OnUserLoggedIn(response->Data);
    } else if (!error) {
        error = Errors::General::InternalServerError;  // the user is missing
    }
    // The callback may begin another sign-in.
    _isLoggingIn = false;
    callback(error);
}

void UserService::OnUserLoggedIn(Ref<UserLoginResponse> user) {
    User = user;
    GuestIdentity::SetTemporary(false);
    _network->GuestId = nullptr;
    SaveUser();
    DomainEvents::Raise(UserLoggedInEvent{user, user->FirstLoginForGame.value_or(true),
        user->FacebookConnectIncentives, user->LastActivityDate});
    _isLoggingIn = false;
}

void UserService::Logout() {
    User = nullptr;
    _isLoggingIn = false;
    _cache->Flush();
    _network->SessionToken = nullptr;
    DomainEvents::Raise(UserLoggedOutEvent{});
}

// ---- The user as this device knows it ----

void UserService::SaveUser() {
    _cache->Set(CacheKey::UserKey(), User);
    _network->SessionToken = User->SecretKey;
}

void UserService::UserInfoUpdated() {
    SaveUser();
    DomainEvents::Raise(UserInfoUpdatedEvent{User});
}

// ---- The session ----

void UserService::Open(const Text& pushToken, const Text& facebookAccessToken,
    Answer<Ref<OpenResponse>, Ref<Error>> callback, bool includeDetailedError) {
    RequiresUserLoggedIn();
    auto request = Make<OpenRequest>();
    _pushToken = pushToken;
    request->PushToken = _pushToken;
    request->FacebookAccessToken = facebookAccessToken;
    if (auto commodities = CommonServiceFactory::GetServiceIfExists<ICommodityService>()) {
        request->AutoConfigGitHash = commodities->AutoConfigGitHash();
    }
    _network->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest(
        Api::OpenDevice(request).At(NetworkRequestPriority::Alone),
        [self = Weak(this), includeDetailedError, callback = std::move(callback)](auto answer) {
            if (!answer->IsSuccess) {
                return callback(nullptr,
                    includeDetailedError && answer->Error ? answer->Error
                                                          : Errors::General::SerializationError);
            }
            if (auto user = answer->Data ? answer->Data->User : nullptr; user && self->User) {
                self->User->UserPicture = user->UserPicture;
                self->User->Name = user->Name;
                self->User->DisplayName = user->DisplayName;
                self->User->Id = user->Id;
                self->UserInfoUpdated();
            }
            DomainEvents::Raise(AppOpenEvent{answer->Data});
            callback(answer->Data, answer->Error);
        }));
}

Text PlayerKey(const Text& key) {
    const auto& user = Service<UserService>()->User;
    if (!user) return key;
    const Text playerKey = Concat(key, "/", user->Id);
    if (Harbix::PlayerPrefsProxy::HasKey(key) && !Harbix::PlayerPrefsProxy::HasKey(playerKey)) {
        Harbix::PlayerPrefsProxy::Rename(key, playerKey);
    }
    return playerKey;
}

}

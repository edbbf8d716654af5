#include "platform/services/user_service.h"

#include "platform/foundation/api/records/account_routes.h"
#include "platform/foundation/domain_events.h"
#include "platform/foundation/errors.h"
#include "platform/network/network_service.h"

namespace Kindrel {

void UserService::RequiresUserLoggedIn() const {
    if (!User) throw InvalidOperation("One must first authenticate before trying to take action on a user.");
}
void UserService::EnsureUserNotAlreadyLoggedIn() const {
    if (User) throw InvalidOperation("You are attempting to authenticate and a user is already logged in");
}

void UserService::Initialize(Answer<> callback) {
    _cache->GetAsync<Ref<DeviceUserDto>>(CacheKey::UserKey(), [self = Weak(this), callback = std::move(callback)](Ref<DeviceUserDto> user) {
        if (user && user->SecretKey.Empty()) user = nullptr;  // a damaged file: the server still knows this device
        self->User = user;
        if (user) self->_network->SessionToken = user->SecretKey;
        callback();
    });
}

// ---- By the device alone ----

void UserService::AttemptAutoLogin(Answer<Ref<UserLoginResponse>, Ref<Error>> callback) {
    EnsureUserNotAlreadyLoggedIn();
    _network->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest(Api::SignInByDevice(), [self = Weak(this), callback = std::move(callback)](Ref<ResponseOf<UserLoginResponse>> answer) {
        if (self->_startedLogin) callback(nullptr, Errors::Autologin::Aborted);
        else callback(answer->Data, answer->Error);
    }));
}

void UserService::AutoLogin(Ref<UserLoginResponse> user, Done callback) {
    if (_startedLogin) return callback(Errors::Autologin::Aborted);
    OnUserLoggedIn(std::move(user));
    callback(nullptr);
}

// ---- By name ----

void UserService::Login(SsoType type, const Text& token, Done callback) {
    if (token.Empty()) throw InvalidArgument("ssoToken");
    auto request = Make<UserLoginRequest>();
    request->SsoType = type;
    request->SsoToken = token;
    Login(request, std::move(callback));
}

void UserService::Login(Ref<UserLoginRequest> request, Done callback) {
    _startedLogin = true;
    EnsureUserNotAlreadyLoggedIn();
    _network->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest(Api::SignIn(std::move(request)), [self = Weak(this), callback = std::move(callback)](auto answer) {
        self->HandleUserLoginResponse(answer, callback);
    }));
}

void UserService::Create(Done callback, const Text& name) { Create(Make<UserCreateRequest>(), name, std::move(callback)); }

void UserService::Create(Ref<UserCreateRequest> request, const Text& name, Done callback) {
    _startedLogin = true;
    request->Name = name;
    request->AutoGenerateName = name.Empty();
    EnsureUserNotAlreadyLoggedIn();
    _network->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest(Api::CreateAccount(std::move(request)), [self = Weak(this), callback = std::move(callback)](auto answer) {
        self->HandleUserLoginResponse(answer, callback);
    }));
}

void UserService::LoginOrCreate(Ref<GameCenterAuthRequest> identity, Answer<bool, Ref<Error>> callback) {
    auto login = Make<UserLoginRequest>();
    login->GameCenterAuthRequest = identity;
    Login(login, [self = Weak(this), identity, callback = std::move(callback)](Ref<Error> error) mutable {
        if (!Errors::Sessions::GameCenterPlayerIdHasNoAccount.Is(error)) return callback(false, error);
        auto account = Make<UserCreateRequest>();
        account->GameCenterAuthRequest = identity;
        account->DisplayName = identity->PlayerName;
        self->Create(account, nullptr, [callback = std::move(callback)](Ref<Error> error) { callback(true, error); });
    });
}

void UserService::RecoverAccount(const Text& code, Done callback) {
    _network->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest(Api::RecoverAccount(code), [self = Weak(this), callback = std::move(callback)](auto answer) {
        self->HandleUserLoginResponse(answer, callback);
    }));
}

void UserService::HandleUserLoginResponse(const Ref<ResponseOf<UserLoginResponse>>& response, const Done& callback) {
    Ref<Error> error = response->Error;
    if (response->IsSuccess && response->Data) {
        if (User) Logout();
        OnUserLoggedIn(response->Data);
    } else if (!error) {
        error = Errors::General::InternalServerError;  // a success without a user is none
    }
    callback(error);
    _startedLogin = false;
}

void UserService::OnUserLoggedIn(Ref<UserLoginResponse> user) {
    User = user;
    Persist();
    DomainEvents::Raise(UserLoggedInEvent{user, user->FirstLoginForGame.value_or(true), user->FacebookConnectIncentives, user->LastActivityDate});
    _startedLogin = false;
}

void UserService::Logout() {
    User = nullptr;
    _startedLogin = false;
    _cache->Flush();
    _network->SessionToken = nullptr;
    DomainEvents::Raise(UserLoggedOutEvent{});
}

// ---- The user as this device knows it ----

void UserService::Persist() {
    _cache->Set(CacheKey::UserKey(), User);
    _network->SessionToken = User->SecretKey;
}

void UserService::UserInfoUpdated() {
    Persist();
    DomainEvents::Raise(UserInfoUpdatedEvent{User});
}

// ---- The session ----

void UserService::Open(const Text& pushToken, const Text& facebookAccessToken, Answer<Ref<OpenResponse>, Ref<Error>> callback,
                       bool includeDetailedError) {
    RequiresUserLoggedIn();
    auto request = Make<OpenRequest>();
    request->PushToken = _pushToken = pushToken;
    request->FacebookAccessToken = facebookAccessToken;
    _network->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest(Api::OpenDevice(request).At(NetworkRequestPriority::Alone), [self = Weak(this), includeDetailedError, callback = std::move(callback)](auto answer) {
        if (!answer->IsSuccess) {
            return callback(nullptr, includeDetailedError && answer->Error ? answer->Error : Errors::General::SerializationError);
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

}

// Who plays on this device: signs in, creates accounts, opens the session, links accounts of other providers. Outlasts
// the program's end. No error is success; whoever calls while it makes no sense gets an exception at once.
#pragma once
#include "platform/foundation/common_service_factory.h"
#include "platform/network/network_request_factory.h"
#include "platform/services/api/user_events.h"
#include "platform/services/disk_based_cache.h"

namespace Kindrel {

class NetworkService;

class UserService : public Tracked {
public:
    using Done = Answer<Ref<Error>>;

    Ref<DeviceUserDto> User;
    bool IsLoggedIn() const { return bool(User); }

    // As at the program's last end.
    void Initialize(Answer<> callback);

    // By the device alone, in two steps: asking who it is, then becoming that. Gives way to any other sign-in meanwhile.
    void AttemptAutoLogin(Answer<Ref<UserLoginResponse>, Ref<Error>> callback);
    void AutoLogin(Ref<UserLoginResponse> user, Done callback);

    void Login(SsoType type, const Text& token, Done callback);
    void Login(Ref<UserLoginRequest> request, Done callback);
    void Create(Done callback, const Text& name = nullptr);  // a guest
    void Create(Ref<UserCreateRequest> request, const Text& name, Done callback);
    void LoginOrCreate(Ref<GameCenterAuthRequest> request, Answer<bool, Ref<Error>> callback);  // whether it was created
    void RecoverAccount(const Text& code, Done callback);
    void HandleUserLoginResponse(const Ref<ResponseOf<UserLoginResponse>>& response, const Done& callback);
    void Logout();  // nothing that any service kept on this device is left

    void Open(const Text& pushToken, const Text& facebookAccessToken, Answer<Ref<OpenResponse>, Ref<Error>> callback,
              bool includeDetailedError = false);

    // ---- Links to accounts of other providers (account_links.cpp) ----

    // The identity belongs to another account. Answering true signs that one in instead; false ends in UserCancelledOperation.
    using UserFound = Function<void(Ref<UserLoginResponse>, Answer<bool> shouldSwitch)>;

    void AttachGooglePlay(const Text& googleAccessToken, UserFound userFound, Function<void()> noAccount, Done callback);
    void AttachFacebookAccessToken(const Text& facebookAccessToken, UserFound userFound, Done callback);
    void AttachGameCenter(Ref<GameCenterAuthRequest> request, UserFound userFound, Done callback);
    void AttachSignInWithAppleCredential(Ref<AuthorizationAppleIdCredential> credential, const Text& email, UserFound userFound, Done callback);
    void Update(Ref<GooglePlayGamesRequest> request, Done callback);
    void LogoutFromSso(SsoType type, Done callback);

private:
    void RequiresUserLoggedIn() const;
    void EnsureUserNotAlreadyLoggedIn() const;
    void OnUserLoggedIn(Ref<UserLoginResponse> user);
    void Persist();
    void UserInfoUpdated();
    void SetLocalUserSsoId(SsoType type, const Text& id);

    struct Link;
    void Attach(Link link, UserFound userFound, Done callback);

    Service<NetworkService> _network;
    Service<DiskBasedCache> _cache;
    bool _startedLogin = false;  // sent, and not answered yet
    Text _pushToken;             // of the session opened last
};

}

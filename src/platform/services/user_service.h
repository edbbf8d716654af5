// Who plays on this device: signs in, creates accounts, opens the session, links accounts of other providers. Outlasts
// the program's end. No error is success; whoever calls while it makes no sense gets an exception at once.
#pragma once
#include "base/routine.h"
#include "base/signal.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/network/network_request_factory.h"
#include "platform/services/api/user_events.h"
#include "platform/services/disk_based_cache.h"

namespace Kindrel {

class NetworkService;

class UserService : public Tracked {
public:
    using Done = Answer<Ref<Error>>;

    UserService();

    Ref<DeviceUserDto> User;
    bool IsLoggedIn() const { return bool(User); }

    // As at the program's last end.
    void Initialize(Answer<> callback);

    // By the device alone, in two steps: asking who it is, then becoming that. Gives way to any other sign-in meanwhile.
    void AttemptAutoLogin(Answer<Ref<UserLoginResponse>, Ref<Error>> callback);
    void AutoLogin(Ref<UserLoginResponse> user, Done callback);

    void Login(const Text& email, const Text& password, Done callback);
    void Login(SsoType type, const Text& token, Done callback);
    void Login(Ref<UserLoginRequest> request, Done callback, bool mayBeGuest = false);
    void Create(Done callback, const Text& name = nullptr);  // a guest
    void Create(const Text& email, const Text& password, Done callback, const Text& name = nullptr);
    void Create(Ref<UserCreateRequest> request, const Text& name, Done callback);

    // Whether it was created. Where the address has an account already, the player is asked for its password.
    using AskPassword = Function<void(Function<void(const Text& password)> signIn)>;
    void LoginOrCreate(const Text& email, AskPassword askPassword, Answer<bool, Ref<Error>> callback);
    void LoginOrCreate(SsoType type, const Text& token, Answer<bool, Ref<Error>> callback);
    void LoginOrCreate(Ref<GameCenterAuthRequest> request, Answer<bool, Ref<Error>> callback);

    // the server's first answer makes him known to it
    void CreateOffline(Done callback, const Text& name = "Guest");
    // all who have played on this device
    void AttemptMultipleAccountAutoLogin(Answer<Ref<AutoLoginResponse>, Ref<Error>> callback);
    Ref<NetworkRequest> RecoverAccount(const Text& code, Done callback);
    void HandleUserLoginResponse(const Ref<ResponseOf<UserLoginResponse>>& response, const Done& callback);
    void Logout();  // nothing that any service kept on this device is left

    void Open(const Text& pushToken, const Text& facebookAccessToken,
        Answer<Ref<OpenResponse>, Ref<Error>> callback, bool includeDetailedError = false);

    // ---- What the account's owner says of himself (profile_updates.cpp) ----

    Ref<NetworkRequest> Update(Ref<UserUpdateRequest> request, Done callback);

    // ---- Links to accounts of other providers (account_links.cpp) ----

    // The identity belongs to another account. Answering true signs that one in instead; false ends in UserCancelledOperation.
    using UserFound = Function<void(Ref<UserLoginResponse>, Answer<bool> shouldSwitch)>;

    void AttachEmail(const Text& email, const Text& password, UserFound userFound, Done callback);
    void AttachGooglePlay(
        const Text& googleAccessToken, UserFound userFound, Function<void()> noAccount, Done callback);
    void AttachFacebookAccessToken(const Text& facebookAccessToken, UserFound userFound, Done callback);
    void AttachGameCenter(Ref<GameCenterAuthRequest> request, UserFound userFound, Done callback);
    void AttachSignInWithAppleCredential(Ref<AuthorizationAppleIdCredential> credential, const Text& email,
        UserFound userFound, Done callback);
    void Update(Ref<GooglePlayGamesRequest> request, Done callback);
    void LogoutFromSso(SsoType type, Done callback);

private:
    void RequiresUserLoggedIn() const;
    void EnsureUserNotAlreadyLoggedIn(bool mayBeGuest = false) const;
    void OnUserLoggedIn(Ref<UserLoginResponse> user);
    void HandleReceivedGuestUser(int userId, const Text& sessionToken);
    void Persist();
    void UserInfoUpdated();
    void SetLocalUserSsoId(SsoType type, const Text& id);

    struct Link;
    void Attach(Link link, UserFound userFound, Done callback);

    Service<NetworkService> _network;
    Service<DiskBasedCache> _cache;
    bool _startedLogin = false;  // sent, and not answered yet
    Text _pushToken;  // of the session opened last
    Connections _connections;
    Routines _routines;
};

// Under this name one of the device's preferences belongs to the player who is signed in. What an earlier version kept for
// the whole device becomes his.
Text OwnKey(const Text& key);

}

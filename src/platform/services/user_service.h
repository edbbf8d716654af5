// The player who is signed in on this device. This service signs players in, creates accounts, opens
// sessions, and links the account to other providers. After a restart of the program, the player is still
// signed in.
//
// Callbacks get null instead of an error if the call was successful. A call that isn't allowed at the moment,
// or lacks an argument, throws an exception at once.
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
    using ErrorCallback = Answer<Ref<Error>>;

    UserService();

    Ref<DeviceUserDto> User;
    bool IsLoggedIn() const { return bool(User); }

    // Loads the player who was signed in when the program ended.
    void Initialize(Answer<> callback);

    // Signs in without a password, as the player whom the server knows from this device. AttemptAutoLogin
    // only asks who that is. If another sign-in begins in the meantime, it wins.
    void AttemptAutoLogin(Answer<Ref<UserLoginResponse>, Ref<Error>> callback);
    void AutoLogin(Ref<UserLoginResponse> user, ErrorCallback callback);

    void Login(const Text& email, const Text& password, ErrorCallback callback);
    void Login(SsoType type, const Text& token, ErrorCallback callback);
    void Login(Ref<UserLoginRequest> request, ErrorCallback callback, bool mayBeGuest = false);
    void Create(ErrorCallback callback, const Text& name = nullptr);  // creates a guest
    void Create(const Text& email, const Text& password, ErrorCallback callback, const Text& name = nullptr);
    void Create(Ref<UserCreateRequest> request, const Text& name, ErrorCallback callback);

    // Signs in, or creates an account if there is none. The answer is true if an account was created. If the
    // e-mail address already has one, `promptForPassword` gets the password from the player.
    using PasswordPrompt = Function<void(Function<void(const Text& password)> signIn)>;
    void LoginOrCreate(
        const Text& email, PasswordPrompt promptForPassword, Answer<bool, Ref<Error>> callback);
    void LoginOrCreate(SsoType type, const Text& token, Answer<bool, Ref<Error>> callback);
    void LoginOrCreate(Ref<GameCenterAuthRequest> request, Answer<bool, Ref<Error>> callback);

    // Creates a guest without the server. The first request that reaches the server creates the account
    // there.
    void CreateOffline(ErrorCallback callback, const Text& name = "Guest");
    // Finds all accounts that have played on this device.
    void AttemptMultipleAccountAutoLogin(Answer<Ref<AutoLoginResponse>, Ref<Error>> callback);
    Ref<NetworkRequest> RecoverAccount(const Text& code, ErrorCallback callback);
    void HandleUserLoginResponse(
        const Ref<ResponseOf<UserLoginResponse>>& response, const ErrorCallback& callback);
    void Logout();  // also deletes everything that services have saved in DiskBasedCache

    void Open(const Text& pushToken, const Text& facebookAccessToken,
        Answer<Ref<OpenResponse>, Ref<Error>> callback, bool includeDetailedError = false);

    // ---- The player's profile (profile_updates.cpp) ----

    Ref<NetworkRequest> Update(Ref<UserUpdateRequest> request, ErrorCallback callback);

    // ---- Links to accounts of other providers (account_links.cpp) ----

    // Called if the identity belongs to another account. `shouldSwitch` decides whether the player signs in
    // to that account instead. Otherwise, the attempt ends with UserCancelledOperation.
    using UserFound = Function<void(Ref<UserLoginResponse>, Answer<bool> shouldSwitch)>;

    void AttachEmail(const Text& email, const Text& password, UserFound userFound, ErrorCallback callback);
    void AttachGooglePlay(const Text& googleAccessToken, UserFound userFound, Function<void()> noAccount,
        ErrorCallback callback);
    void AttachFacebookAccessToken(
        const Text& facebookAccessToken, UserFound userFound, ErrorCallback callback);
    void AttachGameCenter(Ref<GameCenterAuthRequest> request, UserFound userFound, ErrorCallback callback);
    void AttachSignInWithAppleCredential(Ref<AuthorizationAppleIdCredential> credential, const Text& email,
        UserFound userFound, ErrorCallback callback);
    void Update(Ref<GooglePlayGamesRequest> request, ErrorCallback callback);
    void LogoutFromSso(SsoType type, ErrorCallback callback);

private:
    void RequiresUserLoggedIn() const;
    void EnsureUserNotAlreadyLoggedIn(bool mayBeGuest = false) const;
    void OnUserLoggedIn(Ref<UserLoginResponse> user);
    // Called when the server has created the account of a guest who began without it.
    void HandleReceivedGuestUser(int userId, const Text& sessionToken);
    void SaveUser();
    void UserInfoUpdated();
    void SetLocalUserSsoId(SsoType type, const Text& id);

    struct IdentityLink;
    void AttachIdentity(IdentityLink link, UserFound userFound, ErrorCallback callback);

    Service<NetworkService> _network;
    Service<DiskBasedCache> _cache;
    bool _isLoggingIn = false;  // Login or Create waits for an answer
    Text _pushToken;  // from the last call of Open
    Connections _connections;
    Routines _routines;
};

// Returns the key under which a preference of the player is saved on this device. If there is only an old
// value for the whole device, the player gets it.
Text PlayerKey(const Text& key);

}

// The requests about accounts, devices and push channels.
#pragma once
#include "platform/foundation/api/endpoint.h"
#include "platform/foundation/api/records/account_recovery.h"
#include "platform/foundation/api/records/batches.h"
#include "platform/foundation/api/records/errors_and_events.h"
#include "platform/foundation/api/records/session.h"
#include "platform/foundation/api/records/sign_in.h"
#include "platform/foundation/api/records/users.h"

namespace Lexaro::Api {

// Shares its path with SignIn; the HTTP method alone tells the two apart. This one has no body,
// while SignIn takes a UserLoginRequest.
inline constexpr Endpoint<void, UserLoginResponse> SignInByDevice{Get, "me/sessions"};
inline constexpr Endpoint<void, AutoLoginResponse> ListAccountsOfDevice{Get, "me/sessions/autologin"};
inline constexpr Endpoint<UserLoginRequest, UserLoginResponse> SignIn{Post, "me/sessions"};
// Takes one argument, which fills the braces: SignOutOfIdentity(8) asks for "me/logout/8". Neither
// a body nor answer data is declared.
inline constexpr Endpoint<> SignOutOfIdentity{Delete, "me/logout/{}"};
inline constexpr Endpoint<UserCreateRequest, UserLoginResponse> CreateAccount{Post, "users"};
inline constexpr Endpoint<void, AccountRecoveryInfo> GetRecoveryCode{Get, "account-recovery-info"};
// With a value after the path, the answer is a login response like that of a sign-in; without one,
// GetRecoveryCode gets the recovery record.
inline constexpr Endpoint<void, UserLoginResponse> RecoverAccount{Get, "account-recovery-info/{}"};
inline constexpr Endpoint<UserUpdateRequest, UserUpdateResponse> UpdateUser{Put, "me/profile"};
// Only the body type is given, so the answer type falls back to void. The next two routes work the
// same way.
inline constexpr Endpoint<GooglePlayGamesRequest> AttachGamesService{Post, "me/googleplaygames"};
inline constexpr Endpoint<GameCenterUpdateRequest> AttachGameCenter{Post, "me/gamecenter"};
inline constexpr Endpoint<SignInWithAppleUpdateRequest> AttachSignInWithApple{Post, "me/signinwithapple"};
// A Post without a body: the call takes no arguments and leaves Request null.
inline constexpr Endpoint<> SetDevice{Post, "users/setDevice"};  // the player now uses this device
inline constexpr Endpoint<OpenRequest, OpenResponse> OpenDevice{Post, "device/open"};
// The value tells whether there was an exception.
inline constexpr Endpoint<> MayCleanCache{Get, "device/CanCleanCache/{}"};

inline constexpr Endpoint<PusherAuthRequest, PusherAuthResponse> AuthorizePusher{Post, "pusher/authenticate"};
inline constexpr Endpoint<PusherMultiAuthRequest, PusherMultiAuthResponse> AuthorizePusherChannels{
    Post, "pusher/authenticate-multi"};
inline constexpr Endpoint<void, FeatureManifestResponse> GetFeatures{Get, "config/features"};
// The body type is void here, so RunBatch() takes no arguments and makes a request whose Request
// is null. The answer has the same type as that of the parallel route.
inline constexpr Endpoint<void, BatchedResponse> RunBatch{Post, "$batch"};  // one request after the other
inline constexpr Endpoint<void, BatchedResponse> RunParallelBatch{Post, "$batchparallel"};

}

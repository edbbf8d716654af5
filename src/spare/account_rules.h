// Who signs in, and by what; how far somebody has come with an achievement.
#pragma once
#include "platform/foundation/api/records/achievements.h"
#include "platform/foundation/api/records/sign_in.h"

namespace Kindrel {

// ---- By what somebody signs in ----

inline bool IsFacebook(const UserLoginRequest& request) { return request.SsoType == SsoType::Facebook; }
inline bool IsAmazon(const UserLoginRequest& request) { return request.SsoType == SsoType::Amazon; }
inline bool IsGooglePlayGame(const UserLoginRequest& request) { return request.SsoType == SsoType::GooglePlayGame; }
inline bool IsFirebase(const UserLoginRequest& request) { return request.SsoType == SsoType::Firebase; }
inline bool IsGoogle(const UserLoginRequest& request) { return request.SsoType == SsoType::Google || request.SsoType == SsoType::GoogleNew; }
inline bool IsGameCenter(const UserLoginRequest& request) { return bool(request.GameCenterAuthRequest); }
inline bool IsSignInWithApple(const UserLoginRequest& request) {
    return request.SsoType == SsoType::SignInWithApple && request.AuthorizationAppleIdCredential;
}
inline bool IsEmail(const UserLoginRequest& request) { return !request.Email.Empty(); }

Text ToString(const UserCreateRequest& request);  // for the log: neither password nor token

// ---- Who somebody is ----

inline bool IsSameUser(const Ref<UserDto>& one, const Ref<UserDto>& other) { return one && other ? one->Id == other->Id : one == other; }
void PopulateFromUser(UserInfo& info, const UserDto& user, bool includeDisplayName);  // otherwise others see his name

// ---- Achievements ----

Ref<AchievementWithProgress> WithProgress(const Achievement& achievement, int64_t progress = 0, AchievementStatus status = AchievementStatus::Incomplete,
                                          std::optional<DateTime> validTo = {});
Ref<AchievementProgressDto> ToDto(const AchievementWithProgress& achievement);

}

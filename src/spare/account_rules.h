// Functions for records about sign-ins, users and achievements.
#pragma once
#include "platform/foundation/api/records/achievements.h"
#include "platform/foundation/api/records/sign_in.h"
#include "spare/enums.h"
#include "spare/records/achievements.h"

namespace Kindrel {

// ---- Ways to sign in ----

inline bool IsFacebook(const UserLoginRequest& request) {
    return request.SsoType == SsoType::Facebook;
}
inline bool IsAmazon(const UserLoginRequest& request) {
    return request.SsoType == SsoType::Amazon;
}
inline bool IsGooglePlayGame(const UserLoginRequest& request) {
    return request.SsoType == SsoType::GooglePlayGame;
}
inline bool IsFirebase(const UserLoginRequest& request) {
    return request.SsoType == SsoType::Firebase;
}
inline bool IsGoogle(const UserLoginRequest& request) {
    return request.SsoType == SsoType::Google || request.SsoType == SsoType::GoogleNew;
}
inline bool IsGameCenter(const UserLoginRequest& request) {
    return bool(request.GameCenterAuthRequest);
}
inline bool IsSignInWithApple(const UserLoginRequest& request) {
    return request.SsoType == SsoType::SignInWithApple && request.AuthorizationAppleIdCredential;
}
inline bool IsEmail(const UserLoginRequest& request) {
    return !request.Email.Empty();
}

Text ToString(const UserCreateRequest& request);  // for the log, without the password and the token
Text ToString(const GameCenterAuthRequest& request);

// Accounts without an email address get a generated one with one of these endings. It can't receive mail.
namespace EmailSuffix {
inline constexpr const char *Anonymous = "@anonymous.example", *GameCenter = "@gamecenter.example",
                            *GooglePlayGame = "@googleplay.example";
}
Text GameCenterEmail(const GameCenterAuthRequest& request);

// Returns 16 characters, with which two passwords can be compared. They aren't safe for storing passwords.
Text HashPassword(const Text& password);

// ---- Users ----

inline bool IsSameUser(const Ref<UserDto>& one, const Ref<UserDto>& other) {
    return one && other ? one->Id == other->Id : one == other;
}
// Without `includeDisplayName`, the user's name is used as the display name.
void PopulateFromUser(UserInfo& info, const UserDto& user, bool includeDisplayName);

// ---- Achievements ----

Ref<AchievementWithProgress> WithProgress(const Achievement& achievement, int64_t progress = 0,
    AchievementStatus status = AchievementStatus::Incomplete, std::optional<DateTime> validTo = {});
Ref<AchievementProgressDto> ToDto(const AchievementWithProgress& achievement);

// These describe the achievement's first reward. They return nothing if it has no rewards.
std::optional<int> RewardQuantity(const AchievementWithProgress& achievement);
Text RewardCommodityKey(const AchievementWithProgress& achievement);
std::optional<AchievementRewardType> RewardType(const AchievementWithProgress& achievement);

}

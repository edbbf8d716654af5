// Who signs in, and by what; how far somebody has come with an achievement.
#pragma once
#include "platform/foundation/api/records/achievements.h"
#include "platform/foundation/api/records/sign_in.h"
#include "spare/enums.h"
#include "spare/records/achievements.h"

namespace Kindrel {

// ---- By what somebody signs in ----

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

Text ToString(const UserCreateRequest& request);  // for the log: neither password nor token
Text ToString(const GameCenterAuthRequest& request);

// Accounts that came without an address have one that no post reaches.
namespace EmailSuffix {
inline constexpr const char *Anonymous = "@anonymous.example", *GameCenter = "@gamecenter.example",
                            *GooglePlayGame = "@googleplay.example";
}
Text GameCenterEmail(const GameCenterAuthRequest& request);

// sixteen signs by which two can be compared; never keep a password so
Text HashPassword(const Text& password);

// ---- Who somebody is ----

inline bool IsSameUser(const Ref<UserDto>& one, const Ref<UserDto>& other) {
    return one && other ? one->Id == other->Id : one == other;
}
// otherwise others see his name
void PopulateFromUser(UserInfo& info, const UserDto& user, bool includeDisplayName);

// ---- Achievements ----

Ref<AchievementWithProgress> WithProgress(const Achievement& achievement, int64_t progress = 0,
    AchievementStatus status = AchievementStatus::Incomplete, std::optional<DateTime> validTo = {});
Ref<AchievementProgressDto> ToDto(const AchievementWithProgress& achievement);

// What its first prize is; none without one.
std::optional<int> RewardQuantity(const AchievementWithProgress& achievement);
Text RewardCommodityKey(const AchievementWithProgress& achievement);
std::optional<AchievementRewardType> RewardType(const AchievementWithProgress& achievement);

}

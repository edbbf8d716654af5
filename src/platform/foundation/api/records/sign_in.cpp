#include "platform/foundation/api/records/sign_in.h"

#include "platform/foundation/api/enums/users.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/users.h"
#include "rules/play/api/enums/game.h"
#include "wire/api/records/small_modules.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/names.h"

namespace Kindrel {

const RecordType AuthorizationAppleIdCredential::record = RecordType::Of<AuthorizationAppleIdCredential>("AuthorizationAppleIdCredential", nullptr, {
    {1, "UserIdentifier", &AuthorizationAppleIdCredential::UserIdentifier},
    {2, "IdentityToken", &AuthorizationAppleIdCredential::IdentityToken},
    {3, "AuthorizationCode", &AuthorizationAppleIdCredential::AuthorizationCode},
    {4, "RealUserStatus", &AuthorizationAppleIdCredential::RealUserStatus},
});

const RecordType UserLoginResponse::record = RecordType::Of<UserLoginResponse>("UserLoginResponse", &DeviceUserDto::record, {
    {201, "FirstLoginForGame", &UserLoginResponse::FirstLoginForGame},
    {202, "FacebookConnectIncentives", &UserLoginResponse::FacebookConnectIncentives},
    {203, "LastActivityDate", &UserLoginResponse::LastActivityDate},
});

const RecordType UserInfo::record = RecordType::Of<UserInfo>("UserInfo", nullptr, {
    {1, "UserId", &UserInfo::UserId},
    {2, "Name", &UserInfo::Name},
    {3, "DisplayName", &UserInfo::DisplayName},
    {4, "UserPicture", &UserInfo::UserPicture},
    {5, "TotalStarsEarned", &UserInfo::TotalStarsEarned},
    {6, "Level", &UserInfo::Level},
    {7, "PlayerType", &UserInfo::PlayerType},
    {8, "StarLevel", &UserInfo::StarLevel},
    {9, "EquippedVanityItems", &UserInfo::EquippedVanityItems},
    {10, "Behaviors", &UserInfo::Behaviors},
    {11, "Presence", &UserInfo::Presence},
    {12, "Created", &UserInfo::Created},
});

const RecordType AutoLoginMatchedUserDto::record = RecordType::Of<AutoLoginMatchedUserDto>("AutoLoginMatchedUserDto", nullptr, {
    {1, "UserId", &AutoLoginMatchedUserDto::UserId},
    {2, "UserLoginInfo", &AutoLoginMatchedUserDto::UserLoginInfo},
    {3, "UserInfo", &AutoLoginMatchedUserDto::UserInfo},
    {4, "LastActivityDate", &AutoLoginMatchedUserDto::LastActivityDate},
});

const RecordType AutoLoginResponse::record = RecordType::Of<AutoLoginResponse>("AutoLoginResponse", nullptr, {
    {1, "MatchingUsers", &AutoLoginResponse::MatchingUsers},
});

const RecordType GameCenterAuthRequest::record = RecordType::Of<GameCenterAuthRequest>("GameCenterAuthRequest", nullptr, {
    {1, "PublicKeyUrl", &GameCenterAuthRequest::PublicKeyUrl},
    {2, "PlayerId", &GameCenterAuthRequest::PlayerId},
    {3, "BundleIdentifier", &GameCenterAuthRequest::BundleIdentifier},
    {4, "Signature", &GameCenterAuthRequest::Signature},
    {5, "Salt", &GameCenterAuthRequest::Salt},
    {6, "Timestamp", &GameCenterAuthRequest::Timestamp},
    {7, "PlayerName", &GameCenterAuthRequest::PlayerName},
});

const RecordType GameCenterUpdateRequest::record = RecordType::Of<GameCenterUpdateRequest>("GameCenterUpdateRequest", nullptr, {
    {1, "PlayerId", &GameCenterUpdateRequest::PlayerId},
    {2, "PlayerName", &GameCenterUpdateRequest::PlayerName},
});

const RecordType GooglePlayGamesRequest::record = RecordType::Of<GooglePlayGamesRequest>("GooglePlayGamesRequest", nullptr, {
    {1, "AuthCode", &GooglePlayGamesRequest::AuthCode},
});

const RecordType SignInWithAppleUpdateRequest::record = RecordType::Of<SignInWithAppleUpdateRequest>("SignInWithAppleUpdateRequest", nullptr, {
    {2, "UserToken", &SignInWithAppleUpdateRequest::UserToken},
});

const RecordType UserLoginRequest::record = RecordType::Of<UserLoginRequest>("UserLoginRequest", nullptr, {
    {1, "Email", &UserLoginRequest::Email},
    {2, "Password", &UserLoginRequest::Password},
    {3, "SsoToken", &UserLoginRequest::SsoToken},
    {4, "SsoType", &UserLoginRequest::SsoType},
    {5, "GameCenterAuthRequest", &UserLoginRequest::GameCenterAuthRequest},
    {6, "AuthorizationAppleIdCredential", &UserLoginRequest::AuthorizationAppleIdCredential},
});

const RecordType UserCreateRequest::record = RecordType::Of<UserCreateRequest>("UserCreateRequest", &UserLoginRequest::record, {
    {101, "Name", &UserCreateRequest::Name},
    {102, "DisplayName", &UserCreateRequest::DisplayName},
    {103, "AutoGenerateName", &UserCreateRequest::AutoGenerateName},
});

// At most two messages: one on the address, one on the identity that some provider vouches for.
ValidationResult UserLoginRequest::IsValid() const {
    ValidationResult result;
    if (!Email.Empty() && !IsValidEmailAddress(Email)) result.AddError(Errors::Users::InvalidEmailAddress);

    auto provider = GameCenterAuthRequest ? ::Kindrel::SsoType::GameCenter : SsoType;
    if (!provider) return result;
    switch (*provider) {
    case ::Kindrel::SsoType::CorvaneIdentity:
        if (SsoToken.Empty()) result.AddError(Errors::Users::InvalidCorvaneIdentityAccessToken);
        break;
    case ::Kindrel::SsoType::SignInWithApple:
        if (!AuthorizationAppleIdCredential || !AuthorizationAppleIdCredential->IsValid()) result.AddError(Errors::Users::InvalidSignInWithAppleIdentity);
        break;
    case ::Kindrel::SsoType::GameCenter:
        if (!GameCenterAuthRequest || !GameCenterAuthRequest->IsValid()) result.AddError(Errors::Users::InvalidGameCenterIdentity);
        break;
    default:
        if (SsoToken.Empty()) result.AddError(Errors::Sessions::SsoTokenInvalid);
    }
    return result;
}

}

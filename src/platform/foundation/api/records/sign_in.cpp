/*
 * Gives the fields of the sign-in records the numbers under which they are serialized, and checks
 * login requests. In protocol buffers a field is known by its number and not by its name, so a
 * field can be renamed, but a changed or reused number makes data from the other side unreadable
 * or puts it in the wrong field. UserLoginRequest::IsValid relies on the IsValid of the nested
 * credential records, and UserCreateRequest inherits it, so creating an account passes the same
 * checks as logging in.
 */
#include "platform/foundation/api/records/sign_in.h"

#include "platform/foundation/api/enums/users.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/users.h"
#include "rules/play/api/enums/game.h"
#include "wire/api/records/small_modules.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/names.h"

namespace Kindrel {

RECORD(AuthorizationAppleIdCredential, UserIdentifier = 1, IdentityToken = 2, AuthorizationCode = 3, RealUserStatus = 4);
// The fields that are added to those of DeviceUserDto have a range of their own, from 201 on.
RECORD(UserLoginResponse, FirstLoginForGame = 201, FacebookConnectIncentives = 202, LastActivityDate = 203);
RECORD(UserInfo, UserId = 1, Name = 2, DisplayName = 3, UserPicture = 4, TotalStarsEarned = 5, Level = 6, PlayerType = 7,
    StarLevel = 8, EquippedVanityItems = 9, Behaviors = 10, Presence = 11, Created = 12);
RECORD(AutoLoginMatchedUserDto, UserId = 1, UserLoginInfo = 2, UserInfo = 3, LastActivityDate = 4);
RECORD(AutoLoginResponse, MatchingUsers = 1);
RECORD(GameCenterAuthRequest, PublicKeyUrl = 1, PlayerId = 2, BundleIdentifier = 3, Signature = 4, Salt = 5, Timestamp = 6,
    PlayerName = 7);
RECORD(GameCenterUpdateRequest, PlayerId = 1, PlayerName = 2);
RECORD(GooglePlayGamesRequest, AuthCode = 1);
// The only field has the number 2, so don't renumber it to 1 to tidy up.
RECORD(SignInWithAppleUpdateRequest, UserToken = 2);
RECORD(UserLoginRequest, Email = 1, Password = 2, SsoToken = 3, SsoType = 4, GameCenterAuthRequest = 5,
    AuthorizationAppleIdCredential = 6);
// UserLoginRequest already uses 1 to 6 for the inherited fields, so the added ones start at 101.
// This leaves the base record room to grow without a clash.
RECORD(UserCreateRequest, Name = 101, DisplayName = 102, AutoGenerateName = 103);

// At most two messages: one about the address, and one about the identity that a provider has confirmed.
ValidationResult UserLoginRequest::IsValid() const {
    ValidationResult result;
    // An empty address is accepted, since guests and users of a provider may have none.
    if (!Email.Empty() && !IsValidEmailAddress(Email)) result.AddError(Errors::Users::InvalidEmailAddress);

    // A GameCenterAuthRequest takes precedence over SsoType: if it is set and SsoType is
    // SignInWithApple, only the Game Center data is checked. The enum is written with ::Kindrel::
    // because the member SsoType hides it here.
    auto provider = GameCenterAuthRequest ? ::Kindrel::SsoType::GameCenter : SsoType;
    // Without a provider only the address has been checked; whether there is a password isn't
    // looked at.
    if (!provider) return result;
    switch (*provider) {
    case ::Kindrel::SsoType::CorvaneIdentity:
        if (SsoToken.Empty()) result.AddError(Errors::Users::InvalidCorvaneIdentityAccessToken);
        break;
    case ::Kindrel::SsoType::SignInWithApple:
        // The test for null has to come first, because SsoType can name the provider while the
        // credential is absent.
        if (!AuthorizationAppleIdCredential || !AuthorizationAppleIdCredential->IsValid()) result.AddError(Errors::Users::InvalidSignInWithAppleIdentity);
        break;
    case ::Kindrel::SsoType::GameCenter:
        if (!GameCenterAuthRequest || !GameCenterAuthRequest->IsValid()) result.AddError(Errors::Users::InvalidGameCenterIdentity);
        break;
    default:
        // Every provider without a case of its own is identified by SsoToken alone.
        if (SsoToken.Empty()) result.AddError(Errors::Sessions::SsoTokenInvalid);
    }
    return result;
}

}

// Records for signing in and for creating accounts.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/enums/users.h"
#include "platform/foundation/api/records/users.h"
#include "platform/foundation/validation_result.h"
#include "rules/play/api/enums/game.h"

namespace Kindrel {

// These types are only held through Ref here, so declaring them is enough. The base class
// DeviceUserDto, in contrast, must be complete, hence the include of users.h.
struct EquippedVanityItems;
struct InventoryAdjustmentDto;
struct PresenceDto;
struct UserBehaviorDto;
struct UserPicture;

struct AuthorizationAppleIdCredential : Record {
    Text UserIdentifier;
    Text IdentityToken;
    Text AuthorizationCode;
    int RealUserStatus = 0;

    // RealUserStatus isn't examined, so a credential whose status is still 0 is valid if its three
    // texts are there.
    bool IsValid() const {
        return !UserIdentifier.Empty() && !IdentityToken.Empty() && !AuthorizationCode.Empty();
    }

    static const RecordType record;
    // Virtual, so that code that has only a Record& gets the description of the actual type.
    const RecordType& recordType() const override { return record; }
};

struct UserLoginResponse : DeviceUserDto {
    // Absent is a third state besides true and false, so test for a value before reading it.
    std::optional<bool> FirstLoginForGame;
    Ref<InventoryAdjustmentDto> FacebookConnectIncentives;
    std::optional<DateTime> LastActivityDate;

    static const RecordType record;
    // A record that extends another must override this again. Otherwise it would be described as
    // its base, and the fields that it adds would be lost.
    const RecordType& recordType() const override { return record; }
};

struct UserInfo : Record {
    int UserId = 0;
    Text Name;
    Text DisplayName;
    // The member has the same name as its type and hides it in this struct, so the type needs its
    // full name.
    Ref<::Kindrel::UserPicture> UserPicture;
    int TotalStarsEarned = 0;
    int Level = 0;
    ::Kindrel::PlayerType PlayerType{};
    int StarLevel = 0;
    Ref<::Kindrel::EquippedVanityItems> EquippedVanityItems;
    std::vector<Ref<UserBehaviorDto>> Behaviors;
    Ref<PresenceDto> Presence;
    std::optional<DateTime> Created;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AutoLoginMatchedUserDto : Record {
    int UserId = 0;
    Ref<UserLoginResponse> UserLoginInfo;
    Ref<::Kindrel::UserInfo> UserInfo;
    // Unlike the field of this name in UserLoginResponse, this one can't be absent; if nothing
    // sets it, it holds a default DateTime.
    DateTime LastActivityDate;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AutoLoginResponse : Record {
    std::vector<Ref<AutoLoginMatchedUserDto>> MatchingUsers;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GameCenterAuthRequest : Record {
    Text PublicKeyUrl;
    Text PlayerId;
    Text BundleIdentifier;
    Text Signature;
    Text Salt;
    int64_t Timestamp = 0;
    Text PlayerName;

    // PlayerName may be empty. All other fields are required, and Timestamp must be above 0, so a
    // record that was never filled in fails.
    bool IsValid() const {
        return !PublicKeyUrl.Empty() && !PlayerId.Empty() && !BundleIdentifier.Empty() &&
            !Signature.Empty() && !Salt.Empty() && Timestamp > 0;
    }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GameCenterUpdateRequest : Record {
    Text PlayerId;
    Text PlayerName;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GooglePlayGamesRequest : Record {
    Text AuthCode;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SignInWithAppleUpdateRequest : Record {
    Text UserToken;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UserLoginRequest : Record {
    Text Email;
    Text Password;
    Text SsoToken;
    // If this is absent and there is no GameCenterAuthRequest, IsValid takes the request as one
    // without a provider.
    std::optional<::Kindrel::SsoType> SsoType;
    Ref<::Kindrel::GameCenterAuthRequest> GameCenterAuthRequest;
    Ref<::Kindrel::AuthorizationAppleIdCredential> AuthorizationAppleIdCredential;

    // Returns the errors that it finds instead of a bool, unlike the IsValid of the nested
    // records. Empty fields are mostly no error, as which ones are needed depends on the provider.
    ValidationResult IsValid() const;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UserCreateRequest : UserLoginRequest {
    Text Name;
    Text DisplayName;
    bool AutoGenerateName = false;

    // Looks at the same two fields that choose the provider in IsValid, plus the address. A name,
    // a password or an SsoToken alone doesn't change the result: with only DisplayName set, the
    // request is still that of a guest.
    bool IsGuest() const { return Email.Empty() && !GameCenterAuthRequest && !SsoType; }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}

// Records for opening a session, with what client and server tell each other about the device and the user.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/enums/session.h"
#include "rules/play/api/enums/game.h"

namespace Kindrel {

// Declared only, since the records below hold just a Ref to them. Code that reads their members
// needs the headers that define them.
struct ClientVersion;
struct InventoryAdjustmentDto;
struct UserPicture;

struct ClientUpdate : Record {
    bool IsRequired = false;
    Text UpdateMessage;
    Text UpdateTitle;
    Text UpdateUrl;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GeoLocation : Record {
    double Lat = 0;
    double Lng = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct OpenRequest : Record {
    Text PushToken;
    Text FacebookAccessToken;
    Text AutoConfigGitHash;
    // Has three states: yes, no and not told. Don't treat an absent value as a no without need.
    std::optional<bool> IsIdfaEnabled;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UserDto : Record {
    int Id = 0;
    Text Name;
    Text DisplayName;
    // Written with the namespace because the member hides the type of the same name. PlayerType
    // here and several members of OpenResponse and TargetDto do the same.
    Ref<::Kindrel::UserPicture> UserPicture;
    ::Kindrel::PlayerType PlayerType{};
    std::optional<DateTime> Created;

    // Falls back to Name if there is no DisplayName. Use this for showing a user, as DisplayName
    // alone may be missing.
    Text GetDisplayName() const { return DisplayName.Or(Name); }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The parts are separate references and can be null independently, so test User or ClientUpdate
// before reading from it.
struct OpenResponse : Record {
    Ref<::Kindrel::GeoLocation> GeoLocation;
    Ref<::Kindrel::ClientUpdate> ClientUpdate;
    Ref<InventoryAdjustmentDto> PushNotificationIncentive;
    Text PusherKey;
    Ref<UserDto> User;
    Text PusherCluster;
    bool ShouldUnlinkFromFacebook = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Describes a build by bundle, platform, store and range of versions. Either version can be null,
// and nothing here compares them or checks their order.
struct TargetDto : Record {
    Text Bundle;
    Ref<ClientVersion> MinimumClientVersion;
    Ref<ClientVersion> MaximumClientVersion;
    ::Kindrel::Platform Platform{};
    PlatformStore Store{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}

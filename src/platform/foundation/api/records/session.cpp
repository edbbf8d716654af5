#include "platform/foundation/api/records/session.h"

#include "platform/foundation/api/enums/session.h"
#include "platform/foundation/api/records/errors_and_events.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/users.h"
#include "rules/play/api/enums/game.h"

namespace Kindrel {

const RecordType ClientUpdate::record = RecordType::Of<ClientUpdate>("ClientUpdate", nullptr, {
    {1, "IsRequired", &ClientUpdate::IsRequired},
    {2, "UpdateMessage", &ClientUpdate::UpdateMessage},
    {3, "UpdateTitle", &ClientUpdate::UpdateTitle},
    {4, "UpdateUrl", &ClientUpdate::UpdateUrl},
});

const RecordType GeoLocation::record = RecordType::Of<GeoLocation>("GeoLocation", nullptr, {
    {1, "Lat", &GeoLocation::Lat},
    {2, "Lng", &GeoLocation::Lng},
});

const RecordType OpenRequest::record = RecordType::Of<OpenRequest>("OpenRequest", nullptr, {
    {1, "PushToken", &OpenRequest::PushToken},
    {2, "FacebookAccessToken", &OpenRequest::FacebookAccessToken},
    {3, "AutoConfigGitHash", &OpenRequest::AutoConfigGitHash},
    {4, "IsIdfaEnabled", &OpenRequest::IsIdfaEnabled},
});

const RecordType UserDto::record = RecordType::Of<UserDto>("UserDto", nullptr, {
    {1, "Id", &UserDto::Id},
    {2, "Name", &UserDto::Name},
    {3, "DisplayName", &UserDto::DisplayName},
    {4, "UserPicture", &UserDto::UserPicture},
    {5, "PlayerType", &UserDto::PlayerType},
    {6, "Created", &UserDto::Created},
});

const RecordType OpenResponse::record = RecordType::Of<OpenResponse>("OpenResponse", nullptr, {
    {1, "GeoLocation", &OpenResponse::GeoLocation},
    {2, "ClientUpdate", &OpenResponse::ClientUpdate},
    {3, "PushNotificationIncentive", &OpenResponse::PushNotificationIncentive},
    {4, "PusherKey", &OpenResponse::PusherKey},
    {5, "User", &OpenResponse::User},
    {6, "PusherCluster", &OpenResponse::PusherCluster},
    {7, "ShouldUnlinkFromFacebook", &OpenResponse::ShouldUnlinkFromFacebook},
});

const RecordType TargetDto::record = RecordType::Of<TargetDto>("TargetDto", nullptr, {
    {1, "Bundle", &TargetDto::Bundle},
    {2, "MinimumClientVersion", &TargetDto::MinimumClientVersion},
    {3, "MaximumClientVersion", &TargetDto::MaximumClientVersion},
    {4, "Platform", &TargetDto::Platform},
    {5, "Store", &TargetDto::Store},
});

}

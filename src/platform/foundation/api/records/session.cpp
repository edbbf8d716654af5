/*
 * Registers the records for opening a session. The headers of the inventory and user records are
 * included because session.h only declares some of the types that its records refer to. A member
 * added there needs a number here that its record doesn't use yet.
 */
#include "platform/foundation/api/records/session.h"

#include "platform/foundation/api/enums/session.h"
#include "platform/foundation/api/records/errors_and_events.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/users.h"
#include "rules/play/api/enums/game.h"

namespace Kindrel {

RECORD(ClientUpdate, IsRequired = 1, UpdateMessage = 2, UpdateTitle = 3, UpdateUrl = 4);
RECORD(GeoLocation, Lat = 1, Lng = 2);
RECORD(OpenRequest, PushToken = 1, FacebookAccessToken = 2, AutoConfigGitHash = 3, IsIdfaEnabled = 4);
RECORD(UserDto, Id = 1, Name = 2, DisplayName = 3, UserPicture = 4, PlayerType = 5, Created = 6);
RECORD(OpenResponse, GeoLocation = 1, ClientUpdate = 2, PushNotificationIncentive = 3, PusherKey = 4, User = 5, PusherCluster = 6,
    ShouldUnlinkFromFacebook = 7);
RECORD(TargetDto, Bundle = 1, MinimumClientVersion = 2, MaximumClientVersion = 3, Platform = 4, Store = 5);

}

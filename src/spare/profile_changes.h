// Changes single fields of the player's profile on the platform. This game uses a profile of its own instead.
#pragma once
#include "platform/services/user_service.h"

namespace Kindrel {

struct ProfileChange {
    Text Name = {}, DisplayName = {}, Password = {};
    std::optional<bool> PromotedBuddiesEnabled = {}, PresenceEnabled = {};
};
// Fields that are empty in `change` stay as they are. If all are empty, no request is sent and `callback` is
// called at once.
void UpdateProfile(const ProfileChange& change, UserService::ErrorCallback callback);

void UpdatePicture(Bytes image, UserService::ErrorCallback callback);
void RemovePicture(UserService::ErrorCallback callback);

}

// Changes of the platform's own profile, field by field. (This game's profile has its own.)
#pragma once
#include "platform/services/user_service.h"

namespace Kindrel {

struct ProfileChange {
    Text Name = {}, DisplayName = {}, Password = {};
    std::optional<bool> PromotedBuddiesEnabled = {}, PresenceEnabled = {};
};
// what is left out stays; nothing at all asks nobody
void UpdateProfile(const ProfileChange& change, UserService::Done callback);

void UpdatePicture(Bytes image, UserService::Done callback);
void RemovePicture(UserService::Done callback);

}

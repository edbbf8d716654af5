// What becomes of the signed-in user, through DomainEvents.
#pragma once
#include "platform/foundation/api/records/sign_in.h"

namespace Kindrel {

struct LineItemAdjustmentDto;

struct UserLoggedInEvent {  // not raised for the one who was signed in when the program ended
    Ref<DeviceUserDto> User;
    bool IsNewUser = false;
    Ref<InventoryAdjustmentDto> FacebookConnectIncentives;
    std::optional<DateTime> LastActivityDate;
};
struct UserLoggedOutEvent {};
struct UserInfoUpdatedEvent {
    Ref<DeviceUserDto> User;
};
struct UserReceivedFacebookConnectAwardsEvent {
    std::vector<Ref<LineItemAdjustmentDto>> Adjustments;
};

// The server has opened a session for this device: by it come the keys for what it pushes.
struct AppOpenEvent {
    Ref<OpenResponse> Response;
};

}

// Events about the player who is signed in, raised through DomainEvents.
#pragma once
#include "platform/foundation/api/records/sign_in.h"

namespace Kindrel {

struct LineItemAdjustmentDto;

// Not raised if the player is still signed in from the last session.
struct UserLoggedInEvent {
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

// The server has opened a session for this device. The response contains the key for pushed events.
struct AppOpenEvent {
    Ref<OpenResponse> Response;
};

}

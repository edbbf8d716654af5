// What the request layer tells everybody, through DomainEvents.
#pragma once
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Kindrel {

// The game server was lost or found again. Raised twice for each change: first the fact alone, then with its reason.
struct ConnectivityChangedEvent {
    bool IsOnline = true;
    Text OfflineReason = {};  // for logs
};

// A request has moved no byte for some seconds; or, after that, one has finished.
struct SlowNetworkStatusChangedEvent {
    bool IsNetworkSlow = false;
};

// The server does not know whoever is signed in on this device: it has lost its data, or is another one.
struct SessionRefusedEvent {};

// With each answer: what the player owns is in this state. Another number, another purse.
struct PurseNamedEvent {
    int64_t State;
};

struct MaintenanceModeEvent {
    bool OnMaintenance = false;
    Text ErrorMessage;  // the server's own words
};

}

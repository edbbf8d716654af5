// Events about the connection to the server, raised through DomainEvents.
#pragma once
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Kindrel {

// The connection to the game server was lost or restored. Raised twice for each change: first without a
// reason, then with the reason, if there is one.
struct ConnectivityChangedEvent {
    bool IsOnline = true;
    Text OfflineReason = {};  // for logs
};

// A request has neither sent nor received a byte for some seconds, or a request has ended after that.
struct SlowNetworkStatusChangedEvent {
    bool IsNetworkSlow = false;
};

// The server doesn't know the session of this device. It has lost its data, or it is another server.
struct SessionRefusedEvent {};

// The server sends this number with its answers. As long as it stays the same, so do the player's
// possessions.
struct PurseStateReceivedEvent {
    int64_t State;
};

struct MaintenanceModeEvent {
    bool OnMaintenance = false;
    Text ErrorMessage;  // from the server
};

}

#pragma once
#include "base/date_time.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

// The server's date was put right, or set: what the client was told by the old one holds no longer.
struct ServerDateMovedEvent {};

class IServerClock {
public:
    virtual ~IServerClock() = default;
    // What the server's clock shows, as its last answer lets us know; none before the platform's services have started.
    virtual std::optional<DateTime> ApproximateServerTime() const = 0;
};

}

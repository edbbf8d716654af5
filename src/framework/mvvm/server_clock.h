// The server's time, as the client knows it.
#pragma once
#include "base/date_time.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

// The difference between the server's clock and the device's has changed by more than a minute. Data that
// the server has sent before may be out of date, so services ask for it again.
struct ServerDateMovedEvent {};

class IServerClock {
public:
    virtual ~IServerClock() = default;
    // Estimated from the server's last answer. Empty until the platform's services have started.
    virtual std::optional<DateTime> ApproximateServerTime() const = 0;
};

}

// The server's current time. It is the last time that the server has sent, plus the time that has passed
// since then. So it doesn't depend on the device's clock.
#pragma once
#include "framework/mvvm/client_clock.h"

namespace Kindrel {

class ServerDateTime {
public:
    explicit ServerDateTime(
        DateTime serverTimeUtc, double secondsSinceStartup = Harbix::EngineClock().RealtimeSinceStartup())
        : _serverTimeUtc(serverTimeUtc), _secondsSinceStartup(secondsSinceStartup) {}

    DateTime UtcNow(double secondsSinceStartup = Harbix::EngineClock().RealtimeSinceStartup()) const {
        return _serverTimeUtc.AddSeconds(secondsSinceStartup - _secondsSinceStartup);
    }

private:
    DateTime _serverTimeUtc;
    double _secondsSinceStartup;
};

}

#pragma once
#include "framework/mvvm/client_clock.h"

namespace Kindrel {

// A time that the server told. It goes on with the time since the program's start, whatever the device's clock says.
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

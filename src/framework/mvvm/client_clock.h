// The client's clock. The device's time goes on with the real time since the start, whatever the player does to the
// device's clock. The server's time is constant within a frame and goes back only at a Sync, or when the
// server's clock has been set back.
#pragma once
#include "framework/mvvm/server_clock.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

// Where time comes from; tests have their own.
class IEngineClock {
public:
    virtual ~IEngineClock() = default;
    virtual DateTime UtcNow() const = 0;
    virtual double RealtimeSinceStartup() const = 0;  // seconds, also those in which the machine slept
};
class EngineClock : public IEngineClock {
public:
    DateTime UtcNow() const override { return DateTime::UtcNow(); }
    double RealtimeSinceStartup() const override;
};

class ClientClock : public Clock {
public:
    explicit ClientClock(Ref<IEngineClock> engineClock = Make<EngineClock>());

    DateTime ServerTime() override;  // the device's before the server is known
    DateTime DeviceTime() override { return _deviceTime; }
    void Update() override;
    void Sync() override { _serverTime.reset(); }

private:
    DateTime Now() const;

    Ref<IEngineClock> _engineClock;
    DateTime _start;  // when its real time was 0
    DateTime _deviceTime;
    std::optional<DateTime> _serverTime;
    std::optional<TimeSpan> _serverAhead;  // of the device
    Service<IServerClock> _networkService;
};

}

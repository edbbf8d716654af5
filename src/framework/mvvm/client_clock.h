// The client's clock. The device's time is read once, at the start. After that it goes on with the real time,
// so the player can't change it by setting the device's clock. The server's time is constant within a frame.
// It goes back only after a Sync, or when the server's clock has been set back.
#pragma once
#include "framework/mvvm/server_clock.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

// The source of the time. Tests replace it.
class IEngineClock {
public:
    virtual ~IEngineClock() = default;
    virtual DateTime UtcNow() const = 0;
    virtual double RealtimeSinceStartup() const = 0;  // seconds, including those in which the machine slept
};
class EngineClock : public IEngineClock {
public:
    DateTime UtcNow() const override { return DateTime::UtcNow(); }
    double RealtimeSinceStartup() const override;
};

class ClientClock : public Clock {
public:
    explicit ClientClock(Ref<IEngineClock> engineClock = Make<EngineClock>());

    DateTime ServerTime() override;  // the device's time until the server's is known
    DateTime DeviceTime() override { return _deviceTime; }
    void Update() override;
    void Sync() override { _serverTime.reset(); }

private:
    DateTime CurrentDeviceTime() const;

    Ref<IEngineClock> _engineClock;
    DateTime _startupTime;  // the time at which RealtimeSinceStartup was 0
    DateTime _deviceTime;
    std::optional<DateTime> _serverTime;
    std::optional<TimeSpan> _serverOffset;  // the server's time minus the device's
    Service<IServerClock> _serverClock;
};

}

/*
 * Derives the device's time from one reading of the system clock plus the seconds that have
 * passed, and combines it with the server's answers. Each Update refreshes both times and compares
 * them. ServerTime asks the server's clock itself only while no answer is stored, as after a Sync.
 */
#include "framework/mvvm/client_clock.h"

#include <ctime>

#include "base/simulated_time.h"
#include "platform/foundation/domain_events.h"

namespace Harbix {

double EngineClock::RealtimeSinceStartup() const {
    if (auto elapsed = SimulatedTime::Elapsed()) return elapsed->TotalSeconds();
    auto secondsSinceBoot = [] {
        timespec time{};
        clock_gettime(CLOCK_BOOTTIME, &time);
        return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
    };
    // Set by the first call, which therefore returns about 0. All EngineClock objects share it.
    static const double start = secondsSinceBoot();
    return secondsSinceBoot() - start;
}

static TimeSpan TimeSinceStartup(const IEngineClock& clock) {
    return TimeSpan(int64_t(clock.RealtimeSinceStartup() * TimeSpan::PerSecond));
}

ClientClock::ClientClock(Ref<IEngineClock> engineClock)
    : _engineClock(std::move(engineClock)),
      _startupTime(_engineClock->UtcNow() - TimeSinceStartup(*_engineClock)),
      _deviceTime(CurrentDeviceTime()) {}

DateTime ClientClock::CurrentDeviceTime() const {
    return _startupTime + TimeSinceStartup(*_engineClock);
}

void ClientClock::Update() {
    _deviceTime = CurrentDeviceTime();
    auto server = _serverClock->ApproximateServerTime();
    // Smaller steps back are only due to rounding in the server's answers.
    const bool isSetBack = server && _serverTime && *server < _serverTime->AddMinutes(-1);
    if (server && (!_serverTime || *server > *_serverTime || isSetBack)) _serverTime = server;
    if (server) {
        const TimeSpan offset = *server - _deviceTime;
        // The first offset is compared with itself, so it raises no event. Later a change of over
        // a minute either way does, say from +10 to +75 seconds.
        const TimeSpan lastOffset = std::exchange(_serverOffset, offset).value_or(offset);
        if ((offset - lastOffset).Duration() > TimeSpan::FromMinutes(1)) {
            DomainEvents::Raise(ServerDateMovedEvent{});
        }
    }
    Clock::Update();
}

DateTime ClientClock::ServerTime() {
    if (!_serverTime) _serverTime = _serverClock->ApproximateServerTime();
    return _serverTime.value_or(_deviceTime);
}

}

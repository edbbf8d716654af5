#include "framework/mvvm/client_clock.h"

#include <ctime>

#include "base/simulated_time.h"
#include "platform/foundation/domain_events.h"

namespace Harbix {

double EngineClock::RealtimeSinceStartup() const {
    if (auto elapsed = SimulatedTime::Elapsed()) return elapsed->TotalSeconds();
    auto now = [] {
        timespec time{};
        clock_gettime(CLOCK_BOOTTIME, &time);
        return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
    };
    static const double start = now();
    return now() - start;
}

static TimeSpan Since(const IEngineClock& clock) {
    return TimeSpan(int64_t(clock.RealtimeSinceStartup() * TimeSpan::PerSecond));
}

ClientClock::ClientClock(Ref<IEngineClock> engineClock)
    : _engineClock(std::move(engineClock)),
      _start(_engineClock->UtcNow() - Since(*_engineClock)),
      _deviceTime(Now()) {}

DateTime ClientClock::Now() const {
    return _start + Since(*_engineClock);
}

void ClientClock::Update() {
    _deviceTime = Now();
    auto server = _networkService->ApproximateServerTime();
    // Smaller steps back are only due to rounding in the server's answers.
    const bool isSetBack = server && _serverTime && *server < _serverTime->AddMinutes(-1);
    if (server && (!_serverTime || *server > *_serverTime || isSetBack)) _serverTime = server;
    if (server) {
        const TimeSpan ahead = *server - _deviceTime;
        const TimeSpan before = std::exchange(_serverAhead, ahead).value_or(ahead);
        if ((ahead - before).Duration() > TimeSpan::FromMinutes(1)) {
            DomainEvents::Raise(ServerDateMovedEvent{});
        }
    }
    Clock::Update();
}

DateTime ClientClock::ServerTime() {
    if (!_serverTime) _serverTime = _networkService->ApproximateServerTime();
    return _serverTime.value_or(_deviceTime);
}

}

#include "server/core/world_clock.h"

#include <sys/timex.h>

#include <ctime>

#include "platform/foundation/common_service_factory.h"

namespace Lexaro::Server {

TimeSpan Machine::Uptime() const {
    timespec time{};
    clock_gettime(CLOCK_BOOTTIME, &time);
    return TimeSpan(time.tv_sec * TimeSpan::PerSecond + time.tv_nsec / 100);
}

bool Machine::HasNetworkTime() const {
    timex state{};
    const int clockState = adjtimex(&state);
    return clockState >= TIME_OK && clockState < TIME_ERROR;
}

// If the last visit lies in the future, the machine's clock was ahead at that time. Then the date continues
// from there all the same, and the correction is a step back.
WorldClock::WorldClock(Ref<Machine> machine, std::optional<DateTime> lastVisit)
    : _machine(std::move(machine)) {
    const DateTime date = _machine->Date();
    const bool continuesFromVisit = lastVisit && (!IsMachineDateReliable() || *lastVisit > date);
    const DateTime& start = continuesFromVisit ? *lastVisit : date;
    _switchOnTicks = start.Ticks() - _startUptime.Ticks();
}

static const TimeSpan MinStep = TimeSpan::FromMinutes(1);

bool WorldClock::IsDateReliable() const {
    return IsMachineDateReliable() && (_machine->Date() - DateAt(_machine->Uptime())).Duration() < MinStep;
}

TimeSpan WorldClock::AdoptMachineDate() {
    static const TimeSpan MaxWait = TimeSpan::FromMinutes(15);  // in case round follows round
    if (!IsMachineDateReliable()) return {};
    const TimeSpan step = _machine->Date() - ServerTime();
    const TimeSpan uptime = _machine->Uptime();
    if (step.Duration() < MinStep) {
        // Less than a second is only the time between the two questions.
        if (step.Duration() >= TimeSpan::FromSeconds(1)) _switchOnTicks += step.Ticks();
        _stepDueSince.reset();
        return {};
    }
    if (!_stepDueSince) _stepDueSince = uptime;
    if (uptime < std::min(_lastRoundEnd, *_stepDueSince + MaxWait)) return {};
    _stepDueSince.reset();
    _switchOnTicks += step.Ticks();
    return step;
}

void WorldClock::DelayStepsUntil(DateTime end) {
    // There is no clock yet while the database is being repaired.
    const auto clock = CommonServiceFactory::GetServiceIfExists<IClock>().As<WorldClock>();
    if (clock) {
        clock->_lastRoundEnd = std::max(clock->_lastRoundEnd, TimeSpan(end.Ticks() - clock->_switchOnTicks));
    }
}

}

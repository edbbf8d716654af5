#include "server/core/world_clock.h"

#include <sys/timex.h>

#include <ctime>

namespace Lexaro::Server {

TimeSpan Machine::Uptime() const {
    timespec time{};
    clock_gettime(CLOCK_BOOTTIME, &time);
    return TimeSpan(time.tv_sec * TimeSpan::PerSecond + time.tv_nsec / 100);
}

bool Machine::IsTold() const {
    timex state{};
    const int told = adjtimex(&state);
    return told >= TIME_OK && told < TIME_ERROR;
}

// Where the last date lies ahead, the clock was: to begin with it makes that a step back, too.
WorldClock::WorldClock(Ref<Machine> machine, std::optional<DateTime> last) : _machine(std::move(machine)) {
    const DateTime date = _machine->Date();
    _switchedOn = (last && (!IsSettled() || *last > date) ? *last : date).Ticks() - _uptimeThen.Ticks();
}

TimeSpan WorldClock::Follow() {
    if (!IsSettled()) return {};
    const TimeSpan step = _machine->Date() - ServerTime();
    if (step.Duration() < TimeSpan::FromSeconds(1)) return {};  // to ask for both takes a moment
    _switchedOn += step.Ticks();
    return step.Duration() < TimeSpan::FromMinutes(1) ? TimeSpan() : step;
}

}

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

static const TimeSpan SmallestStep = TimeSpan::FromMinutes(1);

bool WorldClock::IsSure() const {
    return IsSettled() && (_machine->Date() - After(_machine->Uptime())).Duration() < SmallestStep;
}

TimeSpan WorldClock::Follow() {
    static const TimeSpan LongestWait = TimeSpan::FromMinutes(15);  // where somebody always plays
    if (!IsSettled()) return {};
    const TimeSpan step = _machine->Date() - ServerTime(), uptime = _machine->Uptime();
    if (step.Duration() < SmallestStep) {
        // to ask for both takes a moment
        if (step.Duration() >= TimeSpan::FromSeconds(1)) _switchedOn += step.Ticks();
        _dueSince.reset();
        return {};
    }
    if (!_dueSince) _dueSince = uptime;
    if (uptime < std::min(_roundsEnd, *_dueSince + LongestWait)) return {};
    _dueSince.reset();
    _switchedOn += step.Ticks();
    return step;
}

void WorldClock::LetRoundEnd(DateTime end) {
    // none while the database is repaired
    const auto clock = CommonServiceFactory::GetServiceIfExists<IClock>().As<WorldClock>();
    if (clock) clock->_roundsEnd = std::max(clock->_roundsEnd, TimeSpan(end.Ticks() - clock->_switchedOn));
}

}

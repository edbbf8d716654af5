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

// If the last visit lies in the future, the machine's clock was ahead at that time. Then the date continues
// from there all the same, and the correction is a step back.
WorldClock::WorldClock(Ref<Machine> machine, std::optional<DateTime> last) : _machine(std::move(machine)) {
    const DateTime date = _machine->Date();
    const bool continues = last && (!IsSettled() || *last > date);
    const DateTime& start = continues ? *last : date;
    _switchedOn = start.Ticks() - _uptimeThen.Ticks();
}

static const TimeSpan SmallestStep = TimeSpan::FromMinutes(1);

bool WorldClock::IsSure() const {
    return IsSettled() && (_machine->Date() - After(_machine->Uptime())).Duration() < SmallestStep;
}

TimeSpan WorldClock::Follow() {
    static const TimeSpan LongestWait = TimeSpan::FromMinutes(15);  // in case round follows round
    if (!IsSettled()) return {};
    const TimeSpan step = _machine->Date() - ServerTime();
    const TimeSpan uptime = _machine->Uptime();
    if (step.Duration() < SmallestStep) {
        // Less than a second is only the time between the two questions.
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
    // There is no clock yet while the database is being repaired.
    const auto clock = CommonServiceFactory::GetServiceIfExists<IClock>().As<WorldClock>();
    if (clock) clock->_roundsEnd = std::max(clock->_roundsEnd, TimeSpan(end.Ticks() - clock->_switchedOn));
}

}

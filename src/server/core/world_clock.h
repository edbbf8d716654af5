// The server's date. A machine that was just switched on may show a wrong date until it gets the time from
// the network. Until then, but for three minutes at most, the server's date continues from the last visit of
// a player. After that, it is the machine's date.
//
// So the server's date can take a step. It also does if somebody sets the machine's clock.
// What is running then, such as charms, is moved by the same time (OnDateMoved in server/features.cpp).
// Timed rounds of a few minutes can't be moved, because their clients already know when they end. So the step
// waits until they are over.
#pragma once
#include "platform/foundation/api/layers.h"
#include "platform/foundation/clock.h"

namespace Lexaro::Server {

// What this machine knows about the time. Tests replace it.
class Machine {
public:
    virtual ~Machine() = default;
    virtual DateTime Date() const { return DateTime::UtcNow(); }
    virtual TimeSpan Uptime() const;  // also counts while the machine sleeps; nobody can set it
    virtual bool HasNetworkTime() const;  // whether it got the time from the network
};

class WorldClock : public Clock {
public:
    // `lastVisit` is the date of the last visit of a player.
    WorldClock(Ref<Machine> machine, std::optional<DateTime> lastVisit);

    DateTime ServerTime() override { return DateAt(_machine->Uptime()); }  // on any thread
    DateTime DeviceTime() override { return ServerTime(); }
    // Whether the date is right as far as we know, so that no step is to come.
    bool IsDateReliable() const;
    // The date on which this object was made, corrected by all steps since.
    DateTime StartDate() const { return DateAt(_startUptime); }

    // Takes over the machine's date if it can be trusted by now. Returns the step if it was a
    // minute or more, otherwise 0.
    TimeSpan AdoptMachineDate();
    // Makes the next step wait until `end`, but for a quarter of an hour at most.
    static void DelayStepsUntil(DateTime end);

private:
    DateTime DateAt(TimeSpan uptime) const {
        return DateTime(_switchOnTicks + uptime.Ticks(), DateTimeKind::Utc);
    }
    bool IsMachineDateReliable() const {
        return _machine->HasNetworkTime() || _machine->Uptime() > TimeSpan::FromMinutes(3);
    }

    const Ref<Machine> _machine;
    const TimeSpan _startUptime = _machine->Uptime();  // when this object was made
    std::atomic<int64_t> _switchOnTicks;  // the date on which the machine was switched on, in ticks
    TimeSpan _lastRoundEnd;  // the uptime at which the last timed round ends
    std::optional<TimeSpan> _stepDueSince;  // the uptime since which a step is due
};

}

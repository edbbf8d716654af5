// The server's date. A machine that was just switched on may show a wrong date until it gets the time from
// the network. Until then, but for three minutes at most, the server's date continues from the last visit of
// a player. After that, it is the machine's date.
//
// So the server's date can take a step. It also does if somebody sets the machine's clock.
// What is running then, such as charms, is moved by the same time (OnDateMoved in server/rooms.cpp).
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
    virtual bool IsTold() const;  // whether it got the time from the network
};

class WorldClock : public Clock {
public:
    // `lastVisit` is the date of the last visit of a player.
    WorldClock(Ref<Machine> machine, std::optional<DateTime> last);

    DateTime ServerTime() override { return After(_machine->Uptime()); }  // on any thread
    DateTime DeviceTime() override { return ServerTime(); }
    // Whether the date is right as far as we know, so that no step is to come.
    bool IsSure() const;
    // The date on which this object was made, corrected by all steps since.
    DateTime Began() const { return After(_uptimeThen); }

    // Takes over the machine's date if it can be trusted by now. Returns the step if it was a
    // minute or more, otherwise 0.
    TimeSpan Follow();
    // Makes the next step wait until `end`, but for a quarter of an hour at most.
    static void LetRoundEnd(DateTime end);

private:
    DateTime After(TimeSpan uptime) const {
        return DateTime(_switchedOn + uptime.Ticks(), DateTimeKind::Utc);
    }
    bool IsSettled() const { return _machine->IsTold() || _machine->Uptime() > TimeSpan::FromMinutes(3); }

    const Ref<Machine> _machine;
    const TimeSpan _uptimeThen = _machine->Uptime();  // when this object was made
    std::atomic<int64_t> _switchedOn;  // the date on which the machine was switched on, in ticks
    TimeSpan _roundsEnd;  // the uptime at which the last timed round ends
    std::optional<TimeSpan> _dueSince;  // the uptime since which a step is due
};

}

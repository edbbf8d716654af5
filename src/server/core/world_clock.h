// The server's date. A machine that was just switched on may have a wrong one: until others tell it the time, at most for three
// minutes, the date goes on from the last on which somebody was here. Then it is the machine's. What must not end by a step from
// one to the other, or because somebody sets the clock, goes along: DateMoved in server/rooms.cpp. Rounds of a few minutes against
// time don't: their clients end them by the dates that they were told. So the step waits for them.
#pragma once
#include "platform/foundation/api/layers.h"
#include "platform/foundation/clock.h"

namespace Lexaro::Server {

// What this machine knows of the time.
class Machine {
public:
    virtual ~Machine() = default;
    virtual DateTime Date() const { return DateTime::UtcNow(); }
    virtual TimeSpan Uptime() const;  // goes on while it sleeps, and nobody sets it
    virtual bool IsTold() const;  // the time, by others
};

class WorldClock : public Clock {
public:
    WorldClock(Ref<Machine> machine, std::optional<DateTime> last);  // on which somebody was here

    DateTime ServerTime() override { return After(_machine->Uptime()); }  // on any thread
    DateTime DeviceTime() override { return ServerTime(); }
    bool IsSure() const;  // no step lies ahead, as far as one can know
    DateTime Began() const { return After(_uptimeThen); }  // when this was made, as it has it now

    // takes the machine's date, if that can be believed by now; tells a step of a minute or more
    TimeSpan Follow();
    static void LetRoundEnd(DateTime end);  // no step before, for a quarter of an hour at most

private:
    DateTime After(TimeSpan uptime) const {
        return DateTime(_switchedOn + uptime.Ticks(), DateTimeKind::Utc);
    }
    bool IsSettled() const { return _machine->IsTold() || _machine->Uptime() > TimeSpan::FromMinutes(3); }

    const Ref<Machine> _machine;
    const TimeSpan _uptimeThen = _machine->Uptime();
    std::atomic<int64_t> _switchedOn;  // when the machine was
    TimeSpan _roundsEnd;  // these are uptimes
    std::optional<TimeSpan> _dueSince;  // a step
};

}

// Counts down to a date by the server's time, in steps of a second.
//
//   _countdown.Begin(endsOn, [this](TimeSpan left) { Show(left); }, [this] { End(); });
#pragma once
#include "framework/mvvm/action.h"
#include "platform/foundation/api/layers.h"
#include "platform/foundation/clock.h"

namespace Harbix {

class Countdown : public Tracked {
public:
    Countdown() = default;
    Countdown(const Countdown&) = delete;

    // Calls `update` with the time left, now and then every second. When no time is left, it also calls `end`
    // and stops. The time left is never negative.
    void Begin(DateTime endDateUtc, Action<TimeSpan> update, Action<> end = nullptr);
    void Stop();
    TimeSpan RemainingTime() const;

private:
    void CheckTime();

    DateTime _endDate;
    Action<TimeSpan> _update;
    Action<> _end;
    Connection _ticks;
};

}

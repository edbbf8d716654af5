// Counts down to a date by the server's time, once a second.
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

    // Checks at once, too: `update` hears the time left, never below zero; then, when there is none left, `end`.
    void Begin(DateTime endDateUtc, Action<TimeSpan> update, Action<> end = nullptr);
    void Stop();
    TimeSpan RemainingTime() const;

private:
    void Check();

    DateTime _endDate;
    Action<TimeSpan> _update;
    Action<> _end;
    Connection _ticks;
};

}

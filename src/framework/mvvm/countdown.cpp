/*
 * Checks the time left on each tick of the clock's seconds and once at the start, and ends itself
 * at zero.
 */
#include "framework/mvvm/countdown.h"

namespace Harbix {

TimeSpan Countdown::RemainingTime() const {
    return std::max(_endDate - Clock::Instance()->ServerTime(), TimeSpan());
}

void Countdown::Begin(DateTime endDateUtc, Action<TimeSpan> update, Action<> end) {
    _endDate = endDateUtc;
    _update = std::move(update);
    _end = std::move(end);
    _ticks = Clock::Instance()->SecondTicker.Connect([this] { CheckTime(); });
    CheckTime();
}

void Countdown::Stop() {
    _ticks = {};
    _update = nullptr;
    _end = nullptr;
}

// The callbacks may stop the countdown, begin it again or destroy it.
void Countdown::CheckTime() {
    Weak<Countdown> self(this);
    // Calls a copy, since the callback may replace or clear _update while it runs.
    if (auto update = _update) update(RemainingTime());
    if (!self || !_ticks || RemainingTime() > TimeSpan()) return;
    auto end = _end;
    // Stops before `end` is called, so that `end` can begin a new countdown.
    Stop();
    if (end) end();
}

}

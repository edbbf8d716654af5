/*
 * Counts down on the device's clock, checking at every update tick; the connection to the ticker
 * doubles as the flag for running.
 */
#include "framework/shell/delayed_callback.h"

namespace Harbix {

static int64_t DeviceTicks() {
    return Clock::Instance()->DeviceTime().Ticks();
}

void DelayedCallback::Start(DateTime when) {
    Stop();
    // The server's clock only supplies the length of the wait. A past date gives a negative rest,
    // so the next tick calls.
    _remaining = when.Ticks() - Clock::Instance()->ServerTime().Ticks();
    Resume();
}

void DelayedCallback::Start(double intervalSeconds) {
    Stop();
    _remaining = TimeSpan::FromSeconds(intervalSeconds).Ticks();
    Resume();
}

void DelayedCallback::Resume() {
    if (_ticks) return;
    _end = DeviceTicks() + _remaining;
    _ticks = Clock::Instance()->UpdateTicker.Connect([this](float) { Check(); });
}

void DelayedCallback::Stop() {
    if (!_ticks) return;
    _ticks = {};
    _remaining = _end - DeviceTicks();
}

double DelayedCallback::GetRemainingSeconds() const {
    return TimeSpan(_ticks ? _end - DeviceTicks() : _remaining).TotalSeconds();
}

void DelayedCallback::Check() {
    if (_end > DeviceTicks()) return;
    // Stopping first lets the callback call Start again.
    Stop();
    if (_callback) _callback();  // may destroy this object
}

}

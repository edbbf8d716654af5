#include "framework/shell/delayed_callback.h"

namespace Harbix {

static int64_t Now() {
    return Clock::Instance()->DeviceTime().Ticks();
}

void DelayedCallback::Start(DateTime when) {
    Stop();
    _rest = when.Ticks() - Clock::Instance()->ServerTime().Ticks();
    Resume();
}

void DelayedCallback::Start(double intervalSeconds) {
    Stop();
    _rest = TimeSpan::FromSeconds(intervalSeconds).Ticks();
    Resume();
}

void DelayedCallback::Resume() {
    if (_ticks) return;
    _rest += Now();
    _ticks = Clock::Instance()->UpdateTicker.Connect([this](float) { Check(); });
}

void DelayedCallback::Stop() {
    if (!_ticks) return;
    _ticks = {};
    _rest -= Now();
}

double DelayedCallback::GetRemainingSeconds() const {
    return TimeSpan(_ticks ? _rest - Now() : _rest).TotalSeconds();
}

void DelayedCallback::Check() {
    if (_rest > Now()) return;
    Stop();
    if (_callback) _callback();  // may destroy this object
}

}

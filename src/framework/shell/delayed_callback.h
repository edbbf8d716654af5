// Calls a function once, after a number of seconds or when the server's clock has reached a date. Start
// itself never calls it, not even if the time has already come.
//
//   DelayedCallback _expiryTimer{[this] { Expire(); }};
//   _expiryTimer.Start(event->EndTime);
#pragma once
#include "platform/foundation/api/layers.h"
#include "platform/foundation/clock.h"

namespace Harbix {

class DelayedCallback {
public:
    explicit DelayedCallback(Function<void()> callback) : _callback(std::move(callback)) {}
    DelayedCallback(const DelayedCallback&) = delete;

    void Start(DateTime when);
    void Start(double intervalSeconds);
    // Stop keeps the remaining time, and Resume continues with it.
    void Stop();
    void Resume();
    double GetRemainingSeconds() const;

private:
    void Check();

    Function<void()> _callback;
    // In ticks: the time that is left while the callback is stopped, and the device time of the call while it
    // is running.
    int64_t _remaining = 0, _end = 0;
    Connection _ticks;
};

}

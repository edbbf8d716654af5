// Calls back once: in so many seconds, or when the server's clock says so. Never within Start.
//
//   DelayedCallback _expiry{[this] { Expire(); }};
//   _expiry.Start(event->EndTime);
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
    void Stop();    // the rest is kept,
    void Resume();  // and waited for from now on
    double GetRemainingSeconds() const;

private:
    void Check();

    Function<void()> _callback;
    int64_t _rest = 0;  // ticks; while it runs, of the device's time at which it ends
    Connection _ticks;
};

}

// Runs an action at most once within a period of time, unless the call is forced.
//
//   ThrottledAction _refresh{[this] { Refresh(); }, TimeSpan::FromSeconds(12)};
//   _refresh.UpdateIfNeeded();
#pragma once
#include "framework/mvvm/of_player.h"
#include "platform/foundation/clock.h"

namespace Harbix {

struct LastRun {
    std::optional<DateTime> _lastRun;
};

class ThrottledAction : OfPlayer<LastRun> {
public:
    ThrottledAction(Function<void()> action, TimeSpan cooldown)
        : _action(std::move(action)), _cooldown(cooldown) {}

    // Returns whether the action ran.
    bool UpdateIfNeeded(bool force = false) {
        auto now = Clock::Instance()->DeviceTime();
        // If the device's clock was changed, the last run may lie in the future.
        const bool isTooEarly = _lastRun && (now - *_lastRun).Duration() <= _cooldown;
        if (!force && isTooEarly) return false;
        _lastRun = now;
        _action();
        return true;
    }

private:
    Function<void()> _action;
    TimeSpan _cooldown;
};

}

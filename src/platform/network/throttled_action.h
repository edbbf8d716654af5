// Something that need not be done again so soon.
//
//   ThrottledAction _refresh{[this] { Refresh(); }, TimeSpan::FromSeconds(12)};
//   _refresh.UpdateIfNeeded();
#pragma once
#include "framework/shell/api/teardown_events.h"
#include "platform/foundation/clock.h"

namespace Harbix {

class ThrottledAction {
public:
    ThrottledAction(Function<void()> action, TimeSpan cooldown) : _action(std::move(action)), _cooldown(cooldown) {}

    bool UpdateIfNeeded(bool forceUpdate = false) {  // whether it ran
        auto now = Clock::Instance()->DeviceTime();
        if (!forceUpdate && _lastRun && now - *_lastRun <= _cooldown) return false;
        _lastRun = now;
        _action();
        return true;
    }

private:
    Function<void()> _action;
    TimeSpan _cooldown;
    std::optional<DateTime> _lastRun;
    Connection _teardown = DomainEvents::RegisterDomainEventHandler<TeardownStartEvent>([this](auto&) { _lastRun.reset(); });
};

}

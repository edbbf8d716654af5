/*
 * Waiting callbacks sit in a multimap sorted by time. ScheduleAt starts Run if it isn't running,
 * and Run ends once the map is empty.
 */
#include "spare/event_scheduler.h"

namespace Kindrel {

int EventScheduler::ScheduleAt(DateTime fireTime, Function<void()> callback) {
    if (_now() >= fireTime) {
        callback();
        return 0;
    }
    _callbacks.emplace(fireTime, Callback{++_lastHandle, std::move(callback)});
    if (!_running.IsRunning()) _running = _routines.Start(Run());
    return _lastHandle;
}

Routine EventScheduler::Run() {
    while (!_callbacks.empty()) {
        co_await NextFrame();
        // Cancel, Drain or Stop may have emptied the map during the wait.
        if (_callbacks.empty() || _now() <= _callbacks.begin()->first) continue;
        // Taken out before the call, so the action can change the map freely.
        auto due = _callbacks.extract(_callbacks.begin());
        try {
            due.mapped().action();
        } catch (...) {
            MainThread::Report("A scheduled event");  // the other events still run
        }
    }
}

bool EventScheduler::Cancel(int handle) {
    return std::erase_if(_callbacks, [&](auto& entry) { return entry.second.handle == handle; }) > 0;
}

void EventScheduler::Drain() {
    // Collected before any call, so callbacks added by these actions don't prolong the loop.
    std::multimap<DateTime, Callback> due;
    while (!_callbacks.empty() && _callbacks.begin()->first <= _now()) {
        due.insert(due.end(), _callbacks.extract(_callbacks.begin()));
    }
    for (auto& [time, callback] : due) callback.action();
}

}

// Runs callbacks at given times: at most one in each frame, in the order of their times.
#pragma once
#include "base/date_time.h"
#include "base/routine.h"
#include "platform/foundation/api/layers.h"

namespace Kindrel {

class EventScheduler {
public:
    explicit EventScheduler(std::function<DateTime()> now) : _now(std::move(now)) {}

    // Returns a handle for Cancel. If the time has already come, runs the callback at once and returns 0.
    int ScheduleAt(DateTime fireTime, Function<void()> callback);
    bool Cancel(int handle);  // false if the callback has already run or been cancelled
    void Drain();  // runs all callbacks that are due, without waiting for the next frames
    void Stop() { _callbacks.clear(); }

private:
    Routine Run();

    struct Callback {
        int handle;
        Function<void()> action;
    };
    std::function<DateTime()> _now;
    // Callbacks for the same time are kept in the order in which they were added.
    std::multimap<DateTime, Callback> _callbacks;
    int _lastHandle = 0;
    RoutineHandle _running;
    Routines _routines;
};

}

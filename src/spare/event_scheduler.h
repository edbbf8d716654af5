// Runs callbacks when a clock says so: one a frame, in the order of their times.
#pragma once
#include "base/date_time.h"
#include "base/routine.h"
#include "platform/foundation/api/layers.h"

namespace Kindrel {

class EventScheduler {
public:
    explicit EventScheduler(std::function<DateTime()> now) : _now(std::move(now)) {}

    // the handle; 0 when the time has come: then it has run
    int ScheduleAt(DateTime fireTime, Function<void()> callback);
    bool Cancel(int handle);                                       // false when it has run
    void Drain();                                                  // all that are due
    void Stop() { _callbacks.clear(); }

private:
    Routine Run();

    struct Callback {
        int handle;
        Function<void()> action;
    };
    std::function<DateTime()> _now;
    std::multimap<DateTime, Callback> _callbacks;  // those of one time in the order in which they came
    int _last = 0;
    RoutineHandle _running;
    Routines _routines;
};

}

// Limits how many tasks run at the same time. When one ends, the most urgent of the waiting tasks is next; of
// equally urgent tasks, the one that has waited longest.
//
//   auto slot = co_await _limiter.Enter(urgency);   // its destructor lets the next task run
#pragma once
#include "base/exception.h"

namespace Kindrel {

class PriorityConcurrencyLimiter {
    struct Line;
    struct Place {
        int urgency;  // 0 goes first
        bool running;
    };

public:
    explicit PriorityConcurrencyLimiter(int maxConcurrency);

    // A place in the queue, which becomes a slot when the task may run. Its destructor leaves the queue, or
    // frees the slot for the next task.
    class Slot {
    public:
        Slot(Slot&&) = default;
        ~Slot();
        // For co_await: the task may run.
        bool Ready() const { return _place->running; }
        Slot Result() { return std::move(*this); }

    private:
        friend PriorityConcurrencyLimiter;
        Slot(std::shared_ptr<Line> line, std::shared_ptr<Place> place)
            : _line(std::move(line)), _place(std::move(place)) {}
        std::shared_ptr<Line> _line;
        std::shared_ptr<Place> _place;
    };
    Slot Enter(int urgency);

    int MaxConcurrency() const;
    void SetMaxConcurrency(int value);  // never stops a task that already runs
    int CurrentCount() const;

private:
    std::shared_ptr<Line> _line;  // shared with the slots, which may outlive the limiter
};

}

// Limits how many tasks run at the same time. When one ends, the most urgent of the waiting tasks is next; of
// equally urgent tasks, the one that has waited longest.
//
//   auto slot = co_await _limiter.Enter(urgency);   // its destructor lets the next task run
#pragma once
#include "base/exception.h"

namespace Kindrel {

class PriorityConcurrencyLimiter {
    struct Queue;
    struct QueuedTask {
        int urgency;  // 0 goes first
        bool isRunning;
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
        bool Ready() const { return _task->isRunning; }
        Slot Result() { return std::move(*this); }

    private:
        friend PriorityConcurrencyLimiter;
        Slot(std::shared_ptr<Queue> queue, std::shared_ptr<QueuedTask> task)
            : _queue(std::move(queue)), _task(std::move(task)) {}
        std::shared_ptr<Queue> _queue;
        std::shared_ptr<QueuedTask> _task;
    };
    Slot Enter(int urgency);

    int MaxConcurrency() const;
    void SetMaxConcurrency(int value);  // never stops a task that already runs
    int CurrentCount() const;

private:
    std::shared_ptr<Queue> _queue;  // shared with the slots, which may outlive the limiter
};

}

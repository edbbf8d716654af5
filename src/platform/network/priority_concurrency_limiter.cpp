/*
 * Hands out a limited number of places to tasks of different urgency. Enter puts a task into the
 * shared queue, the destructor of its Slot takes it out again, and both call NotifyWaiters, which
 * fills the free places. The queue does no locking, so all calls have to come from one thread.
 */
#include "platform/network/priority_concurrency_limiter.h"

namespace Kindrel {

struct PriorityConcurrencyLimiter::Queue {
    int maxRunning;
    int runningCount = 0;
    std::vector<std::shared_ptr<QueuedTask>> waitingTasks;  // in the order of their arrival

    void NotifyWaiters() {
        while (runningCount < maxRunning && !waitingTasks.empty()) {
            // min_element returns the first of equal elements, and new tasks are added at the
            // back, so the oldest of the most urgent wins.
            auto next = std::ranges::min_element(waitingTasks, {}, &QueuedTask::urgency);
            (*next)->isRunning = true;
            waitingTasks.erase(next);
            ++runningCount;
        }
    }
};

PriorityConcurrencyLimiter::PriorityConcurrencyLimiter(int maxConcurrency)
    : _queue(std::make_shared<Queue>(maxConcurrency)) {}

PriorityConcurrencyLimiter::Slot PriorityConcurrencyLimiter::Enter(int urgency) {
    auto task = std::make_shared<QueuedTask>(urgency, /*isRunning=*/false);
    _queue->waitingTasks.push_back(task);
    // If a place is free, the task is already running when Enter returns.
    _queue->NotifyWaiters();
    return Slot(_queue, std::move(task));
}

PriorityConcurrencyLimiter::Slot::~Slot() {
    // A slot that was moved from has no task and must not free the place a second time.
    if (!_task) return;
    if (_task->isRunning) {
        --_queue->runningCount;
    } else {
        std::erase(_queue->waitingTasks, _task);
    }
    _queue->NotifyWaiters();
}

int PriorityConcurrencyLimiter::MaxConcurrency() const {
    return _queue->maxRunning;
}
int PriorityConcurrencyLimiter::CurrentCount() const {
    return _queue->runningCount;
}

void PriorityConcurrencyLimiter::SetMaxConcurrency(int value) {
    // The server sets the limit. With 0, no request could be sent any more, not even the one for a new limit.
    _queue->maxRunning = std::max(1, value);
    _queue->NotifyWaiters();
}

}

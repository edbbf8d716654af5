/*
 * Runs the jobs through one pool task at a time: Add starts it if none is running, RunJobs takes
 * jobs until the list is empty, and Close waits until it has finished. All three share State under
 * its lock.
 */
#include "platform/foundation/job_queue.h"

#include "base/routine.h"

namespace Kindrel {

void JobQueue::Add(Function<void()> job) {
    std::lock_guard hold(_state->lock);
    if (_state->isClosed) return;
    _state->jobs.push_back(std::move(job));
    if (!std::exchange(_state->isRunning, true)) RunOnPool([state = _state] { RunJobs(*state); });
}

void JobQueue::RunJobs(State& state) {
    std::unique_lock hold(state.lock);
    while (!state.jobs.empty()) {
        auto job = std::move(state.jobs.front());
        state.jobs.pop_front();
        hold.unlock();
        try {
            job();
        } catch (...) {
            MainThread::Report("Background job");
        }
        // Destroys the job and its captures while the lock is free, so that a captured object's
        // destructor may call Add.
        job = nullptr;
        hold.lock();
    }
    state.isRunning = false;
    state.becameIdle.notify_all();
}

bool JobQueue::Close(std::chrono::milliseconds limit) {
    std::deque<Function<void()>> droppedJobs;
    std::unique_lock hold(_state->lock);
    _state->isClosed = true;
    droppedJobs.swap(_state->jobs);
    bool isIdle = _state->becameIdle.wait_for(hold, limit, [&] { return !_state->isRunning; });
    hold.unlock();  // so that `droppedJobs` is destroyed without the lock
    return isIdle;
}

}

#include "platform/foundation/job_queue.h"

#include "base/routine.h"

namespace Kindrel {

void JobQueue::Add(Function<void()> job) {
    std::lock_guard hold(_state->lock);
    if (_state->closed) return;
    _state->jobs.push_back(std::move(job));
    if (!std::exchange(_state->running, true)) RunOnPool([state = _state] { Run(*state); });
}

void JobQueue::Run(State& state) {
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
        job = nullptr;
        hold.lock();
    }
    state.running = false;
    state.idle.notify_all();
}

bool JobQueue::Close(std::chrono::milliseconds limit) {
    std::deque<Function<void()>> dropped;
    std::unique_lock hold(_state->lock);
    _state->closed = true;
    dropped.swap(_state->jobs);
    bool idle = _state->idle.wait_for(hold, limit, [&] { return !_state->running; });
    hold.unlock();  // so that `droppedJobs` is destroyed without the lock
    return idle;
}

}

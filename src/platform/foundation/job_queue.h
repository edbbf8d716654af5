// Runs jobs on another thread, one after the other, in the order in which they were added.
#pragma once
#include "base/function.h"

namespace Kindrel {
using namespace Base;

class JobQueue {
public:
    JobQueue() = default;
    JobQueue(const JobQueue&) = delete;
    ~JobQueue() { Close(/*limit=*/{}); }

    // Any thread may call this. If a job throws, the exception is reported and the next job runs.
    void Add(Function<void()> job);

    // Drops the waiting jobs and ignores new ones. Waits for the running job, but not longer than `limit`.
    // Returns false if the job is still running then.
    bool Close(std::chrono::milliseconds limit);

private:
    struct State {
        std::mutex lock;
        std::condition_variable becameIdle;
        std::deque<Function<void()>> jobs;
        bool isRunning = false;
        bool isClosed = false;
    };
    static void RunJobs(State& state);
    std::shared_ptr<State> _state = std::make_shared<State>();  // shared with the job that is running
};

}

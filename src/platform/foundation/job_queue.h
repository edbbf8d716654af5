// Jobs that run beside the main thread, one after the other in the order in which they came.
#pragma once
#include "base/function.h"

namespace Kindrel {
using namespace Base;

class JobQueue {
public:
    JobQueue() = default;
    JobQueue(const JobQueue&) = delete;
    ~JobQueue() { Close({}); }

    void Add(Function<void()> job);  // any thread; a job that throws is reported and the next one runs

    // Drops what waits, takes nothing more, and gives the job under way that long. False when it is still running.
    bool Close(std::chrono::milliseconds limit);

private:
    struct State {
        std::mutex lock;
        std::condition_variable idle;
        std::deque<Function<void()>> jobs;
        bool running = false;
        bool closed = false;
    };
    static void Run(State& state);
    std::shared_ptr<State> _state = std::make_shared<State>();  // a running job may outlive the queue
};

}

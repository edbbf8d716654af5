#include "base/pool.h"

#include "base/routine.h"
#include "base/simulated_time.h"
#include "base/wake.h"

namespace Base {

namespace {

class Pool {
public:
    std::atomic<int> unfinished = 0;

    Pool() {
        for (unsigned i = 0; i < std::clamp(std::thread::hardware_concurrency(), 2u, 8u); ++i) {
            std::thread([this] { Run(); }).detach();
        }
    }
    void Add(Function<void()> work) {
        ++unfinished;
        {
            std::lock_guard hold(_lock);
            _queue.push_back(std::move(work));
        }
        if (!SimulatedTime::Elapsed()) _some.notify_one();
    }
    void Wake() { _some.notify_all(); }

private:
    Function<void()> Take() {
        std::unique_lock hold(_lock);
        _some.wait(hold, [this] { return !_queue.empty(); });
        auto next = std::move(_queue.front());
        _queue.pop_front();
        return next;
    }
    void Run() {
        for (;; --unfinished) {
            try {
                Take()();
            } catch (...) {
                MainThread::Report("Work on the pool");
            }
        }
    }

    std::mutex _lock;
    std::condition_variable _some;
    std::deque<Function<void()>> _queue;
};

Pool& Shared() {
    static Pool& pool = *new Pool;  // outlives static destruction: its threads may still be working
    return pool;
}

}

void RunOnPool(Function<void()> work) {
    Shared().Add([work = std::move(work)]() mutable {
        struct End {
            ~End() { MainThread::Wake(); }
        } end;
        work();
    });
}
void HelpOnPool(Function<void()> work) { Shared().Add(std::move(work)); }

bool PoolIsIdle() {
    if (Shared().unfinished == 0) return true;
    Shared().Wake();
    return false;
}

}

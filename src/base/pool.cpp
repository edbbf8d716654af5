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
    void Add(Function<void()> work, bool wakes) {
        ++unfinished;
        {
            std::lock_guard hold(_lock);
            _queue.push_back({std::move(work), wakes});
        }
        if (SimulatedTime::Elapsed()) {
            ++_unannounced;
        } else {
            _some.notify_one();
        }
    }
    void Wake() {
        for (int left = _unannounced.exchange(0); left > 0; --left) _some.notify_one();
    }

private:
    struct Work {
        Function<void()> run;
        bool wakes;  // whether its end wakes the main thread
    };
    Work Take() {
        std::unique_lock hold(_lock);
        _some.wait(hold, [this] { return !_queue.empty(); });
        auto next = std::move(_queue.front());
        _queue.pop_front();
        return next;
    }
    void Run() {
        for (;;) {
            Work work = Take();
            try {
                work.run();
            } catch (...) {
                MainThread::Report("Work on the pool");
            }
            // Destroys everything that the work holds before it counts as finished.
            work.run = nullptr;
            --unfinished;
            if (work.wakes) MainThread::Wake();
        }
    }

    std::mutex _lock;
    std::condition_variable _some;
    std::atomic<int> _unannounced = 0;  // work that no thread has been notified of yet
    std::deque<Work> _queue;
};

Pool& Shared() {
    // Never destroyed: its threads may still be working while static objects are destroyed.
    static Pool& pool = *new Pool;
    return pool;
}

}

void RunOnPool(Function<void()> work) {
    Shared().Add(std::move(work), /*wakes=*/true);
}
void HelpOnPool(Function<void()> work) {
    // In simulated time the work would begin too late to be of help.
    if (!SimulatedTime::Elapsed()) Shared().Add(std::move(work), /*wakes=*/false);
}

bool PoolIsIdle() {
    if (Shared().unfinished == 0) return true;
    Shared().Wake();
    return false;
}

}

#include "base/pool.h"

#include "base/routine.h"
#include "base/simulated_time.h"
#include "base/wake.h"

namespace Base {

namespace {

class Pool {
public:
    std::atomic<int> unfinishedCount = 0;

    Pool() {
        for (int i = 0; i < PoolSize(); ++i) {
            std::thread([this] { RunWork(); }).detach();
        }
    }
    void Add(Function<void()> work, bool wakesMainThread) {
        ++unfinishedCount;
        {
            std::lock_guard hold(_lock);
            _queue.push_back({std::move(work), wakesMainThread});
        }
        const bool isTimeSimulated = SimulatedTime::Elapsed().has_value();
        if (isTimeSimulated) {
            ++_postponedCount;
        } else {
            _workAdded.notify_one();
        }
    }
    void StartPostponedWork() {
        for (int left = _postponedCount.exchange(0); left > 0; --left) _workAdded.notify_one();
    }

private:
    struct Work {
        Function<void()> run;
        bool wakesMainThread;  // at its end
    };
    Work WaitForWork() {
        std::unique_lock hold(_lock);
        _workAdded.wait(hold, [this] { return !_queue.empty(); });
        auto next = std::move(_queue.front());
        _queue.pop_front();
        return next;
    }
    void RunWork() {
        for (;;) {
            Work work = WaitForWork();
            try {
                work.run();
            } catch (...) {
                MainThread::Report("Work on the pool");
            }
            // Destroys everything that the work holds before it counts as finished.
            work.run = nullptr;
            --unfinishedCount;
            if (work.wakesMainThread) MainThread::Wake();
        }
    }

    std::mutex _lock;
    std::condition_variable _workAdded;
    std::atomic<int> _postponedCount = 0;  // work of which no thread has been notified yet
    std::deque<Work> _queue;
};

Pool& SharedPool() {
    // Never destroyed: its threads may still be working while static objects are destroyed.
    static Pool& pool = *new Pool;
    return pool;
}

}

int PoolSize() {
    static const auto size = int(std::clamp(std::thread::hardware_concurrency(), 2u, 8u));
    return size;
}

void RunOnPool(Function<void()> work) {
    SharedPool().Add(std::move(work), /*wakesMainThread=*/true);
}
void RunHelperOnPool(Function<void()> work) {
    const bool isTimeSimulated = SimulatedTime::Elapsed().has_value();
    if (isTimeSimulated) return;  // the work would begin too late to be of help
    SharedPool().Add(std::move(work), /*wakesMainThread=*/false);
}

bool TryFinishPoolWork() {
    if (SharedPool().unfinishedCount == 0) return true;
    SharedPool().StartPostponedWork();
    return false;
}

}

/*
 * Keeps one queue of work for the whole process, which threads fill with Post and the main loop
 * empties with RunPostedWork. The thread that runs the queue becomes the main thread, and a Post
 * from another thread calls the waker. Work is run and destroyed outside the lock, so it may post
 * more. Exceptions from work end in Report.
 */
#include "base/main_thread.h"

#include "base/wake.h"

namespace Base::MainThread {

namespace {

// The lock guards only postedWork. The other members are atomic and are read without it.
struct Queue {
    std::mutex lock;
    std::vector<Function<void()>> postedWork;
    std::atomic<std::thread::id> mainThread;
    std::atomic<Reporter> reporter = nullptr;
    std::atomic<void (*)()> waker = nullptr;
};

// Never destroyed: at the program's end, destructors of static objects may drop an Answer, which posts work.
Queue& SharedQueue() {
    static Queue& queue = *new Queue;
    return queue;
}

}

void Post(Function<void()> work) {
    Queue& queue = SharedQueue();
    {
        std::lock_guard hold(queue.lock);
        queue.postedWork.push_back(std::move(work));
    }
    // The lock is released by now, so a waker may post work itself without a deadlock.
    if (!IsCurrent()) Wake();
}

void Wake() {
    if (auto waker = SharedQueue().waker.load()) waker();
}
void SetWaker(void (*waker)()) {
    SharedQueue().waker = waker;
}

void RunPostedWork() {
    Queue& queue = SharedQueue();
    queue.mainThread = std::this_thread::get_id();
    std::vector<Function<void()>> currentWork;
    {
        std::lock_guard hold(queue.lock);
        // Taking the whole batch at once leaves an empty queue for work that is posted meanwhile.
        currentWork.swap(queue.postedWork);
    }
    for (auto& work : currentWork) {
        try {
            work();
        } catch (...) {
            Report("Posted work");
        }
        // Destroys what the work holds right after its turn, not at the end of the batch.
        work = nullptr;
    }
}

bool IsCurrent() {
    auto runner = SharedQueue().mainThread.load();
    return runner == std::thread::id() || runner == std::this_thread::get_id();
}

void DropPostedWork() {
    Queue& queue = SharedQueue();
    // Destroying work may post more of it.
    for (;;) {
        // Declared outside the locked block, so the work is destroyed after the lock is released.
        std::vector<Function<void()>> dropped;
        {
            std::lock_guard hold(queue.lock);
            dropped.swap(queue.postedWork);
        }
        if (dropped.empty()) return;
    }
}

void SetReporter(Reporter reporter) {
    SharedQueue().reporter = reporter;
}

void Report(std::string_view where, const std::exception_ptr& failure) {
    if (Reporter reporter = SharedQueue().reporter) return reporter(where, failure);
    try {
        std::rethrow_exception(failure);
    } catch (const std::exception& e) {
        std::fprintf(stderr, "%.*s failed: %s\n", int(where.size()), where.data(), e.what());
    } catch (...) {
        std::fprintf(stderr, "%.*s failed\n", int(where.size()), where.data());
    }
}

}

#include "base/main_thread.h"

#include "base/wake.h"

namespace Base::MainThread {

namespace {

struct Queue {
    std::mutex lock;
    std::vector<Function<void()>> posted;
    std::atomic<std::thread::id> runner;
    std::atomic<Reporter> reporter = nullptr;
    std::atomic<void (*)()> waker = nullptr;
};

// Never destroyed: at the program's end, destructors of static objects may drop an Answer, which posts work.
Queue& Shared() {
    static Queue& queue = *new Queue;
    return queue;
}

}

void Post(Function<void()> work) {
    Queue& queue = Shared();
    {
        std::lock_guard hold(queue.lock);
        queue.posted.push_back(std::move(work));
    }
    if (!IsCurrent()) Wake();
}

void Wake() {
    if (auto waker = Shared().waker.load()) waker();
}
void SetWaker(void (*waker)()) {
    Shared().waker = waker;
}

void RunPosted() {
    Queue& queue = Shared();
    queue.runner = std::this_thread::get_id();
    std::vector<Function<void()>> now;
    {
        std::lock_guard hold(queue.lock);
        now.swap(queue.posted);
    }
    for (auto& work : now) {
        try {
            work();
        } catch (...) {
            Report("Posted work");
        }
        work = nullptr;
    }
}

bool IsCurrent() {
    auto runner = Shared().runner.load();
    return runner == std::thread::id() || runner == std::this_thread::get_id();
}

void DropPosted() {
    Queue& queue = Shared();
    // Destroying work may post more of it.
    for (;;) {
        std::vector<Function<void()>> dropped;
        {
            std::lock_guard hold(queue.lock);
            dropped.swap(queue.posted);
        }
        if (dropped.empty()) return;
    }
}

void SetReporter(Reporter reporter) {
    Shared().reporter = reporter;
}

void Report(std::string_view where, const std::exception_ptr& failure) {
    if (Reporter reporter = Shared().reporter) return reporter(where, failure);
    try {
        std::rethrow_exception(failure);
    } catch (const std::exception& e) {
        std::fprintf(stderr, "%.*s failed: %s\n", int(where.size()), where.data(), e.what());
    } catch (...) {
        std::fprintf(stderr, "%.*s failed\n", int(where.size()), where.data());
    }
}

}

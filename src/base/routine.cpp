#include "base/routine.h"

namespace Base {

namespace {

struct Times {
    double now = 0, realNow = 0;
    float delta = 0, realDelta = 0;
    int count = 0;
} times;

// All started routines, in the order of their start. RunAll removes those that have ended.
std::vector<std::shared_ptr<Detail::Task>>& AllTasks() {
    static auto& all = *new std::vector<std::shared_ptr<Detail::Task>>;
    return all;
}

}

double Frame::Now() {
    return times.now;
}
float Frame::Delta() {
    return times.delta;
}
double Frame::RealNow() {
    return times.realNow;
}
float Frame::RealDelta() {
    return times.realDelta;
}
int Frame::Count() {
    return times.count;
}

void Frame::Advance(double realDelta, double scale) {
    times.realDelta = float(realDelta);
    times.delta = float(realDelta * scale);
    times.realNow += realDelta;
    times.now += realDelta * scale;
    ++times.count;
}

void Frame::Reset() {
    times = {};
}

void Frame::Step(double delta) {
    Advance(delta);
    MainThread::RunPosted();
    Routines::RunAll(FrameStage::Routines);
    Routines::RunAll(FrameStage::End);
}

Wait NextFrame() {
    return {[] { return true; }};
}
Wait EndOfFrame() {
    return {[] { return true; }, FrameStage::End};
}
Wait Seconds(double scaled) {
    return {[end = times.now + scaled] { return times.now >= end; }};
}
Wait RealSeconds(double seconds) {
    return {[end = times.realNow + seconds] { return times.realNow >= end; }};
}
Wait Until(Function<bool()> condition) {
    return {std::move(condition)};
}
Wait Until(Function<bool()> condition, double limit) {
    return {[condition = std::move(condition), end = times.realNow + limit] {
        return condition() || times.realNow >= end;
    }};
}

namespace Detail {

void Task::Unwind() {
    wait = {};
    while (!stack.empty()) {
        auto handle = stack.back();
        stack.pop_back();
        handle.destroy();
    }
}

void Task::End() {
    ended = true;
    if (!running) Unwind();
}

// Runs the innermost coroutine. When it is done, the one that awaited it goes on, until one of them waits.
void Task::Resume() {
    running = true;
    while (!stack.empty()) {
        auto handle = stack.back();
        wait = {};
        handle.resume();
        if (ended) break;
        if (handle.done()) {
            // `handle` is the last one: if it had awaited another routine, it wouldn't be done.
            stack.pop_back();
            handle.destroy();
        } else if (stack.back() == handle) {
            // The coroutine waits. Otherwise it has awaited another routine, which runs next.
            since = times.count;
            running = false;
            return;
        }
    }
    running = false;
    ended = true;
    Unwind();
    if (failure) MainThread::Report("Routine", std::exchange(failure, nullptr));
}

}

Routine::promise_type::Nested Routine::promise_type::await_transform(Routine inner) {
    auto handle = inner.Release();
    handle.promise().task = task;
    task->stack.push_back(handle);
    return {task};
}

bool RoutineHandle::Running() const {
    auto task = _task.lock();
    return task && !task->ended;
}

void RoutineHandle::Stop() {
    if (auto task = _task.lock()) task->End();
}

RoutineHandle Routines::Start(Routine routine) {
    if (_over) return {};
    auto task = std::make_shared<Detail::Task>();
    auto handle = routine.Release();
    handle.promise().task = task.get();
    task->stack.push_back(handle);
    std::erase_if(_tasks, [](auto& t) { return t.expired(); });
    _tasks.push_back(task);
    AllTasks().push_back(task);
    task->Resume();
    return RoutineHandle(task);
}

void Routines::StopAll() {
    for (auto& weak : std::exchange(_tasks, {})) {
        if (auto task = weak.lock()) task->End();
    }
}

void Routines::RunAll(FrameStage stage) {
    auto& all = AllTasks();
    for (size_t i = 0; i < all.size(); ++i) {  // `all` may grow meanwhile
        auto task = all[i];
        if (task->ended || task->running || task->wait.stage != stage || !task->wait.ready) continue;
        // A wait that began in this frame ends in the next one at the earliest, unless it is for the end of
        // the frame.
        if (task->since == times.count && stage == FrameStage::Routines) continue;
        bool ready = false;
        // The condition may stop its own routine. Then the routine must not be destroyed before `ready` has
        // returned.
        task->running = true;
        try {
            ready = task->wait.ready();
        } catch (...) {
            MainThread::Report("Condition of a routine");
            task->ended = true;
        }
        task->running = false;
        if (task->ended) {
            task->Unwind();
        } else if (ready) {
            task->Resume();
        }
    }
    std::erase_if(all, [](auto& task) { return task->ended && !task->running; });
}

}

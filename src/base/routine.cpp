#include "base/routine.h"

namespace Base {

namespace {

struct Times {
    double now = 0, realNow = 0;
    float delta = 0, realDelta = 0;
    int count = 0;
} times;

// Every started routine, in the order of the starts. Ended ones are swept after a stage.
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

// Runs the innermost coroutine, and those around it as it finishes, until one of them waits.
void Task::Resume() {
    running = true;
    while (!stack.empty()) {
        auto handle = stack.back();
        wait = {};
        handle.resume();
        if (ended) break;
        if (handle.done()) {
            stack.pop_back();  // the one that finished is on top: a nested one would have run first
            handle.destroy();
        } else if (stack.back() == handle) {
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
    for (size_t i = 0; i < all.size(); ++i) {  // those started meanwhile wait for a later frame
        auto task = all[i];
        if (task->ended || task->running || task->wait.stage != stage || !task->wait.ready) continue;
        if (task->since == times.count && stage == FrameStage::Routines) continue;
        bool ready = false;
        task->running = true;  // an end within its own condition goes after it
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

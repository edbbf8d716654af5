#include "base/routine.h"

namespace Base {

namespace {

struct FrameTimes {
    double now = 0, realNow = 0;
    float delta = 0, realDelta = 0;
    int count = 0;
} currentFrame;

// All started routines, in the order of their start. RunAll removes those that have ended.
std::vector<std::shared_ptr<Detail::Task>>& AllTasks() {
    static auto& tasks = *new std::vector<std::shared_ptr<Detail::Task>>;
    return tasks;
}

}

double Frame::Now() {
    return currentFrame.now;
}
float Frame::Delta() {
    return currentFrame.delta;
}
double Frame::RealNow() {
    return currentFrame.realNow;
}
float Frame::RealDelta() {
    return currentFrame.realDelta;
}
int Frame::Count() {
    return currentFrame.count;
}

void Frame::Advance(double realDelta, double scale) {
    currentFrame.realDelta = float(realDelta);
    currentFrame.delta = float(realDelta * scale);
    currentFrame.realNow += realDelta;
    currentFrame.now += realDelta * scale;
    ++currentFrame.count;
}

void Frame::Reset() {
    currentFrame = {};
}

void Frame::Step(double delta) {
    Advance(delta);
    MainThread::RunPostedWork();
    Routines::RunAll(FrameStage::Routines);
    Routines::RunAll(FrameStage::End);
}

Wait NextFrame() {
    return {[] { return true; }};
}
Wait EndOfFrame() {
    return {[] { return true; }, FrameStage::End};
}
Wait Seconds(double scaledSeconds) {
    return {[end = currentFrame.now + scaledSeconds] { return currentFrame.now >= end; }};
}
Wait RealSeconds(double seconds) {
    return {[end = currentFrame.realNow + seconds] { return currentFrame.realNow >= end; }};
}
Wait Until(Function<bool()> condition) {
    return {std::move(condition)};
}
Wait Until(Function<bool()> condition, double limitInRealSeconds) {
    return {[condition = std::move(condition), end = currentFrame.realNow + limitInRealSeconds] {
        return condition() || currentFrame.realNow >= end;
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
    hasEnded = true;
    if (!isRunning) Unwind();
}

// Runs the innermost coroutine. When it is done, the one that awaited it goes on, until one of them waits.
void Task::Resume() {
    isRunning = true;
    while (!stack.empty()) {
        auto handle = stack.back();
        wait = {};
        handle.resume();
        if (hasEnded) break;
        if (handle.done()) {
            // `handle` is the last one: if it had awaited another routine, it wouldn't be done.
            stack.pop_back();
            handle.destroy();
        } else if (stack.back() == handle) {
            // The coroutine waits. Otherwise it has awaited another routine, which runs next.
            waitStartFrame = currentFrame.count;
            isRunning = false;
            return;
        }
    }
    isRunning = false;
    hasEnded = true;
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

bool RoutineHandle::IsRunning() const {
    auto task = _task.lock();
    return task && !task->hasEnded;
}

void RoutineHandle::Stop() {
    if (auto task = _task.lock()) task->End();
}

RoutineHandle Routines::Start(Routine routine) {
    if (_isBeingDestroyed) return {};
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
    auto& tasks = AllTasks();
    for (size_t i = 0; i < tasks.size(); ++i) {  // `tasks` may grow meanwhile
        auto task = tasks[i];
        if (task->hasEnded || task->isRunning || task->wait.stage != stage || !task->wait.isOver) continue;
        // A wait that began in this frame ends in the next one at the earliest, unless it is for the end of
        // the frame.
        if (task->waitStartFrame == currentFrame.count && stage == FrameStage::Routines) continue;
        bool ready = false;
        // The condition may stop its own routine. Then the routine must not be destroyed before `isOver` has
        // returned.
        task->isRunning = true;
        try {
            ready = task->wait.isOver();
        } catch (...) {
            MainThread::Report("Condition of a routine");
            task->hasEnded = true;
        }
        task->isRunning = false;
        if (task->hasEnded) {
            task->Unwind();
        } else if (ready) {
            task->Resume();
        }
    }
    std::erase_if(tasks, [](auto& task) { return task->hasEnded && !task->isRunning; });
}

}

// Routines: C++20 coroutines for work that takes several frames. They can wait for frames, seconds,
// conditions, answers and other routines.
//
//   Routine Banner::FadeOut(float seconds) {
//       for (float t = 0; t < 1; t += Frame::Delta() / seconds) {
//           _group->alpha = 1 - t;
//           co_await NextFrame();
//       }
//   }
//   _routines.Start(FadeOut(0.3f));
//
// A call such as FadeOut(0.3f) only creates the routine. Start runs it up to its first wait, and ends it
// together with its owner. A routine that is stopped while it is running ends at its next wait. Parameters
// must be passed by value, and a lambda must not have captures, because they would be gone after the first
// wait.
#pragma once
#include "base/main_thread.h"
#include "base/object.h"

namespace Base {

// The time of the current frame, in seconds. The frame loop advances it; tests do it themselves.
class Frame {
public:
    static double Now();  // scaled time since the start
    static float Delta();  // scaled length of this frame
    static double RealNow();
    static float RealDelta();
    static int Count();

    static void Advance(double realDelta, double scale = 1);
    static void Reset();
    // A whole frame for programs without a screen: runs posted work, then routines, then those that wait for
    // the end of the frame.
    static void Step(double delta);
};

enum class FrameStage { Routines, End };

class Routine;

// What a routine waits for. `isOver` is called once in each frame, in the given stage, until it returns true.
struct Wait {
    Function<bool()> isOver;
    FrameStage stage = FrameStage::Routines;
};

Wait NextFrame();
Wait EndOfFrame();
Wait Seconds(double scaledSeconds);
Wait RealSeconds(double seconds);
Wait Until(Function<bool()> condition);
Wait Until(Function<bool()> condition, double limitInRealSeconds);

namespace Detail {

// A started routine, together with the routines that it is awaiting.
struct Task {
    std::vector<std::coroutine_handle<>> stack;  // the last one is the innermost, which waits
    Wait wait;
    int waitStartFrame = 0;  // the frame in which the wait began
    bool isRunning = false;
    bool hasEnded = false;
    std::exception_ptr failure;

    ~Task() { Unwind(); }
    void Unwind();
    void End();  // a routine that is running at the moment ends at its next wait
    void Resume();
};

}

class Routine {
public:
    struct promise_type {
        Detail::Task* task = nullptr;

        Routine get_return_object() {
            return Routine(std::coroutine_handle<promise_type>::from_promise(*this));
        }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() { task->failure = std::current_exception(); }

        struct Pause {
            bool await_ready() const noexcept { return false; }
            void await_suspend(std::coroutine_handle<>) const noexcept {}
            void await_resume() const noexcept {}
        };
        Pause await_transform(Wait wait) {
            task->wait = std::move(wait);
            return {};
        }
        // For another routine, which runs as a part of this one. The co_await throws its exceptions.
        struct Nested {
            Detail::Task* task;
            bool await_ready() const noexcept { return false; }
            void await_suspend(std::coroutine_handle<>) const noexcept {}
            void await_resume() const {
                if (auto failure = std::exchange(task->failure, nullptr)) std::rethrow_exception(failure);
            }
        };
        Nested await_transform(Routine inner);

        // For any other object with Ready() and Result().
        template <class T>
        struct Result {
            T awaited;
            bool await_ready() { return awaited.Ready(); }
            void await_suspend(std::coroutine_handle<promise_type> h) {
                h.promise().task->wait = Wait{[this] { return awaited.Ready(); }};
            }
            decltype(auto) await_resume() { return awaited.Result(); }
        };
        template <class T>
            requires requires(T& t) {
                { t.Ready() } -> std::same_as<bool>;
                t.Result();
            }
        Result<T> await_transform(T awaited) {
            return {std::move(awaited)};
        }
    };

    Routine(Routine&& other) noexcept : _handle(std::exchange(other._handle, nullptr)) {}
    Routine& operator=(Routine&&) = delete;
    ~Routine() {
        if (_handle) _handle.destroy();
    }
    std::coroutine_handle<promise_type> Release() { return std::exchange(_handle, nullptr); }

private:
    explicit Routine(std::coroutine_handle<promise_type> handle) : _handle(handle) {}
    std::coroutine_handle<promise_type> _handle;
};

// Refers to a started routine, to ask whether it is running, to await it or to stop it. Doesn't keep it
// alive.
class RoutineHandle {
public:
    RoutineHandle() = default;
    explicit RoutineHandle(std::shared_ptr<Detail::Task> task) : _task(std::move(task)) {}
    bool IsRunning() const;
    void Stop();
    bool Ready() const { return !IsRunning(); }  // for `co_await handle`
    void Result() const {}

private:
    std::weak_ptr<Detail::Task> _task;
};

// The routines of one owner, which has this as a member. They end when the owner is destroyed.
class Routines {
public:
    Routines() = default;
    Routines(Routines&& other) noexcept : _tasks(std::move(other._tasks)) {}
    Routines& operator=(Routines&& other) noexcept {
        StopAll();
        _tasks = std::move(other._tasks);
        return *this;
    }
    ~Routines() {
        _isBeingDestroyed = true;
        StopAll();
    }

    RoutineHandle Start(Routine routine);  // does nothing once the destructor has begun
    void StopAll();

    // Runs the next step of all routines in the program, in the order in which they were started.
    static void RunAll(FrameStage stage);

private:
    std::vector<std::weak_ptr<Detail::Task>> _tasks;
    bool _isBeingDestroyed = false;  // the destructor has begun
};

// Runs the work on a thread of the pool.
void RunOnPool(Function<void()> work);

template <class T>
class WorkerResult {
public:
    struct State {
        std::atomic<bool> done = false;
        std::exception_ptr failure;
        std::optional<std::conditional_t<std::is_void_v<T>, std::monostate, T>> value;
    };
    explicit WorkerResult(Ref<State> state) : _state(std::move(state)) {}
    bool Ready() { return _state->done; }
    T Result() {
        if (_state->failure) std::rethrow_exception(_state->failure);
        if constexpr (!std::is_void_v<T>) return std::move(*_state->value);
    }

private:
    Ref<State> _state;
};

// Runs the work on a thread of the pool and returns its value to the routine:
//
//   auto bytes = co_await Worker([path] { return Read(path); });
//
// The work must capture copies. If it throws, the co_await throws the same exception.
template <class F>
auto Worker(F work) {
    using T = std::invoke_result_t<F&>;
    using State = typename WorkerResult<T>::State;
    auto state = Make<State>();
    RunOnPool([state, work = std::optional<F>(std::move(work))]() mutable {
        try {
            if constexpr (std::is_void_v<T>) {
                (*work)();
            } else {
                state->value.emplace((*work)());
            }
        } catch (...) {
            state->failure = std::current_exception();
        }
        // Releases what the work holds before the routine goes on. Otherwise this thread could be the last to
        // release an object that belongs to the main thread.
        work.reset();
        state->done = true;
    });
    return WorkerResult<T>(std::move(state));
}

}

// Work that spreads over frames: C++20 coroutines that wait for frames, seconds, conditions, answers and each other.
//
//   Routine Banner::FadeOut(float seconds) {
//       for (float t = 0; t < 1; t += Frame::Delta() / seconds) {
//           _group->alpha = 1 - t;
//           co_await NextFrame();
//       }
//   }
//   _routines.Start(FadeOut(0.3f));
//
// A Routine is made suspended; Start runs it at once to its first wait and ends it with its owner. One that is ended
// while it runs goes at its next wait. Parameters by value, no lambda with captures.
#pragma once
#include "base/main_thread.h"
#include "base/object.h"

namespace Base {

// The time of the frame under way, in seconds. The frame loop advances it; tests do so themselves.
class Frame {
public:
    static double Now();  // scaled time since the start
    static float Delta();  // scaled length of this frame
    static double RealNow();
    static float RealDelta();
    static int Count();

    static void Advance(double realDelta, double scale = 1);
    static void Reset();
    // Posted work, then routines, then those that wait for the end of the frame: a frame for programs without a screen.
    static void Step(double delta);
};

enum class FrameStage { Routines, End };

class Routine;

// What a routine may wait for: Ready is asked once a frame, in the given stage, from the next frame on.
struct Wait {
    Function<bool()> ready;
    FrameStage stage = FrameStage::Routines;
};

Wait NextFrame();
Wait EndOfFrame();
Wait Seconds(double scaled);
Wait RealSeconds(double seconds);
Wait Until(Function<bool()> condition);
Wait Until(Function<bool()> condition, double limitInRealSeconds);

namespace Detail {

struct Task {
    std::vector<std::coroutine_handle<>> stack;  // the innermost is the one that waits
    Wait wait;
    int since = 0;  // frame in which the wait began
    bool running = false;
    bool ended = false;
    std::exception_ptr failure;

    ~Task() { Unwind(); }
    void Unwind();
    void End();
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
        // Another routine: runs as part of this one; its exception comes out of the co_await.
        struct Nested {
            Detail::Task* task;
            bool await_ready() const noexcept { return false; }
            void await_suspend(std::coroutine_handle<>) const noexcept {}
            void await_resume() const {
                if (auto failure = std::exchange(task->failure, nullptr)) std::rethrow_exception(failure);
            }
        };
        Nested await_transform(Routine inner);

        // Anything else that says when it is Ready() and has a Result().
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

// A started routine, to be asked, awaited or stopped. Holding it does not keep the routine alive.
class RoutineHandle {
public:
    RoutineHandle() = default;
    explicit RoutineHandle(std::shared_ptr<Detail::Task> task) : _task(std::move(task)) {}
    bool Running() const;
    void Stop();
    bool Ready() const { return !Running(); }  // co_await handle
    void Result() const {}

private:
    std::weak_ptr<Detail::Task> _task;
};

// The routines of one owner: they end with it.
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
        _over = true;
        StopAll();
    }

    RoutineHandle Start(Routine routine);  // nothing, once the owner is on its way out
    void StopAll();

    // One step of everybody's routines, in the order of their start.
    static void RunAll(FrameStage stage);

private:
    std::vector<std::weak_ptr<Detail::Task>> _tasks;
    bool _over = false;
};

// Runs the work on a thread of the pool and brings its value back: `auto bytes = co_await Worker([path] { return Read(path); });`
// The work gets copies and returns a value; its exception comes out of the co_await.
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

template <class F>
auto Worker(F work) {
    using T = std::invoke_result_t<F&>;
    using State = typename WorkerResult<T>::State;
    auto state = Make<State>();
    RunOnPool([state, work = std::move(work)]() mutable {
        try {
            if constexpr (std::is_void_v<T>) {
                work();
            } else {
                state->value.emplace(work());
            }
        } catch (...) {
            state->failure = std::current_exception();
        }
        state->done = true;
    });
    return WorkerResult<T>(std::move(state));
}

}

// Repeats an action until it succeeds, or until the policy allows no further attempt.
//
//   // Repeats after an IoError. Other exceptions, and the IoError of the last attempt, reach the caller.
//   Retry<IoError>(policy, [&] { Fetch(); });
//   _routines.Start(RetryRoutine(policy, [this](RetryResult& result) { return Send(result); }));
#pragma once
#include "base/routine.h"
#include "sdk/core/retry.h"

namespace Corvane {

// Sleeps between the attempts, so it must not be called on the main thread.
template <class... Handled, std::invocable F>
void Retry(const RetryPolicy& policy, const F& action) {
    for (int retry = 0;; ++retry) {
        try {
            return action();
        } catch (const std::exception& failure) {
            const bool isHandled = (... || (dynamic_cast<const Handled*>(&failure) != nullptr));
            if (!isHandled || !policy.ShouldRetry(retry)) throw;
        }
        std::this_thread::sleep_for(std::chrono::nanoseconds(policy.DelayTime(retry).Ticks() * 100));
    }
}

struct RetryResult {
    enum class Kind : uint8_t { OK, ERROR_RETRAYABLE, ERROR_NO_RETRAYABLE } routineResult = Kind::OK;
    Function<void()> onFailure;  // called if this was the last attempt
};

inline Routine RetryRoutine(RetryPolicy policy, Function<Routine(RetryResult&)> attempt) {
    for (int retry = 0;; ++retry) {
        RetryResult result;
        co_await attempt(result);
        if (result.routineResult != RetryResult::Kind::ERROR_RETRAYABLE || !policy.ShouldRetry(retry)) {
            if (result.routineResult != RetryResult::Kind::OK && result.onFailure) result.onFailure();
            co_return;
        }
        co_await Seconds(policy.DelayTime(retry).TotalSeconds());
    }
}

}

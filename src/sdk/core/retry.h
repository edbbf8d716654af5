// Tells how often a failed operation is repeated, and how long to wait before each retry. Retries are
// counted from 0: DelayTime(0) is the time between the first attempt and the second.
//
//   for (int retry = 0; !co_await Attempt() && policy.ShouldRetry(retry); ++retry) {
//       co_await Seconds(policy.DelayTime(retry).TotalSeconds());
//   }
#pragma once
#include "base/date_time.h"
#include "platform/foundation/api/layers.h"

namespace Corvane {

struct RetryPolicy {
    enum class BackOff : uint8_t { Exponential, Fixed, Polynomial, Linear };

    BackOff backOff = BackOff::Exponential;
    int maxRetries = 0;  // 0: no limit
    TimeSpan baseDelay{TimeSpan::PerSecond};
    TimeSpan maxDelay = TimeSpan::Max();  // no delay is longer, even with jitter
    float scale = 1;                      // multiplies all delays except linear ones
    double jitter = 0;                    // each delay grows by a random share of itself, up to this one
    bool fastFirst = false;               // the first retry follows at once
    // Polynomial delays are (retry × baseDelay) to the power of this number, in seconds.
    int exponent = 0;
    // Fixed delays are taken from this list. When it ends, its last delay is repeated without `scale`.
    std::vector<TimeSpan> sequence = {};

    bool ShouldRetry(int retry) const { return retry >= 0 && (maxRetries == 0 || retry < maxRetries); }
    TimeSpan DelayTime(int retry) const;

private:
    int64_t DelayTicks(int retry) const;
};

}

// How often something that failed is tried again, and after how long. Retries are counted from 0: the wait before the
// second attempt is that of retry 0.
//
//   for (int retry = 0; !co_await Attempt() && policy.ShouldRetry(retry); ++retry) co_await Seconds(policy.DelayTime(retry).TotalSeconds());
#pragma once
#include "base/date_time.h"
#include "platform/foundation/api/layers.h"

namespace Corvane {

struct RetryPolicy {
    enum class BackOff : uint8_t { Exponential, Fixed, Polynomial, Linear };

    BackOff backOff = BackOff::Exponential;
    int maxRetries = 0;  // 0: for ever
    TimeSpan baseDelay{TimeSpan::PerSecond};
    TimeSpan maxDelay = TimeSpan::Max();  // the cap of every delay, jitter included
    float scale = 1;  // of all but linear delays
    double jitter = 0;  // lengthens a delay by up to this share of it
    bool fastFirst = false;  // retry 0 waits nothing
    // polynomial: (retry × base) to the power of it, in seconds
    int exponent = 0;
    std::vector<TimeSpan> sequence = {};  // fixed: one after the other, then the last one unscaled

    bool ShouldRetry(int retry) const { return retry >= 0 && (maxRetries == 0 || retry < maxRetries); }
    TimeSpan DelayTime(int retry) const;

private:
    int64_t Ticks(int retry) const;
};

}

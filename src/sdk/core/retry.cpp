#include "sdk/core/retry.h"

#include "base/numbers.h"
#include "platform/foundation/random.h"

namespace Corvane {

// Exponential delays soon exceed the range of int64_t, so they are limited before they are converted.
int64_t RetryPolicy::DelayTicks(int retry) const {
    auto rounded = [](double ticks) { return SaturatedInt<int64_t>(RoundEven(ticks)); };
    switch (backOff) {
        case BackOff::Exponential: return rounded(std::exp(retry) * double(baseDelay.Ticks()) * scale);
        case BackOff::Linear: return SaturatedInt<int64_t>(double(baseDelay.Ticks()) * (retry + 1.0));
        case BackOff::Fixed:
            if (sequence.empty()) throw InvalidOperation("Fixed delays need a sequence");
            if (size_t(retry) >= sequence.size()) return sequence.back().Ticks();
            return rounded(float(sequence[size_t(retry)].Ticks()) * scale);
        case BackOff::Polynomial: {
            // Seconds() is only the seconds part of the base delay, from 0 to 59.
            double seconds = std::pow(double(retry) * baseDelay.Seconds(), exponent);
            double milliseconds = std::round(seconds * 1000);
            return rounded(float(milliseconds * TimeSpan::PerMillisecond) * scale);
        }
    }
    return 0;
}

TimeSpan RetryPolicy::DelayTime(int retry) const {
    if (retry < 0 || (retry == 0 && fastFirst)) return {};
    int64_t ticks = DelayTicks(retry);
    if (jitter != 0) {
        ticks = SaturatedInt<int64_t>(
            double(ticks) * (1 + jitter * (1 - ThreadSafeRandom::Random().NextDouble())));
    }
    return std::min(TimeSpan(ticks), maxDelay);
}

}

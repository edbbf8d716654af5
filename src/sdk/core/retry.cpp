#include "sdk/core/retry.h"

#include "base/numbers.h"
#include "platform/foundation/random.h"

namespace Corvane {

// Saturated while it is still a floating number: eⁿ soon leaves the 64 bits of a count of ticks.
int64_t RetryPolicy::Ticks(int retry) const {
    auto rounded = [](double ticks) { return SaturatedInt<int64_t>(RoundEven(ticks)); };
    switch (backOff) {
        case BackOff::Exponential: return rounded(std::exp(retry) * double(baseDelay.Ticks()) * scale);
        case BackOff::Linear: return SaturatedInt<int64_t>(double(baseDelay.Ticks()) * (retry + 1.0));
        case BackOff::Fixed:
            if (sequence.empty()) throw InvalidOperation("Fixed delays need a sequence");
            return size_t(retry) < sequence.size() ? rounded(float(sequence[size_t(retry)].Ticks()) * scale)
                                                   : sequence.back().Ticks();
        case BackOff::Polynomial: {
            // Only the seconds within its minute count of the base delay.
            double seconds = std::pow(double(retry) * baseDelay.Seconds(), exponent);
            double milliseconds = std::round(seconds * 1000);
            return rounded(float(milliseconds * TimeSpan::PerMillisecond) * scale);
        }
    }
    return 0;
}

TimeSpan RetryPolicy::DelayTime(int retry) const {
    if (retry < 0 || (retry == 0 && fastFirst)) return {};
    int64_t ticks = Ticks(retry);
    if (jitter != 0) {
        ticks = SaturatedInt<int64_t>(
            double(ticks) * (1 + jitter * (1 - ThreadSafeRandom::Random().NextDouble())));
    }
    return std::min(TimeSpan(ticks), maxDelay);
}

}

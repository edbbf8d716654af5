#include "sdk/analytics/frame_rates.h"

namespace Corvane {

void FrameRates::OnFrame(float seconds) {
    ++_count;
    _seconds += seconds;
    _longest = std::max(_longest, seconds);
    _shortest = std::min(_shortest, seconds);
    const double rate = 1 / double(seconds);
    const double before = _mean;
    _mean += (rate - _mean) / _count;
    _squares += (rate - before) * (rate - _mean);
}

Value::Map FrameRates::Facts() const {
    if (_count == 0) return {};
    return {{"fps_avg", float(_count / _seconds)}, {"fps_min", Low()}, {"fps_max", High()},
        {"fps_welford_mean", Mean()}, {"fps_welford_variance", _count < 3 ? 0.f : Variance()}};
}

}

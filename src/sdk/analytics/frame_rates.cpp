/*
 * Keeps running sums over the times of frames and turns them into event parameters.
 */
#include "sdk/analytics/frame_rates.h"

namespace Corvane {

void FrameRates::OnFrame(float seconds) {
    ++_count;
    _totalSeconds += seconds;
    _longestFrame = std::max(_longestFrame, seconds);
    _shortestFrame = std::min(_shortestFrame, seconds);
    const double rate = 1 / double(seconds);
    const double previousMean = _mean;
    _mean += (rate - _mean) / _count;
    // One factor takes the mean before this frame, the other the mean after it. For rates 50, 50,
    // 20 the last step adds (20 - 50) * (20 - 40) = 600.
    _squaredDifferences += (rate - previousMean) * (rate - _mean);
}

Value::Map FrameRates::ToEventParameters() const {
    if (_count == 0) return {};
    return {{"fps_avg", float(_count / _totalSeconds)}, {"fps_min", Low()}, {"fps_max", High()},
        {"fps_welford_mean", Mean()}, {"fps_welford_variance", _count < 3 ? 0.f : Variance()}};
}

}

/*
 * Updates a few running figures with each frame and turns them into frame rates on request.
 */
#include "sdk/ads/frame_rates.h"

namespace Harbix {

void FrameRates::OnFrame(float seconds) {
    ++_count;
    _seconds += seconds;
    _longest = std::max(_longest, seconds), _shortest = std::min(_shortest, seconds);
    // The old mean is kept because the squares need both means: rates of 2 and 4 give means of 2
    // and 3, and add (4 - 2) * (4 - 3) = 2.
    const float rate = 1 / seconds, before = _mean;
    _mean += (rate - _mean) / float(_count);
    _squares += (rate - before) * (rate - _mean);
}

Value::Map FrameRates::Facts() const {
    if (_count == 0) return {};
    return {{"fps_avg", float(_count) / _seconds}, {"fps_min", 1 / _longest}, {"fps_max", 1 / _shortest},
            {"fps_welford_mean", _mean}, {"fps_welford_variance", _count < 3 ? 0.f : _squares / float(_count - 1)}};
}

}

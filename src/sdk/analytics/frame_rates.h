// Measures how smoothly the game is drawn. Mean and variance are updated with each frame, by Welford's
// method, so the frames need not be kept.
#pragma once
#include "base/value.h"
#include "platform/foundation/api/layers.h"

namespace Corvane {

class FrameRates {
public:
    void OnFrame(float seconds);
    int Count() const { return _count; }

    // In frames per second.
    float High() const { return 1 / _shortestFrame; }
    float Low() const { return 1 / _longestFrame; }
    float Mean() const { return float(_mean); }
    float Variance() const { return _count < 2 ? 0 : float(_squaredDifferences / (_count - 1)); }
    // The parameters that events about adverts report. Empty before the first frame.
    Value::Map ToEventParameters() const;

private:
    int _count = 0;
    float _longestFrame = 0;  // seconds
    float _shortestFrame = std::numeric_limits<float>::max();
    double _totalSeconds = 0;  // of all frames together
    double _mean = 0;
    double _squaredDifferences = 0;  // the sum of the squared differences from the mean
};

}

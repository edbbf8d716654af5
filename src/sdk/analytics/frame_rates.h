// How smoothly the game was drawn for a while: mean and variance as they come, so that no frame has to be kept.
#pragma once
#include "base/value.h"
#include "platform/foundation/api/layers.h"

namespace Corvane {

class FrameRates {
public:
    void OnFrame(float seconds);
    int Count() const { return _count; }

    // Frames a second.
    float High() const { return 1 / _shortest; }
    float Low() const { return 1 / _longest; }
    float Mean() const { return float(_mean); }
    float Variance() const { return _count < 2 ? 0 : float(_squares / (_count - 1)); }
    Value::Map Facts() const;  // as adverts tell them; none before the first frame

private:
    int _count = 0;
    float _longest = 0, _shortest = std::numeric_limits<float>::max();
    double _seconds = 0, _mean = 0, _squares = 0;
};

}

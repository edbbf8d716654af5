// How smoothly the game was drawn while something was seen: mean and variance as they come, so that no frame has to be kept.
#pragma once
#include "base/value.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

class FrameRates {
public:
    void OnFrame(float seconds);
    Value::Map Facts() const;  // none before the first frame

private:
    int _count = 0;
    float _seconds = 0, _longest = 0, _shortest = std::numeric_limits<float>::max();
    float _mean = 0, _squares = 0;  // of frames a second
};

}

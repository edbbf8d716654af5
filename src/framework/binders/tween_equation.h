// How a movement spreads over its time.
#pragma once
#include "base/enum_names.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

// Back swings beyond the end and returns, elastic swings several times, bounce falls and bounces.
enum class EquationEnum : int32_t {
    Linear = 0,
    BackEaseIn = 1,
    BackEaseOut = 2,
    BackEaseInOut = 3,
    BounceEaseIn = 4,
    BounceEaseOut = 5,
    BounceEaseInOut = 6,
    CircEaseIn = 7,
    CircEaseOut = 8,
    CircEaseInOut = 9,
    CubicEaseIn = 10,
    CubicEaseOut = 11,
    CubicEaseInOut = 12,
    ElasticEaseIn = 13,
    ElasticEaseOut = 14,
    ElasticEaseInOut = 15,
    ExpoEaseIn = 16,
    ExpoEaseOut = 17,
    ExpoEaseInOut = 18,
    QuadEaseIn = 19,
    QuadEaseOut = 20,
    QuadEaseInOut = 21,
    QuartEaseIn = 22,
    QuartEaseOut = 23,
    QuartEaseInOut = 24,
    QuintEaseIn = 25,
    QuintEaseOut = 26,
    QuintEaseInOut = 27,
    SineEaseIn = 28,
    SineEaseOut = 29,
    SineEaseInOut = 30,
    StrongBackEaseOut = 31,
    Custom = 32,  // linear here; a curve says the rest
};
ENUM_NAMES(EquationEnum, Linear, BackEaseIn, BackEaseOut, BackEaseInOut, BounceEaseIn, BounceEaseOut,
    BounceEaseInOut, CircEaseIn, CircEaseOut, CircEaseInOut, CubicEaseIn, CubicEaseOut, CubicEaseInOut,
    ElasticEaseIn, ElasticEaseOut, ElasticEaseInOut, ExpoEaseIn, ExpoEaseOut, ExpoEaseInOut, QuadEaseIn,
    QuadEaseOut, QuadEaseInOut, QuartEaseIn, QuartEaseOut, QuartEaseInOut, QuintEaseIn, QuintEaseOut,
    QuintEaseInOut, SineEaseIn, SineEaseOut, SineEaseInOut, StrongBackEaseOut, Custom)

namespace TweenEquation {

// How much of the way is done after this part of the time: 0 at 0, 1 at 1, for some beyond both in between.
float Evaluate(EquationEnum equation, float time);

}

}

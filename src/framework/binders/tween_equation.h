// Easing equations: how the progress of a movement depends on the time.
#pragma once
#include "base/enum_names.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

// Back goes beyond the end and returns. Elastic swings around the end several times. Bounce moves like a ball
// that falls and bounces.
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
    Custom = 32,  // linear here; Tweener applies a curve to it
};
ENUM_NAMES(EquationEnum, Linear, BackEaseIn, BackEaseOut, BackEaseInOut, BounceEaseIn, BounceEaseOut,
    BounceEaseInOut, CircEaseIn, CircEaseOut, CircEaseInOut, CubicEaseIn, CubicEaseOut, CubicEaseInOut,
    ElasticEaseIn, ElasticEaseOut, ElasticEaseInOut, ExpoEaseIn, ExpoEaseOut, ExpoEaseInOut, QuadEaseIn,
    QuadEaseOut, QuadEaseInOut, QuartEaseIn, QuartEaseOut, QuartEaseInOut, QuintEaseIn, QuintEaseOut,
    QuintEaseInOut, SineEaseIn, SineEaseOut, SineEaseInOut, StrongBackEaseOut, Custom)

namespace TweenEquation {

// Returns the progress at this part of the time. Time and progress go from 0 to 1, but some equations leave
// that range on the way.
float Evaluate(EquationEnum equation, float time);

}

}

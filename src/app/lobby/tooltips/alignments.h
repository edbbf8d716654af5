// Tells in which part of the screen a point lies, so that what opens beside the point can open towards the
// middle. The origin is the lower left corner.
#pragma once
#include "engine/math.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

enum class Alignment : int32_t {
    CENTER = 0,
    BOTTOM_LEFT = 1,
    BOTTOM_RIGHT = 2,
    BOTTOM_CENTER = 3,
    LEFT_CENTER = 4,
    RIGHT_CENTER = 5,
    TOP_LEFT = 6,
    TOP_CENTER = 7,
    TOP_RIGHT = 8
};
ENUM_NAMES(Alignment, CENTER, BOTTOM_LEFT, BOTTOM_RIGHT, BOTTOM_CENTER, LEFT_CENTER, RIGHT_CENTER, TOP_LEFT,
    TOP_CENTER, TOP_RIGHT)

namespace Alignments {

// Returns one of the nine alignments. With `ignoreCenter`, the middle of the screen is divided among the
// edges and corners.
Alignment GetAlignment(Vec2 point, Vec2 screen, bool ignoreCenter);
// Returns the nearest corner, or CENTER if two corners are equally near.
Alignment GetSquareAlignment(Vec2 point, Vec2 screen);
Alignment GetHorizontalAlignment(float x, float width);
Alignment GetVerticalAlignment(float y, float height);

}

}

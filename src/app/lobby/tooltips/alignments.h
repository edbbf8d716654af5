// Where on the screen a point lies, so that what is shown beside it can open towards the middle. The origin is the lower left corner.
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

// of the nine; ignoring the centre, what lies there counts to an edge or a corner
Alignment GetAlignment(Vec2 point, Vec2 screen, bool ignoreCenter);
Alignment GetSquareAlignment(Vec2 point, Vec2 screen);  // of the four corners; CENTER on a line between them
Alignment GetHorizontalAlignment(float x, float width);
Alignment GetVerticalAlignment(float y, float height);

}

}

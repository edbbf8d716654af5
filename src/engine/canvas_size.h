// How many units of the user interface fit on a screen.
#pragma once
#include "engine/math.h"

namespace Engine {

// Returns the size in units of a canvas that fills a screen of this many pixels. It is at least 732 × 1300,
// and one side is exactly as long; on a very wide screen both sides are longer.
Vec2 CanvasSize(Vec2 screen);

}

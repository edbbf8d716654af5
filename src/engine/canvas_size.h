// How much of the interface fits on a screen.
#pragma once
#include "engine/math.h"

namespace Engine {

// In units, of a screen of so many pixels: at least 732 × 1300, one of them exactly; on a very wide screen more of both.
Vec2 CanvasSize(Vec2 screen);

}

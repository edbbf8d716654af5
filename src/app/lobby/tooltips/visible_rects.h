// Finds what the player can press or read now. What appears without a tap should not cover it.
#pragma once
#include "engine/node.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

// The target's rectangle in the viewer's coordinates, even if another camera shows the target.
Rect RectSeenFrom(Node& target, Node& viewer);

// The rectangles of what the player can press or read, in the viewer's coordinates. The viewer's own nodes
// and nodes that fill the screen are left out.
std::vector<Rect> PressableRects(Node& viewer);
std::vector<Rect> ReadableRects(Node& viewer);  // texts, and the cards behind them
// The sum of the areas that `cover` covers of each of the things.
float CoveredArea(const std::vector<Rect>& rects, const Rect& cover);

}

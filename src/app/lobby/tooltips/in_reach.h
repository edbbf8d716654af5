// What a player can press or read now, so that nothing that comes unasked covers it.
#pragma once
#include "engine/node.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

// the target's rectangle, whichever camera shows it, in the viewer's coordinates
Rect SeenFrom(Node& target, Node& viewer);

// Seen from there, without what lies in the viewer itself or fills the screen.
std::vector<Rect> InReach(Node& viewer);
std::vector<Rect> ToRead(Node& viewer);  // texts, and the cards on which some stand
float Covered(const std::vector<Rect>& things, const Rect& by);  // so much of their areas

}

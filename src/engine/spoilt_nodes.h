// Finds nodes that players could see, read or press before a screen's file was edited, and now can't. Such an
// edit is mostly a slip, but can be meant. So the build only mentions it.
#pragma once
#include "engine/screen_look.h"

namespace Engine {

// A node's path, and what has happened to it, such as "this button now lies outside the screen".
using SpoiltNode = std::pair<std::string, std::string>;

// If a node is spoilt in several ways, only the most important one is returned. Nodes below a spoilt node are
// left out.
std::vector<SpoiltNode> FindSpoiltNodes(const ScreenLook& before, const ScreenLook& now);

}

// For keys that do what a tap does.
#pragma once

namespace Engine {
class Node;
}

namespace Harbix {

bool TapByKey(Engine::Node& node);  // false: a hand is at work, or something lies on top of the node's middle

}

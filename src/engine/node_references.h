// Finds the nodes that a component may change, from its file alone: those that its fields refer to, and those that
// its animations move.
#pragma once
#include "engine/clip.h"

namespace Engine {

// Calls `use` with the node of each reference in the component's fields. `isWhole` is false if the field refers to
// one of the node's components. If a field is empty, `use` gets null.
void ForEachReference(const Component& part, const Function<void(Node* node, bool isWhole)>& use);

// Returns the clips of a ClipPlayer or an Animator, and nothing for other components.
std::vector<Ref<Clip>> ClipsOf(const Component& part);

}

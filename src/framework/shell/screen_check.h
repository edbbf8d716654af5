// Finds mistakes that only a complete screen shows: what one component says must fit the others. Only the
// build uses this.
#pragma once
#include "engine/node.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

// Throws FormatError if players would see something wrong. `root` is the tree of a file that nothing has
// started.
void CheckScreen(const Node& root);

}

// Names a part of a screen, so that analytics can tell where games are started.
#pragma once
#include "engine/parts.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

// Screen files put this on a node. Buttons below the node that lead to a new game copy GameSource to
// GameCreateFunnel().
struct GameCreateSource : Component {
    Text GameSource = "";
    static void Describe(PartFields& f) { PART_FIELDS(f, GameCreateSource, GameSource); }
};

}

#pragma once
#include "engine/parts.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

// Names the part of a screen that it stands on. Buttons below it that lead to a new game make that the GameCreateFunnel.
struct GameCreateSource : Component {
    Text GameSource = "";
    static void Describe(PartFields& f) { PART_FIELDS(f, GameCreateSource, GameSource); }
};

}

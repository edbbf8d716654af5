// Checks the names of sounds in content files. Only the build's check does that. In the game, a missing sound
// is silent.
#pragma once
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

void CheckSound(const Text& name);  // throws FormatError if content/sounds.json has no such sound

}

// Draws letters from a bag that is full again after every draw, so that it never runs out.
#pragma once
#include "rules/play/rack_refill.h"

namespace Lexaro {

// Draws `count` letters for a rack. As far as they suffice, they give the rack the numbers of vowels and
// consonants that `rig` asks for. Returns nothing if the bag has too few tiles. The bag doesn't change, and
// one of its tiles may be drawn twice.
std::optional<std::vector<LocaleLetter>> DrawFromRefillingBag(const TileBagState& bag,
    const RiggedRackConfig& rig, size_t count, std::span<const Text> rack, IRandom& random);

}

// Draws from a bag that never runs out: it is whole again after every draw.
#pragma once
#include "rules/play/rack_refill.h"

namespace Lexaro {

// So many letters that bring the rack, as far as they go, to the vowels and consonants that the rig asks for. Nothing when
// the bag holds too few tiles. The bag does not change, and a letter may come up more often than it is there.
std::optional<std::vector<LocaleLetter>> DrawAutoRefilled(const TileBagState& bag,
    const RiggedRackConfig& rig, size_t count, std::span<const Text> rack, IRandom& random);

}

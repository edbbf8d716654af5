// Draws that few need, on top of algorithms.h.
#pragma once
#include "platform/foundation/algorithms.h"

namespace Kindrel {

int64_t Next(IRandom& random, int64_t min, int64_t max);  // in [min, max), each as likely

// After so many draws; for what need not come out the same elsewhere.
GeneralRandom Project(int seed, int steps);

// What was picked becomes less likely, but never goes.
template <std::ranges::random_access_range List>
decltype(auto) PickAndDecrementWeightedObject(List& list, IRandom& random) {
    auto& picked = list[PickWeightedIndex(list, random)];
    if (picked.Weight > 1) --picked.Weight;
    return picked;
}

}

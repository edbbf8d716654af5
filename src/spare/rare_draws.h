// Draws that few need, on top of algorithms.h.
#pragma once
#include "platform/foundation/algorithms.h"

namespace Kindrel {

int64_t Next(IRandom& random, int64_t min, int64_t max);  // in [min, max), each as likely

inline bool NextBool(IRandom& random, double percentage) {
    return random.NextDouble() < percentage / 100;
}

// Any element, which leaves the list: by a seed always the same one of the same list.
template <class T>
T RemoveRandom(std::vector<T>& list, std::optional<int> seed = {}) {
    const int chosen = seed ? GeneralRandom(*seed).Next(int(list.size()))
                            : ThreadSafeRandom::Random().Next(int(list.size()));
    T element = std::move(list.at(size_t(chosen)));
    list.erase(list.begin() + chosen);
    return element;
}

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

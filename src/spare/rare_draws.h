// Further random choices, in addition to platform/foundation/random_choices.h.
#pragma once
#include "platform/foundation/random_choices.h"

namespace Kindrel {

int64_t Next(IRandom& random, int64_t min, int64_t max);  // in [min, max), all with the same probability

inline bool NextBool(IRandom& random, double percentage) {
    return random.NextDouble() < percentage / 100;
}

// Removes a random element from the list and returns it. With a seed, the choice depends only on the seed and
// the length of the list.
template <class T>
T RemoveRandom(std::vector<T>& list, std::optional<int> seed = {}) {
    const int chosen = seed ? GeneralRandom(*seed).Next(int(list.size()))
                            : ThreadSafeRandom::Random().Next(int(list.size()));
    T element = std::move(list.at(size_t(chosen)));
    list.erase(list.begin() + chosen);
    return element;
}

// Returns a generator that has already drawn `steps` numbers. Not for cases in which client and server must
// draw the same numbers.
GeneralRandom Project(int seed, int steps);

// Picks an element by weight, and lowers its weight by 1, but not below 1.
template <std::ranges::random_access_range List>
decltype(auto) PickAndDecrementWeightedObject(List& list, IRandom& random) {
    auto& picked = list[PickWeightedIndex(list, random)];
    if (picked.Weight > 1) --picked.Weight;
    return picked;
}

}

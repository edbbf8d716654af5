// Random choices and shuffles. How many random numbers a function draws depends only on its input, so client
// and server get the same results from the same seed.
#pragma once
#include "platform/foundation/random.h"

namespace Kindrel {

int StringToSeed(std::string_view text);

// For elements with a member Weight, and for pointers to them.
template <class T>
int WeightOf(const T& thing) {
    if constexpr (requires { thing.Weight; }) {
        return thing.Weight;
    } else {
        return thing->Weight;
    }
}
// Random numbers are drawn as int, so the weights must not add up to more.
inline void CheckTotalWeight(int64_t total) {
    if (!std::in_range<int>(total)) throw Overflow("The weights add up to more than a number can hold");
}

// Returns a default value if the list is empty.
template <class T>
T PickRandom(const std::vector<T>& list, IRandom& random = ThreadSafeRandom::Random()) {
    return list.empty() ? T{} : list[random.Next(0, int(list.size()))];
}

// Chooses an element by weight, and returns its index. Draws one number, or none if there is only one
// element. The first element has one chance more than its weight.
template <std::ranges::random_access_range List>
size_t PickWeightedIndex(const List& list, IRandom& random) {
    if (std::ranges::empty(list)) throw InvalidArgument("Weight collection should have at least one element");
    if (std::ranges::size(list) == 1) return 0;
    int64_t total = 0;
    for (auto& thing : list) total += WeightOf(thing);
    CheckTotalWeight(total + 1);
    int drawnNumber = random.Next(0, int(total + 1));
    int64_t sum = 0;
    for (size_t i = 0; i < std::ranges::size(list); ++i) {
        sum += WeightOf(list[i]);
        if (sum >= drawnNumber) return i;
    }
    throw InvalidOperation("A weighted object should always be found");
}

template <std::ranges::random_access_range List>
decltype(auto) PickWeightedObject(List& list, IRandom& random) {
    return list[PickWeightedIndex(list, random)];
}

// Also chooses by weight, for loot. Here the chances are exactly the weights. If all weights are 0, all
// elements have the same chance. Returns a default value if the list is empty.
template <class T>
T PickRandomWeighted(const std::vector<T>& list, IRandom& random) {
    int64_t total = 0;
    for (auto& thing : list) total += WeightOf(thing);
    CheckTotalWeight(total);
    if (total < 1) return PickRandom(list, random);
    int drawnNumber = random.Next(0, int(total));
    auto chosen = list.begin();
    for (int64_t upperBound = WeightOf(*chosen); drawnNumber >= upperBound; upperBound += WeightOf(*chosen)) {
        ++chosen;
    }
    return *chosen;
}

// Also chooses by weight, for rigged racks. The first element with a weight is chosen. Then one number is
// drawn for each further one, which decides whether it replaces the chosen element.
template <std::ranges::forward_range List, class Weight>
auto& PickByReplacing(List& list, const Weight& weightOf, IRandom& random) {
    auto chosen = std::ranges::end(list);
    int64_t total = 0;
    for (auto i = std::ranges::begin(list); i != std::ranges::end(list); ++i) {
        int weight = weightOf(*i);
        if (weight <= 0) continue;
        total += weight;
        CheckTotalWeight(total);
        if (total == weight || random.Next(int(total)) < weight) chosen = i;
    }
    if (chosen == std::ranges::end(list)) {
        throw InvalidArgument("source contains no elements having weight > 0.");
    }
    return *chosen;
}

template <std::ranges::random_access_range List>
void ShuffleInPlace(List& list, IRandom& random) {
    for (int i = int(std::ranges::size(list)) - 1; i > 0; --i) {
        int other = random.Next(i + 1);
        std::swap(list[i], list[other]);
    }
}

// Returns a shuffled copy. The order can't be reproduced.
template <class T>
std::vector<T> SimpleShuffle(std::vector<T> list) {
    ShuffleInPlace(list, ThreadSafeRandom::Random());
    return list;
}

}

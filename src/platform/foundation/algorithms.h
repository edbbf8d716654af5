// Choices and orders drawn at random, each with a fixed number of draws, so that client and server agree.
#pragma once
#include "platform/foundation/random.h"

namespace Kindrel {

int StringToSeed(std::string_view text);

// What has a Weight: the thing itself or what it points to.
template <class T>
int WeightOf(const T& thing) {
    if constexpr (requires { thing.Weight; }) {
        return thing.Weight;
    } else {
        return thing->Weight;
    }
}

// The position of an element chosen by weight: one draw, none for a single element. The first element has one chance
// more than its weight.
template <std::ranges::random_access_range List>
size_t PickWeightedIndex(const List& list, IRandom& random) {
    if (std::ranges::empty(list)) throw InvalidArgument("Weight collection should have at least one element");
    if (std::ranges::size(list) == 1) return 0;
    int64_t total = 0;
    for (auto& thing : list) total += WeightOf(thing);
    if (!std::in_range<int>(total + 1)) throw Overflow("The weights add up to more than a number can hold");
    int drawn = random.Next(0, int(total + 1));
    int64_t sum = 0;
    for (size_t i = 0; i < std::ranges::size(list); ++i) {
        sum += WeightOf(list[i]);
        if (sum >= drawn) return i;
    }
    throw InvalidOperation("A weighted object should always be found");
}

template <std::ranges::random_access_range List>
decltype(auto) PickWeightedObject(List& list, IRandom& random) { return list[PickWeightedIndex(list, random)]; }

template <std::ranges::random_access_range List>
void ShuffleInPlace(List& list, IRandom& random) {
    for (int i = int(std::ranges::size(list)) - 1; i > 0; --i) {
        int other = random.Next(i + 1);
        std::swap(list[i], list[other]);
    }
}

// A copy in an order that need not be repeated.
template <class T>
std::vector<T> SimpleShuffle(std::vector<T> list) {
    ShuffleInPlace(list, ThreadSafeRandom::Random());
    return list;
}

}

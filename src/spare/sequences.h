// Functions for lists: parts, combinations, random choices and conversions.
#pragma once
#include "base/ordered_map.h"
#include "base/strings.h"
#include "base/text.h"
#include "platform/foundation/random.h"

namespace Kindrel {
using namespace Base;

template <class T>
T Get(const std::vector<T>& list, size_t index, std::type_identity_t<T> otherwise = {}) {
    return index < list.size() ? list[index] : otherwise;
}

template <class T>
std::vector<T> GetLastElements(const std::vector<T>& list, int count) {
    return {list.end() - std::clamp<ptrdiff_t>(count, 0, std::ssize(list)), list.end()};
}

// Returns all ways to choose `length` elements, in the order of their positions. Two elements of the list
// a, b, c, d can be chosen as ab, ac, ad, bc, bd and cd.
template <class T>
std::vector<std::vector<T>> Combinations(const std::vector<T>& list, int length) {
    std::vector<std::vector<T>> all;
    int count = int(list.size());
    if (length < 1 || length > count) return all;
    std::vector<int> chosen(length);
    std::iota(chosen.begin(), chosen.end(), 0);
    for (;;) {
        auto& combination = all.emplace_back();
        for (int position : chosen) combination.push_back(list[position]);
        // Advance the last position that can still move, and put the ones after it directly behind it.
        int last = length - 1;
        while (last >= 0 && chosen[last] == count - length + last) --last;
        if (last < 0) return all;
        std::iota(chosen.begin() + last, chosen.end(), chosen[last] + 1);
    }
}

// Returns the combinations of every length, the shortest first.
template <class T>
std::vector<std::vector<T>> Combinations(const std::vector<T>& list) {
    std::vector<std::vector<T>> all;
    for (int length = 1; length <= int(list.size()); ++length) {
        std::ranges::copy(Combinations(list, length), std::back_inserter(all));
    }
    return all;
}

// Returns all orders of the list, beginning with the given one. Each order differs from the one before by a
// swap of two elements (Heap's algorithm).
template <class T>
std::vector<std::vector<T>> Permutations(std::vector<T> list) {
    std::vector<std::vector<T>> all{list};
    std::vector<size_t> swaps(list.size());  // made at each position since it was last reset
    for (size_t k = 1; k < list.size();) {
        if (swaps[k] == k) {
            swaps[k] = 0;
            ++k;
            continue;
        }
        std::swap(list[k % 2 ? swaps[k] : 0], list[k]);
        all.push_back(list);
        ++swaps[k];
        k = 1;
    }
    return all;
}

// Splits the list into as few parts as possible without changing the order. The sizes in a part add up to at
// most `mostOfAPart`. An element that is larger than that is left out if `ignoreOversized` is true; otherwise
// the function throws.
template <class T, class Size>
std::vector<std::vector<T>> Partition(
    const std::vector<T>& list, int64_t mostOfAPart, const Size& sizeOf, bool ignoreOversized = false) {
    std::vector<std::vector<T>> parts;
    for (int64_t used = 0; auto& element : list) {
        const int64_t size = sizeOf(element);
        if (size > mostOfAPart && ignoreOversized) continue;
        if (size > mostOfAPart) {
            throw OutOfRange("An element in the source list exceeds the maximum partition size");
        }
        if (parts.empty() || used + size > mostOfAPart) {
            parts.emplace_back();
            used = 0;
        }
        parts.back().push_back(element);
        used += size;
    }
    return parts;
}

// Chooses `count` elements at random, or all if there are fewer. Each element is equally likely. The chosen
// elements keep their order.
template <class T>
std::vector<T> TakeRandom(
    const std::vector<T>& list, size_t count, IRandom& random = ThreadSafeRandom::Random()) {
    std::vector<T> taken;
    for (size_t i = 0; i < list.size() && taken.size() < count; ++i) {
        const size_t missing = count - taken.size();
        const size_t drawn = size_t(random.Next(int(list.size() - i)));
        if (drawn < missing) taken.push_back(list[i]);
    }
    return taken;
}

// Chooses an item at random. The number beside each item is its weight: an item with twice the weight of
// another is chosen twice as often.
template <class T>
const T& PickRandomWeighted(const std::vector<std::pair<T, double>>& list, IRandom& random) {
    double total = 0, sum = 0;
    for (auto& [item, weight] : list) total += weight;
    if (!(total > 0)) throw InvalidOperation("Total weight must be greater than 0.0");
    const double drawn = random.NextDouble() * total;
    for (auto& [item, weight] : list) {
        sum += weight;
        if (drawn < sum) return item;
    }
    return list.back().first;  // `drawn` was rounded up to the total
}

// Chooses up to `count` different items by their weights, and returns them in the order of the draws.
template <class T>
std::vector<T> PickRandomWeightedMultiple(
    std::vector<std::pair<T, double>> list, int count, IRandom& random) {
    std::vector<T> picked;
    while (int(picked.size()) < count && !list.empty()) {
        picked.push_back(PickRandomWeighted(list, random));
        std::erase_if(list, [&](auto& each) { return each.first == picked.back(); });
    }
    return picked;
}

// Removes duplicates. First come the eligible elements, of which only the first is kept for each key, then
// the other elements.
template <class T, class Key, std::predicate<const T&> Eligible>
std::vector<T> DeDuplicate(const std::vector<T>& list, const Key& keyOf, const Eligible& isEligible) {
    std::vector<T> kept;
    for (bool eligible : {true, false}) {
        for (auto& element : list) {
            if (isEligible(element) != eligible) continue;
            const bool isKnown = std::ranges::any_of(kept, [&](auto& other) {
                return element == other ||
                    (eligible && std::invoke(keyOf, element) == std::invoke(keyOf, other));
            });
            if (!isKnown) kept.push_back(element);
        }
    }
    return kept;
}

// Splits a list that was sent as a single text with commas. Any other list is returned unchanged.
inline std::vector<Text> FixPotentialyPoorlyFormedArray(std::vector<Text> list) {
    if (list.size() != 1 || list[0].View().find(',') == std::string_view::npos) return list;
    return Split(list[0], ",", /*skipEmpty=*/true);
}

// Messages can't contain lists of lists. These are sent as a map from the index of each list to the list.
template <class T>
OrderedMap<int, std::vector<T>> ToListMap(const std::vector<std::vector<T>>& lists) {
    OrderedMap<int, std::vector<T>> map;
    for (auto& list : lists) map.Add(int(map.Count()), list);
    return map;
}
template <class T>
std::vector<std::vector<T>> ToNestedList(const OrderedMap<int, std::vector<T>>& map) {
    std::vector<std::vector<T>> lists(map.Count());
    for (auto& [place, list] : map) lists.at(size_t(place)) = list;
    return lists;
}

// Returns "x", "x and y" or "x, y, and z".
inline std::string GramaticalJoin(std::span<const Text> words) {
    const char* lastSeparator = words.size() == 2 ? " and " : ", and ";
    std::string text;
    for (size_t i = 0; i < words.size(); ++i) {
        const bool isLast = i + 1 == words.size();
        if (i > 0) text += isLast ? lastSeparator : ", ";
        text += words[i].Str();
    }
    return text;
}

}

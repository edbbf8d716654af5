// Parts and selections of lists.
#pragma once
#include "base/exception.h"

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

// Every choice of so many elements by position, in the order of their positions: ab, ac, ad, bc, bd, cd.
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
        int last = length - 1;  // the last one that can still move on
        while (last >= 0 && chosen[last] == count - length + last) --last;
        if (last < 0) return all;
        std::iota(chosen.begin() + last, chosen.end(), chosen[last] + 1);
    }
}

}

// Finds the neighbours of an element in an observable list, and random elements.
#pragma once
#include "engine/random.h"
#include "framework/mvvm/observable_list.h"

namespace Harbix {

// The neighbours of `current`. The last element and the first are neighbours, too. If `current` is T{}, both
// functions return the first element. If the list is empty, they return `current`.
template <class T>
T Next(const ObservableList<T>& list, const T& current) {
    return list.Any() ? list[(list.IndexOf(current) + 1) % list.Count()] : current;
}
template <class T>
T Back(const ObservableList<T>& list, const T& current) {
    if (!list.Any()) return current;
    if (current == T{}) return list[0];
    int index = list.IndexOf(current);
    return list[index > 0 ? index - 1 : list.Count() - 1];
}

template <class T>
T RandomOf(const ObservableList<T>& list) {
    return list.Any() ? list[Random::Range(0, list.Count())] : T{};
}

}

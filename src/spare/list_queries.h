// Questions to lists that their iterators don't answer.
#pragma once
#include "engine/random.h"
#include "framework/mvvm/observable_list.h"

namespace Harbix {

// The neighbours of an element, round the ends. From none it is the first; an empty list gives back the element.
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

// When two models or values are the same to views and lists, and which comes first. A model says it itself:
//
//   struct TileModel : ModelBase {
//       bool Equals(const TileModel& other) const { return Id == other.Id; }           // else it is only itself
//       size_t Hash() const { return size_t(Id); }                                     // of what never changes: finds it fast among thousands
//       int CompareTo(const TileModel& other) const { return Order - other.Order; }    // else lists don't sort it
//   };
#pragma once
#include "base/object.h"

namespace Harbix {
using namespace Base;

template <class M>
concept EqualsItself = requires(const M& a, const M& b) {
    { a.Equals(b) } -> std::convertible_to<bool>;
};
template <class M>
concept HashesItself = requires(const M& a) {
    { a.Hash() } -> std::convertible_to<size_t>;
};
template <class M>
concept ComparesItself = requires(const M& a, const M& b) {
    { a.CompareTo(b) } -> std::convertible_to<int>;
};

template <class T>
struct Sameness {  // values
    static bool Equal(const T& a, const T& b) {
        if constexpr (std::floating_point<T>) {
            return a == b || (a != a && b != b);  // NaN is NaN
        } else {
            return a == b;
        }
    }
};
template <class M>
struct Sameness<Ref<M>> {
    static bool Equal(const Ref<M>& a, const Ref<M>& b) {
        if constexpr (EqualsItself<M>) {
            return a == b || (a && b && a->Equals(*b));
        } else {
            return a == b;
        }
    }
};

template <class T>
bool Same(const T& a, const T& b) {
    return Sameness<T>::Equal(a, b);
}

}

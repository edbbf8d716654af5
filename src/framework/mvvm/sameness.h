// How views and lists compare models and values. A model may define its own comparisons:
//
//   struct TileModel : ModelBase {
//       // Without Equals, a model is equal only to itself.
//       bool Equals(const TileModel& other) const { return Id == other.Id; }
//       // Speeds up the search in long lists. Must depend only on members that never change.
//       size_t Hash() const { return size_t(Id); }
//       // Without CompareTo, lists don't sort these models.
//       int CompareTo(const TileModel& other) const { return Order - other.Order; }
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

// Compares values. The specialisation below compares models.
template <class T>
struct Sameness {
    static bool Equal(const T& a, const T& b) {
        if constexpr (std::floating_point<T>) {
            return a == b || (a != a && b != b);  // NaN equals NaN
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

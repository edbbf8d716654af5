// Values on roads that carry objects: a list's elements, models of views.
#pragma once
#include "framework/mvvm/sameness.h"

namespace Harbix {

template <class T>
struct Boxed final : Object {
    T value;

    explicit Boxed(T value) : value(std::move(value)) {}
    bool Equals(const Boxed& other) const { return Same(value, other.value); }
    size_t Hash() const
        requires std::is_integral_v<T> || std::is_enum_v<T>
    {
        return size_t(value);
    }
    int CompareTo(const Boxed& other) const
        requires std::is_arithmetic_v<T>
    {
        return (value > other.value) - (value < other.value);
    }
};

// Nobody can tell whether a type that is only declared is an object; files would disagree, and the linker choose.
template <class T>
inline constexpr bool isKnown = true;
template <class M>
inline constexpr bool isKnown<Ref<M>> = requires { sizeof(M); };

// An object stays what it is.
template <class T>
struct Boxing {
    static_assert(isKnown<T>, "include the header of what the Ref refers to");
    using Object = Boxed<T>;
    static Ref<Base::Object> Box(const T& value) { return Make<Boxed<T>>(value); }
    static const T& Unbox(const Ref<Base::Object>& object) {
        return static_cast<const Boxed<T>&>(*object).value;
    }
};
template <std::derived_from<Object> M>
struct Boxing<Ref<M>> {
    using Object = M;
    static Ref<Base::Object> Box(const Ref<M>& object) { return object; }
    static Ref<M> Unbox(const Ref<Base::Object>& object) {
        return Ref<M>(object.Held(), static_cast<M*>(object.Get()));
    }
};

}

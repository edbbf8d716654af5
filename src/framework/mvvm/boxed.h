// Wraps plain values in objects, for lists and view models, which hold objects.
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

// A type that is only declared can't be recognised as an Object. It would then be boxed differently in
// different files, and the linker would use one of the versions for all. So Boxing requires the complete
// type.
template <class T>
inline constexpr bool IsCompleteType = true;
template <class M>
inline constexpr bool IsCompleteType<Ref<M>> = requires { sizeof(M); };

// Boxes a value. An Object stays as it is.
template <class T>
struct Boxing {
    static_assert(IsCompleteType<T>, "include the header of what the Ref refers to");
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

// A set of an enumeration's members. Their values must be below 64.
#pragma once
#include "platform/foundation/api/layers.h"

namespace Harbix {

// Each member takes one bit of the value. The conversion from a single member is implicit, so
// flags and sets mix freely in the operators.
template <class E>
    requires std::is_enum_v<E>
struct EnumFlagger {
    uint64_t value = 0;

    constexpr EnumFlagger() = default;
    // The member's value is the position of its bit: value 3 gives 8. The remainder keeps the
    // shift below the width of the type.
    constexpr EnumFlagger(E flag) : value(uint64_t(1) << (uint32_t(flag) % 64)) {}
    constexpr EnumFlagger(std::initializer_list<E> flags) {
        for (E flag : flags) *this = *this | flag;
    }

    // An empty set is contained in every set, so it gives true here but false in HasAnyFlag.
    constexpr bool HasFlag(EnumFlagger all) const { return (value & all.value) == all.value; }
    constexpr bool HasAnyFlag(EnumFlagger any) const { return (value & any.value) != 0; }

    friend constexpr EnumFlagger operator|(EnumFlagger a, EnumFlagger b) {
        a.value |= b.value;
        return a;
    }
    friend constexpr EnumFlagger operator-(EnumFlagger a, EnumFlagger b) {
        a.value &= ~b.value;
        return a;
    }
    friend constexpr bool operator==(EnumFlagger, EnumFlagger) = default;
};

}

// Typed keys for a map that contains the player's state.
#pragma once
#include "base/value.h"

namespace Kindrel {
using namespace Base;

template <class T>
struct CommonState {
    const char* Identifier;

    // Returns T{} if there is no value, or one of another type.
    T ReadFrom(const Value::Map& state) const {
        const Value* value = state.Find(Identifier);
        try {
            return value ? value->To<T>() : T{};
        } catch (const InvalidCast&) {
            return T{};
        }
    }
    void WriteTo(Value::Map& state, const T& value) const { state.Set(Identifier, value); }
};

// The quantity of each commodity that the player owns.
inline constexpr CommonState<OrderedMap<Text, int>> BasicInventory{"BasicInventory"};

}

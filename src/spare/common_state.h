// Typed keys into a player's state, a map in which each part of the game keeps something.
#pragma once
#include "base/value.h"

namespace Kindrel {
using namespace Base;

template <class T>
struct CommonState {
    const char* Identifier;

    // T{} when nothing is there, or something else.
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

// How much the player has, by commodity.
inline constexpr CommonState<OrderedMap<Text, int>> BasicInventory{"BasicInventory"};

}

// An integer that is never stored as it is. Each assignment scrambles it in a different way, so that players
// can't find and change the number of their coins by searching the memory. It is used like an int.
#pragma once
#include "base/record.h"

namespace Kindrel {
using namespace Base;

class ScrambledInt {
public:
    ScrambledInt() : ScrambledInt(0) {}
    explicit ScrambledInt(int value) : _scrambledValue(Scramble(value)) {}
    ScrambledInt& operator=(int value) {
        _scrambledValue = Scramble(value);
        return *this;
    }
    operator int() const { return int(_scrambledValue) ^ Mask; }
    ScrambledInt& operator+=(int more) { return *this = *this + more; }
    ScrambledInt& operator-=(int less) { return *this = *this - less; }

    friend void Append(std::string& out, const ScrambledInt& value) { out += std::to_string(int(value)); }

private:
    static constexpr int Mask = 0xB5;
    // Returns the masked value plus a random fraction, which the conversion to int drops.
    static double Scramble(int value);
    double _scrambledValue;
};

// Declares a ScrambledInt as a field of a record. The field is sent and stored as an ordinary int.
//
//   {1, "Quantity", Scrambled<&InventoryItem::Quantity>()}
template <auto Member>
auto Scrambled() {
    return []<class R>(ScrambledInt R::*) {
        return Field::Functions<R, int>{[](Record& record, bool store, Callee<void(void*)> use) {
            auto& held = static_cast<R&>(record).*Member;
            int value = held;
            use(&value);
            if (store) held = value;
        }};
    }(Member);
}

}

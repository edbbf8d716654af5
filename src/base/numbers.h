// Between kinds of numbers, and between numbers and invariant texts ("-1234.5"). What people read stands in culture.h.
#pragma once
#include "base/text.h"

namespace Base {

// Half to even, as everywhere in the game: 0.5 → 0, 1.5 → 2, 2.5 → 2.
double RoundEven(double value, int digits = 0);
float RoundEven(float value);

// Whether the number, cut toward zero, is one of type I. A plain cast of any other is undefined.
template <std::integral I>
bool Fits(double value) {
    // exact, where the largest I is not
    constexpr double above = double(uint64_t(1) << (std::numeric_limits<I>::digits - 1)) * 2;
    return value < above && (std::is_signed_v<I> ? value >= -above || value > -above - 1 : value > -1);
}

// Cut toward zero. CheckedInt throws Overflow for what does not fit; SaturatedInt gives the nearest there is, and 0 for NaN.
template <std::integral I = int>
I CheckedInt(double value) {
    if (!Fits<I>(value)) throw Overflow();
    return I(value);
}
template <std::integral I = int>
I SaturatedInt(double value) {
    if (Fits<I>(value)) return I(value);
    return value < 0 ? std::numeric_limits<I>::min() : value > 0 ? std::numeric_limits<I>::max() : I(0);
}
inline int RoundToInt(double value) {
    return SaturatedInt(RoundEven(value));
}
inline int CeilToInt(double value) {
    return SaturatedInt(std::ceil(value));
}

// Between widths of whole numbers; throws Overflow.
template <std::integral To, std::integral From>
To CheckedInt(From value) {
    if (!std::in_range<To>(value)) throw Overflow();
    return To(value);
}

// Reads a whole text, white space at its ends aside. Nothing for any other text, and for a number out of range.
template <class N>
    requires(std::integral<N> || std::floating_point<N>)
std::optional<N> ParseNumber(std::string_view text);

// The shortest text that reads back as the same number: "100000", "0.1", "1E+20", "NaN". Concat writes numbers so, too.
std::string NumberText(double value);
std::string NumberText(float value);

}

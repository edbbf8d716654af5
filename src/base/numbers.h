// Converts between types of numbers, and between numbers and texts for programs, such as "-1234.5". culture.h
// has the texts for people.
#pragma once
#include "base/text.h"

namespace Base {

// Rounds half to even, as everywhere in the game: 0.5 → 0, 1.5 → 2, 2.5 → 2.
double RoundEven(double value, int digits = 0);
float RoundEven(float value);

// Whether `value`, rounded toward zero, fits into I. If it doesn't, a plain cast is undefined behaviour.
template <std::integral I>
bool FitsInto(double value) {
    // The largest I plus 1. A double holds this exactly, but may not hold the largest I.
    constexpr double upperBound = double(uint64_t(1) << (std::numeric_limits<I>::digits - 1)) * 2;
    // For 64 bits, -above - 1 is rounded to -above, hence the extra comparison.
    return value < upperBound &&
        (std::is_signed_v<I> ? value >= -upperBound || value > -upperBound - 1 : value > -1);
}

// Rounds toward zero. If the result doesn't fit into I, returns the nearest I, or 0 for NaN.
template <std::integral I = int>
I SaturatedInt(double value) {
    if (FitsInto<I>(value)) return I(value);
    if (value < 0) return std::numeric_limits<I>::min();
    if (value > 0) return std::numeric_limits<I>::max();
    return I(0);  // NaN
}
inline int RoundToInt(double value) {
    return SaturatedInt(RoundEven(value));
}
inline int CeilToInt(double value) {
    return SaturatedInt(std::ceil(value));
}

// Reads a text that holds one number and nothing else but white space around it. Returns nullopt for any
// other text, and if the number is out of range.
template <class N>
    requires(std::integral<N> || std::floating_point<N>)
std::optional<N> ParseNumber(std::string_view text);

// The shortest text that reads back as the same number: "100000", "0.1", "1E+20", "NaN". Concat uses it.
std::string NumberText(double value);
std::string NumberText(float value);

}

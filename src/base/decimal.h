// Exact decimal numbers for money and chances: a 96-bit whole number divided by a power of ten up to 10^28.
#pragma once
#include "base/text.h"

namespace Base {

class Decimal {
public:
    using Mantissa = unsigned __int128;

    constexpr Decimal() = default;
    constexpr Decimal(std::integral auto n)
        : _mantissa(n < 0 ? Mantissa(0) - Mantissa(__int128(n)) : Mantissa(n)), _negative(n < 0) {}
    Decimal(Mantissa mantissa, bool negative, int scale);  // throws beyond 96 bits or scale 28
    static Decimal FromDouble(double value);               // rounds to 15 significant digits
    static std::optional<Decimal> Parse(std::string_view text);

    Mantissa UnscaledValue() const { return _mantissa; }  // all digits, without the decimal point
    bool IsNegative() const { return _negative && _mantissa != 0; }
    int Scale() const { return _scale; }

    double ToDouble() const;
    int ToInt() const;  // rounds toward zero; throws Overflow
    int64_t ToInt64() const;
    Decimal Round(int digits = 0) const;  // rounds half to even
    Decimal Truncate() const;
    std::string ToString() const;  // keeps the scale: "-1.50"

    Decimal operator-() const { return Decimal(_mantissa, !_negative, _scale); }
    friend Decimal operator+(const Decimal& a, const Decimal& b);
    friend Decimal operator-(const Decimal& a, const Decimal& b) { return a + -b; }
    friend Decimal operator*(const Decimal& a, const Decimal& b);
    friend Decimal operator/(const Decimal& a, const Decimal& b);  // the result has no trailing zeros
    friend std::strong_ordering operator<=>(const Decimal& a, const Decimal& b);
    friend bool operator==(const Decimal& a, const Decimal& b) { return (a <=> b) == 0; }

private:
    Mantissa _mantissa = 0;
    bool _negative = false;
    uint8_t _scale = 0;
};

}

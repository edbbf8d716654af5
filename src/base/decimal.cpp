/*
 * Does decimal arithmetic on numbers held as a whole mantissa below 2^96, a sign, and a scale from
 * 0 to 28 that counts the digits after the point: 1.50 is 150 with scale 2. The operators work on
 * the mantissas in wider integers and give up digits of the fraction when a result gets too long.
 * Computed results go through the constructor, which throws Overflow for a mantissa or scale out
 * of range, so the operators can leave the final check to it.
 */
#include "base/decimal.h"

namespace Base {

using Mantissa = Decimal::Mantissa;

namespace {

constexpr Mantissa MantissaLimit = Mantissa(1) << 96;
constexpr int MaxScale = 28;

Mantissa PowerOfTen(int exponent) {
    Mantissa power = 1;
    for (; exponent > 0; --exponent) power *= 10;
    return power;
}

// Divides and rounds half to even.
Mantissa DivideRounded(Mantissa value, Mantissa divisor) {
    Mantissa quotient = value / divisor;
    Mantissa rest = value % divisor;
    // Comparing with `divisor - rest` avoids doubling `rest`. On a tie an odd quotient goes up: 25
    // / 10 gives 2, 35 / 10 gives 4.
    if (rest > divisor - rest || (rest == divisor - rest && (quotient & 1))) ++quotient;
    return quotient;
}

// Brings two numbers to the same scale and returns it: the larger of their scales, or the nearest one for
// which both fit into 96 bits.
int AlignScales(Mantissa& a, int scaleA, Mantissa& b, int scaleB) {
    while (scaleA != scaleB) {
        Mantissa& low = scaleA < scaleB ? a : b;
        int& lowScale = scaleA < scaleB ? scaleA : scaleB;
        // Scaling up loses nothing, so it comes first. Only when another digit might pass 96 bits
        // does the other number give one up: next to a full mantissa with scale 0, 1.5 becomes 2.
        if (low < MantissaLimit / 10) {
            low *= 10;
            ++lowScale;
        } else {
            Mantissa& high = scaleA < scaleB ? b : a;
            int& highScale = scaleA < scaleB ? scaleB : scaleA;
            high = DivideRounded(high, 10);
            --highScale;
        }
    }
    return scaleA;
}

}

Decimal::Decimal(Mantissa mantissa, bool negative, int scale)
    : _mantissa(mantissa), _negative(negative), _scale(uint8_t(scale)) {
    if (mantissa >= MantissaLimit || scale < 0 || scale > MaxScale) {
        throw Overflow("Decimal number out of range");
    }
}

Decimal Decimal::FromDouble(double value) {
    char text[64];
    // Fifteen significant digits hide the binary error of a double, so the sum of 0.1 and 0.2
    // becomes 0.3. Parse refuses "inf" and "nan", which therefore end in Overflow.
    snprintf(text, sizeof text, "%.15g", value);
    if (auto parsed = Parse(text)) return *parsed;
    throw Overflow("Decimal number out of range");
}

std::optional<Decimal> Decimal::Parse(std::string_view text) {
    bool negative = text.starts_with('-');
    if (negative || text.starts_with('+')) text.remove_prefix(1);
    Mantissa mantissa = 0;
    int scale = 0;
    bool hasPoint = false, hasDigits = false;
    bool isFull = false;  // no more digits fit
    bool roundsUp = false;
    for (; !text.empty() && text[0] != 'e' && text[0] != 'E'; text.remove_prefix(1)) {
        char c = text[0];
        if (c == '.' && !hasPoint) {
            hasPoint = true;
            continue;
        }
        if (c < '0' || c > '9') return std::nullopt;
        hasDigits = true;
        Mantissa longer = mantissa * 10 + (c - '0');
        // A whole part too long for 96 bits is refused, while surplus digits of the fraction are
        // dropped. isFull stays set because after a dropped 9 a following 0 might fit again, and
        // would land one place too high.
        if (!isFull && longer < MantissaLimit && scale < MaxScale) {
            mantissa = longer;
            scale += hasPoint;
        } else if (!hasPoint) {
            return std::nullopt;
        } else {
            // The first digit of the fraction that doesn't fit decides how to round.
            roundsUp = roundsUp || (!isFull && c >= '5');
            isFull = true;
        }
    }
    if (!hasDigits) return std::nullopt;
    if (roundsUp && mantissa + 1 < MantissaLimit) ++mantissa;
    int exponent = 0;
    if (!text.empty()) {
        // Removes the "e", and a plus sign, which from_chars doesn't accept.
        text.remove_prefix(text.size() > 1 && text[1] == '+' ? 2 : 1);
        auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), exponent);
        if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    }
    // Moves the point before it lengthens the mantissa: 1.5e3 goes from 15 with scale 1 to 15 with
    // scale 0, then to 1500. A zero mantissa ends this loop and the next, however large the
    // exponent.
    for (; exponent > 0 && mantissa; --exponent) {
        if (scale > 0) {
            --scale;
        } else if (mantissa < MantissaLimit / 10) {
            mantissa *= 10;
        } else {
            return std::nullopt;
        }
    }
    for (; exponent < 0 && mantissa; ++exponent) {
        if (scale < MaxScale) {
            ++scale;
        } else {
            mantissa = DivideRounded(mantissa, 10);
        }
    }
    return Decimal(mantissa, negative, scale);
}

double Decimal::ToDouble() const {
    double value = double(_mantissa) / double(PowerOfTen(_scale));
    return _negative ? -value : value;
}

int64_t Decimal::ToInt64() const {
    Mantissa whole = _mantissa / PowerOfTen(_scale);
    // Negative numbers reach one further than positive ones, to -2^63. The fraction is already cut
    // off, so -0.5 gives 0.
    if (whole > Mantissa(std::numeric_limits<int64_t>::max()) + IsNegative()) throw Overflow();
    return _negative ? int64_t(0 - uint64_t(whole)) : int64_t(whole);
}
int Decimal::ToInt() const {
    int64_t value = ToInt64();
    if (value != int(value)) throw Overflow();
    return int(value);
}

Decimal Decimal::Round(int digits) const {
    // Adds no zeros: 1.5 rounded to 3 digits stays as it is. 2.345 rounded to 2 digits is a tie
    // and gives the even 2.34.
    if (digits >= _scale) return *this;
    return Decimal(DivideRounded(_mantissa, PowerOfTen(_scale - digits)), _negative, digits);
}
Decimal Decimal::Truncate() const {
    return Decimal(_mantissa / PowerOfTen(_scale), _negative, 0);
}

std::string Decimal::ToString() const {
    std::string digits;
    for (Mantissa rest = _mantissa; rest; rest /= 10) {
        digits.insert(digits.begin(), char('0' + int(rest % 10)));
    }
    // Puts a digit before the point: 5 with scale 2 becomes 005, then 0.05. Zero, which has no
    // digits yet, gets its 0 here too.
    if (digits.size() <= _scale) digits.insert(0, _scale + 1 - digits.size(), '0');
    if (_scale) digits.insert(digits.size() - _scale, ".");
    return IsNegative() ? "-" + digits : digits;
}

Decimal operator+(const Decimal& a, const Decimal& b) {
    Mantissa x = a._mantissa;
    Mantissa y = b._mantissa;
    int scale = AlignScales(x, a._scale, y, b._scale);
    Mantissa sum;
    bool negative = a._negative;
    if (a._negative == b._negative) {
        sum = x + y;
        // Both mantissas are below 2^96, so their sum fits into 128 bits. If it is still too wide
        // at scale 0, the constructor throws.
        while (sum >= MantissaLimit && scale > 0) {
            sum = DivideRounded(sum, 10);
            --scale;
        }
    } else {
        negative = x >= y ? a._negative : b._negative;
        sum = x >= y ? x - y : y - x;
    }
    return Decimal(sum, negative && sum != 0, scale);
}

Decimal operator*(const Decimal& a, const Decimal& b) {
    // The product has up to 192 bits. It is held as six digits in base 2^32, the lowest first.
    uint32_t product[6] = {};
    for (int i = 0; i < 3; ++i) {
        uint64_t carry = 0;
        for (int j = 0; j < 3; ++j) {
            // Reaches at most (2^32 - 1)^2 + 2 * (2^32 - 1), which is exactly 2^64 - 1, so the
            // carry can't overflow.
            carry +=
                uint64_t(uint32_t(a._mantissa >> 32 * i)) * uint32_t(b._mantissa >> 32 * j) + product[i + j];
            product[i + j] = uint32_t(carry);
            carry >>= 32;
        }
        product[i + 3] = uint32_t(carry);
    }
    auto isTooWide = [&] { return product[3] || product[4] || product[5]; };  // for 96 bits
    int scale = a._scale + b._scale;
    uint32_t lastDroppedDigit = 0;  // the decimal digit that was dropped last
    bool hasDroppedMore = false;  // whether a digit that was dropped earlier isn't 0
    while (scale > MaxScale || (scale > 0 && isTooWide())) {
        hasDroppedMore = hasDroppedMore || lastDroppedDigit;
        uint64_t rest = 0;
        for (int i = 5; i >= 0; --i) {
            rest = rest << 32 | product[i];
            product[i] = uint32_t(rest / 10);
            rest %= 10;
        }
        lastDroppedDigit = uint32_t(rest);
        --scale;
    }
    if (isTooWide()) throw Overflow("Decimal number out of range");
    Mantissa mantissa = Mantissa(product[2]) << 64 | Mantissa(product[1]) << 32 | product[0];
    // Rounds once, half to even, after the last digit is dropped. A 5 is more than half if a digit
    // dropped before it wasn't 0: 2.51 becomes 3, but 2.5 becomes 2.
    if (lastDroppedDigit > 5 || (lastDroppedDigit == 5 && (hasDroppedMore || (mantissa & 1)))) ++mantissa;
    return Decimal(mantissa, a._negative != b._negative && mantissa != 0, scale);
}

Decimal operator/(const Decimal& a, const Decimal& b) {
    if (!b._mantissa) throw InvalidOperation("Division by zero");
    Mantissa quotient = a._mantissa / b._mantissa;
    Mantissa rest = a._mantissa % b._mantissa;
    int scale = a._scale - b._scale;
    // Long division, one decimal digit per round. A negative scale keeps it going even without a
    // remainder: 6 / 0.02 starts as 3 with scale -2 and ends as 300. If the quotient fills up
    // before the scale reaches 0, the constructor throws.
    while ((rest || scale < 0) && scale < MaxScale && quotient < MantissaLimit / 10) {
        rest *= 10;  // can't overflow: `rest` has at most 96 bits
        quotient = quotient * 10 + rest / b._mantissa;
        rest %= b._mantissa;
        ++scale;
    }
    // Rounds half to even.
    if (rest && (rest > b._mantissa - rest || (rest == b._mantissa - rest && (quotient & 1)))) ++quotient;
    // 1.50 / 1 gives 1.5, whereas multiplication keeps such zeros: 1.5 * 2.0 is 3.00.
    while (scale > 0 && quotient % 10 == 0) {
        quotient /= 10;
        --scale;
    }
    return Decimal(quotient, a._negative != b._negative && quotient != 0, scale);
}

std::strong_ordering operator<=>(const Decimal& a, const Decimal& b) {
    if (a.IsNegative() != b.IsNegative()) {
        return a.IsNegative() ? std::strong_ordering::less : std::strong_ordering::greater;
    }
    // Compares the whole parts first, then the fractions at a common scale. This is exact and fits into
    // 128 bits.
    Mantissa powerA = PowerOfTen(a._scale);
    Mantissa powerB = PowerOfTen(b._scale);
    auto order = a._mantissa / powerA <=> b._mantissa / powerB;
    if (order == 0) {
        // At scale 28 both fractions are below 10^28, and 1.5 equals 1.50.
        order = a._mantissa % powerA * PowerOfTen(MaxScale - a._scale) <=>
            b._mantissa % powerB * PowerOfTen(MaxScale - b._scale);
    }
    return a.IsNegative() ? 0 <=> order : order;
}

}

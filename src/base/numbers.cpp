/*
 * Rounds numbers, reads them from text and writes them as the shortest text that reads back the
 * same. Reading and writing build on std::from_chars and std::to_chars, so the user's locale has
 * no influence on them. The writer takes only the digits and the exponent from to_chars and sets
 * the point, zeros and exponent itself.
 */
#include "base/numbers.h"

namespace Base {

// ---- Rounding ----

double RoundEven(double value, int digits) {
    // nearbyint follows the current rounding mode, which is half to even unless somebody changes
    // it.
    if (digits <= 0) return std::nearbyint(value);
    double scale = std::pow(10.0, digits);
    // 2.345 with one digit becomes 23.45, then 23, then 2.3. If the product is infinite or NaN,
    // the comparison below fails and `value` is returned as it is.
    double scaled = value * scale;
    // A larger number has no such digits.
    return std::abs(scaled) < 1e16 ? std::nearbyint(scaled) / scale : value;
}
float RoundEven(float value) {
    return std::nearbyint(value);
}

// ---- Reading ----

template <class N>
    requires(std::integral<N> || std::floating_point<N>)
std::optional<N> ParseNumber(std::string_view text) {
    auto isBlank = [](char c) { return c == ' ' || (c >= '\t' && c <= '\r'); };
    while (!text.empty() && isBlank(text.front())) text.remove_prefix(1);
    while (!text.empty() && isBlank(text.back())) text.remove_suffix(1);
    // from_chars accepts a minus but no plus. In "+-1" the plus stays, so that the text is refused
    // instead of read as -1.
    if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
    N value{};
    auto end = text.data() + text.size();
    auto [stop, error] = std::from_chars(text.data(), end, value);
    if constexpr (std::floating_point<N>) {
        // The number is too large, or so small that it counts as 0.
        if (error == std::errc::result_out_of_range && stop == end) {
            // from_chars reports too large and too small alike and leaves `value` unset. strtod
            // tells them apart: 1e-400 gives 0, while 1e999 gives infinity and is refused below.
            // It needs the copy because a string_view needn't end with a null character.
            double rough = std::strtod(std::string(text).c_str(), nullptr);
            if (std::abs(rough) < 1) return N(0);
        }
    }
    // from_chars is content with a valid beginning: for an int, "1.0" stops at the point. Only a
    // text used up to its end counts.
    if (error != std::errc() || stop != end) return std::nullopt;
    return value;
}
// The header only declares the template, so a type missing from this list compiles elsewhere but
// fails to link.
template std::optional<int8_t> ParseNumber(std::string_view);
template std::optional<uint8_t> ParseNumber(std::string_view);
template std::optional<int16_t> ParseNumber(std::string_view);
template std::optional<uint16_t> ParseNumber(std::string_view);
template std::optional<int32_t> ParseNumber(std::string_view);
template std::optional<uint32_t> ParseNumber(std::string_view);
template std::optional<int64_t> ParseNumber(std::string_view);
template std::optional<uint64_t> ParseNumber(std::string_view);
template std::optional<float> ParseNumber(std::string_view);
template std::optional<double> ParseNumber(std::string_view);

// ---- Writing ----

// Numbers with more than `maxPlainDigits` digits before the point are written with an exponent.
template <class F>
static std::string ShortestText(F value, int maxPlainDigits) {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value < 0 ? "-Infinity" : "Infinity";
    char buffer[64];
    // Writes "-d.ddde±xx".
    auto end = std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::scientific).ptr;
    std::string_view text(buffer, end - buffer);
    // The exponent is that of the first digit: 123456.75 is written as 1.2345675e+05, which gives
    // 5 and thus six digits before the point.
    int exponent = std::atoi(std::string(text.substr(text.find('e') + 1)).c_str());
    std::string digits;
    for (char c : text.substr(0, text.find('e'))) {
        if (c >= '0' && c <= '9') digits += c;
    }
    int count = int(digits.size());
    // With a limit of 15, 999999999999999 has exponent 14 and stays plain, while 1e15 becomes
    // "1E+15". On the small side, 0.00001 is the last power of ten written plainly.
    if (exponent >= maxPlainDigits || exponent < -5) {
        if (count > 1) digits.insert(1, ".");
        // The exponent has at least two digits, as in "1E-06".
        const char* zero = std::abs(exponent) < 10 ? "0" : "";
        digits += Concat(exponent < 0 ? "E-" : "E+", zero, std::abs(exponent));
    } else if (exponent < 0) {
        // For 0.00001 the exponent is -5, so four zeros go between the point and the 1.
        digits.insert(0, "0." + std::string(-exponent - 1, '0'));
    } else if (count <= exponent + 1) {
        // 100000 arrives as the single digit 1 with exponent 5 and gets five zeros.
        digits.append(exponent + 1 - count, '0');
    } else {
        digits.insert(exponent + 1, ".");
    }
    return text[0] == '-' ? "-" + digits : digits;
}
std::string NumberText(double value) {
    return ShortestText(value, /*maxPlainDigits=*/15);
}
// Must not go through double: 0.1f would then need many more digits than "0.1" to read back the
// same.
std::string NumberText(float value) {
    return ShortestText(value, /*maxPlainDigits=*/7);
}

}

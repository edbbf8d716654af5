/*
 * Makes, reads and writes GUIDs, held as 16 bytes in the order of their digits.
 */
#include "base/guid.h"

#include <openssl/rand.h>

#include "base/encoding.h"

namespace Base {

Guid Guid::New() {
    std::array<uint8_t, 16> bytes;
    if (RAND_bytes(bytes.data(), bytes.size()) != 1) {
        throw InvalidOperation("The system gives no random bytes");
    }
    // These bits mark a random GUID (version 4).
    bytes[6] = (bytes[6] & 0x0F) | 0x40;
    bytes[8] = (bytes[8] & 0x3F) | 0x80;
    return Guid(bytes);
}

std::optional<Guid> Guid::Parse(std::string_view text) {
    // Braces are accepted only around the form with hyphens: 36 characters and 2 braces.
    if (text.size() == 38 && text.front() == '{' && text.back() == '}') text = text.substr(1, 36);
    if (text.size() != 32 && text.size() != 36) return std::nullopt;
    std::array<uint8_t, 16> bytes;
    size_t at = 0;
    for (size_t i = 0; i < 16; ++i) {
        const bool isAfterHyphen = text.size() == 36 && (i == 4 || i == 6 || i == 8 || i == 10);
        if (isAfterHyphen) {
            if (text[at] != '-') return std::nullopt;
            ++at;
        }
        auto end = text.data() + at + 2;
        // from_chars stops at the first character that is no digit, so `end` is reached only if
        // both are hexadecimal.
        if (std::from_chars(text.data() + at, end, bytes[i], 16).ptr != end) return std::nullopt;
        at += 2;
    }
    return Guid(bytes);
}

std::string Guid::Digits() const {
    return HexLower(_bytes);
}

std::string Guid::ToString() const {
    auto text = Digits();
    // Goes from back to front, so that an insertion doesn't shift the places still to come.
    for (int at : {20, 16, 12, 8}) text.insert(at, "-");
    return text;
}

// Reverses the first groups of 4, 2 and 2 bytes and leaves the other 8 as they are. Swapping twice
// restores the order, so one function serves both directions.
static std::array<uint8_t, 16> SwapGroups(std::array<uint8_t, 16> b) {
    std::swap(b[0], b[3]);
    std::swap(b[1], b[2]);
    std::swap(b[4], b[5]);
    std::swap(b[6], b[7]);
    return b;
}
std::array<uint8_t, 16> Guid::ToMixedEndian() const {
    return SwapGroups(_bytes);
}
Guid Guid::FromMixedEndian(const std::array<uint8_t, 16>& bytes) {
    return Guid(SwapGroups(bytes));
}

}

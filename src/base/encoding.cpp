/*
 * Converts between bytes and text as Base64, hexadecimal digits and percent escapes in URLs. The
 * URL functions build on the hexadecimal ones, and both directions of Base64 share one alphabet.
 * FromBase64 and FromHex refuse malformed text as a whole, while UrlUnescape passes on what it
 * can't decode.
 */
#include "base/encoding.h"

namespace Base {

// ---- Base64 ----

static constexpr std::string_view Base64Letters =
    "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

std::string Base64(ByteView bytes) {
    std::string text;
    text.reserve((bytes.size() + 2) / 3 * 4);
    for (size_t at = 0; at < bytes.size(); at += 3) {
        size_t count = std::min<size_t>(3, bytes.size() - at);
        uint32_t group = 0;
        // Three bytes become 24 bits, then four letters of 6 bits. Missing bytes count as 0, and
        // one letter more than there are bytes is written: "fo" has count 2, so it gives "Zm8" and
        // one "=".
        for (size_t i = 0; i < 3; ++i) group = group << 8 | (i < count ? bytes[at + i] : 0);
        for (size_t i = 0; i < 4; ++i) text += i <= count ? Base64Letters[group >> (18 - 6 * i) & 63] : '=';
    }
    return text;
}

std::optional<Bytes> FromBase64(std::string_view text) {
    static constexpr auto values = [] {
        std::array<int8_t, 256> values;
        values.fill(-1);
        for (size_t i = 0; i < 64; ++i) values[uint8_t(Base64Letters[i])] = int8_t(i);
        return values;
    }();
    Bytes bytes;
    bytes.reserve(text.size() / 4 * 3 + 2);
    uint32_t bits = 0;  // what has been read; the lowest bits aren't in `bytes` yet
    size_t letters = 0, padding = 0;
    for (char c : text) {
        if (c == ' ' || c == '\t' || c == '\r' || c == '\n') continue;
        if (c == '=') {
            ++padding;
            continue;
        }
        // Where char is signed, a byte above 127 would be a negative index without the cast.
        int value = values[uint8_t(c)];
        if (value < 0 || padding) return std::nullopt;
        // Older bits may run out at the top, as only the lowest ones are still needed. After the
        // second, third and fourth letter of a group, the shift below is 4, 2 and 0.
        bits = bits << 6 | uint32_t(value);
        ++letters;
        // Each letter has 6 bits, so every one but the first of a group of four completes a byte.
        if (letters % 4 != 1) bytes.push_back(uint8_t(bits >> (6 - 2 * ((letters - 1) % 4))));
    }
    size_t rest = letters % 4;
    // Padding must fill the group exactly: two "=" after two letters, one after three. A single
    // letter has only 6 bits and can't make a byte.
    const bool isPaddingWrong = padding && (rest == 0 || padding != 4 - rest);
    if (rest == 1 || isPaddingWrong) return std::nullopt;
    // The bits that don't fill a byte must be 0.
    if (rest && (bits & (rest == 2 ? 15 : 3))) return std::nullopt;
    return bytes;
}

// ---- Hexadecimal digits ----

static std::string Hex(ByteView bytes, const char* digits) {
    std::string text;
    text.reserve(bytes.size() * 2);
    for (uint8_t byte : bytes) {
        text += digits[byte >> 4];
        text += digits[byte & 15];
    }
    return text;
}
std::string HexLower(ByteView bytes) {
    return Hex(bytes, "0123456789abcdef");
}
std::string HexUpper(ByteView bytes) {
    return Hex(bytes, "0123456789ABCDEF");
}

static int HexDigit(char c) {
    if (c >= '0' && c <= '9') return c - '0';
    if (c >= 'a' && c <= 'f') return c - 'a' + 10;
    if (c >= 'A' && c <= 'F') return c - 'A' + 10;
    return -1;
}

std::optional<Bytes> FromHex(std::string_view text) {
    if (text.size() % 2) return std::nullopt;
    Bytes bytes;
    bytes.reserve(text.size() / 2);
    for (size_t i = 0; i < text.size(); i += 2) {
        int high = HexDigit(text[i]);
        int low = HexDigit(text[i + 1]);
        if (high < 0 || low < 0) return std::nullopt;
        bytes.push_back(uint8_t(high << 4 | low));
    }
    return bytes;
}

// ---- URLs ----

std::string UrlEscape(std::string_view text) {
    std::string escaped;
    for (char c : text) {
        bool plain = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '-' ||
            c == '.' || c == '_' || c == '~';
        if (plain) {
            escaped += c;
        } else {
            escaped += "%" + HexUpper(std::string_view(&c, 1));
        }
    }
    return escaped;
}

std::string UrlUnescape(std::string_view text, bool plusIsSpace) {
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i) {
        int high = -1, low = -1;
        // Both digits must lie inside the text, so a "%" in the last two places is kept as it is.
        if (text[i] == '%' && i + 2 < text.size()) {
            high = HexDigit(text[i + 1]);
            low = HexDigit(text[i + 2]);
        }
        if (high >= 0 && low >= 0) {
            plain += char(high << 4 | low);
            i += 2;
        } else {
            // Only this one character is used up, so in "%4%zz%41" the later "%41" is still
            // decoded. A "%2B" never gets here and stays a plus.
            plain += plusIsSpace && text[i] == '+' ? ' ' : text[i];
        }
    }
    return plain;
}

}

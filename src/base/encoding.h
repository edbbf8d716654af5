// Converts bytes to text and back: Base64, hexadecimal digits, and escapes in URLs. FromBase64 and FromHex
// return nullopt for malformed text.
#pragma once
#include "base/text.h"

namespace Base {

std::string Base64(ByteView bytes);  // standard alphabet, padded
// Ignores white space. The padding may be missing.
std::optional<Bytes> FromBase64(std::string_view text);

std::string HexLower(ByteView bytes);
std::string HexUpper(ByteView bytes);
std::optional<Bytes> FromHex(std::string_view text);

// Replaces every byte except letters, digits and -._~ with "%" and two upper-case hexadecimal digits.
std::string UrlEscape(std::string_view text);
// Keeps a "%" without two hexadecimal digits. In the query of a URL, "+" may stand for a space.
std::string UrlUnescape(std::string_view text, bool plusIsSpace = false);

}

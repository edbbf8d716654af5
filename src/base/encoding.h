// Bytes as text: Base64, hexadecimal digits, escapes in addresses. What reads gives nothing for a text that is none.
#pragma once
#include "base/text.h"

namespace Base {

std::string Base64(ByteView bytes);  // standard alphabet, padded
// Blanks and line ends are skipped; the padding may be missing.
std::optional<Bytes> FromBase64(std::string_view text);

std::string HexLower(ByteView bytes);
std::string HexUpper(ByteView bytes);
std::optional<Bytes> FromHex(std::string_view text);

// Everything but letters, digits and -._~ becomes "%" with two upper-case digits a byte.
std::string UrlEscape(std::string_view text);
// A "%" without two digits stays as it is. In the query of an address "+" may stand for a blank.
std::string UrlUnescape(std::string_view text, bool plusIsBlank = false);

}

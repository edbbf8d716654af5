/*
 * Turns UTF-8 text into a repeatable seed by decoding each code point and hashing its UTF-16
 * units. Empty text gives 6397, and "A" gives 6397 * 33 + 65 = 211166.
 */
#include "platform/foundation/algorithms.h"

namespace Kindrel {

// Counts in UTF-16 units, as the server does.
int StringToSeed(std::string_view text) {
    // Unsigned, so that overflow wraps around instead of being undefined.
    uint32_t hash = 6397;
    auto add = [&](uint32_t unit) { hash = hash * 33 + unit; };
    for (size_t i = 0; i < text.size();) {
        auto lead = uint8_t(text[i++]);
        int more = lead >= 0xF0 ? 3 : lead >= 0xE0 ? 2 : lead >= 0xC0 ? 1 : 0;
        uint32_t point = more ? lead & (0x3F >> more) : lead;
        for (; more > 0 && i < text.size(); --more) point = point << 6 | (uint8_t(text[i++]) & 0x3F);
        if (point < 0x10000) {
            add(point);
        } else {
            // Splits into a surrogate pair: 0x1F600 becomes 0xD83D and 0xDE00.
            add(0xD7C0 + (point >> 10));
            add(0xDC00 + (point & 0x3FF));
        }
    }
    return int(hash);
}

}

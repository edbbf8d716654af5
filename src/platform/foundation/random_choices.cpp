#include "platform/foundation/random_choices.h"

#include "base/unicode.h"

namespace Kindrel {

// Hashes the UTF-16 units of the text.
int StringToSeed(std::string_view text) {
    uint32_t hash = 6397;
    for (char16_t unit : ToUtf16(text)) hash = hash * 33 + unit;
    return int(hash);
}

}

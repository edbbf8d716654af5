#include "modes/api/records/duels_style.h"

#include "base/unicode.h"

namespace Lexaro {

Text DuelsStylePath(const Text& styleId) {
    if (styleId.Empty()) return "";
    std::string name = styleId.Str();
    // The folder of "default1" is called "default_1".
    const size_t digit = name.find_first_of("0123456789", 1);
    if (digit != name.npos && name[digit - 1] != '_') name.insert(digit, "_");
    return Concat(ToLower(name).starts_with("default") ? "lobby" : "dlc", "/duels/", name, ".ab");
}

}

#include "base/numbers.h"
#include "base/strings.h"
#include "platform/foundation/api/records/errors_and_events.h"

namespace Kindrel {

// Reads up to three numbers with dots between them. What follows a third dot is ignored.
Ref<ClientVersion> ClientVersion::TryCreate(std::string_view text) {
    std::array<int, 3> numbers{};
    auto pieces = Split(text, ".");
    for (size_t i = 0; i < std::min(pieces.size(), numbers.size()); ++i) {
        auto number = ParseNumber<int>(pieces[i]);
        if (!number) return nullptr;
        numbers[i] = *number;
    }
    return Make<ClientVersion>(numbers[0], numbers[1], numbers[2]);
}

ClientVersion::ClientVersion(std::string_view text) {
    if (text.empty()) return;
    auto version = TryCreate(text);
    if (!version) throw FormatError(Concat("Not a version: ", text));
    *this = *version;
}

}

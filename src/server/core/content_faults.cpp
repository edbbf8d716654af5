#include "server/core/content_faults.h"

#include "base/strings.h"
#include "base/unicode.h"

namespace Lexaro::Server {

void ContentFaults::Add(const std::string& place, const std::string& fault) {
    _messages.push_back(Concat(_file, ": ", place, place.empty() ? "" : ": ", fault));
}

void ContentFaults::Try(const std::string& place, const Function<void()>& use) {
    try {
        use();
    } catch (const std::exception& failure) {
        Add(place, failure.what());
    }
}

// How many letters must be typed, deleted or replaced to make one text from the other.
static size_t EditDistance(std::string_view from, std::string_view to) {
    std::vector<size_t> row(to.size() + 1);
    std::iota(row.begin(), row.end(), size_t(0));
    for (size_t i = 0; i < from.size(); ++i) {
        size_t diagonal = std::exchange(row[0], i + 1);
        for (size_t j = 0; j < to.size(); ++j) {
            const size_t replaced = diagonal + (from[i] == to[j] ? 0 : 1);
            diagonal = row[j + 1];
            row[j + 1] = std::min({replaced, row[j] + 1, diagonal + 1});
        }
    }
    return row.back();
}

std::string HintFor(const Text& wrongName, const std::vector<Text>& names) {
    const auto wrong = ToLower(wrongName);
    size_t leastDistance = std::max<size_t>(wrong.size() / 3, 1) + 1;
    const Text* mostSimilar = nullptr;
    for (auto& name : names) {
        const size_t distance = EditDistance(wrong, ToLower(name));
        if (distance >= leastDistance) continue;
        leastDistance = distance;
        mostSimilar = &name;
    }
    return mostSimilar ? Concat(". Did you mean ", *mostSimilar, "?") : "";
}

}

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

bool HasZeroTooMany(std::span<const int> numbers, size_t index) {
    // With a zero too many, a number is ten times too high. If the numbers rise, the next one is a little higher
    // than the right number, so the number is less than ten times as high as that one.
    static constexpr int FactorBetweenTwo = 6, FactorAtTheEnds = 10;
    auto isNumber = [](int number) { return number > 0; };
    const auto before = numbers.first(index) | std::views::reverse;
    const auto after = numbers.subspan(index + 1);
    const auto foundBefore = std::ranges::find_if(before, isNumber);
    const auto foundAfter = std::ranges::find_if(after, isNumber);
    const int previous = foundBefore == before.end() ? 0 : *foundBefore;
    const int next = foundAfter == after.end() ? 0 : *foundAfter;
    const int highestNeighbour = std::max(previous, next);
    const int factor = previous > 0 && next > 0 ? FactorBetweenTwo : FactorAtTheEnds;
    return highestNeighbour > 0 && numbers[index] / factor >= highestNeighbour;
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

std::set<Text> DoubledNames(const Value::List& list) {
    std::set<Text> names, doubled;
    for (auto& name : list) {
        const bool isDoubled = name.Is<Text>() && !names.insert(name.As<Text>()).second;
        if (isDoubled) doubled.insert(name.As<Text>());
    }
    return doubled;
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

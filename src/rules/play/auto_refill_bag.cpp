#include "rules/play/auto_refill_bag.h"

#include "platform/foundation/random.h"
#include "rules/board/api/records/board.h"
#include "rules/board/character_mappings.h"

namespace Lexaro {

using Letters = std::vector<LocaleLetter>;

AutoRefillBag::AutoRefillBag(const TileBagState& full)
    : bagLocale(ToGameLocale(full.Locale)), randomSortDrawTilebag(full.Enumerate()) {}

Letters AutoRefillBag::DrawTiles(size_t tilesToDraw, IRandom& random) {
    auto& tiles = randomSortDrawTilebag;
    const auto left = ptrdiff_t(tiles.size() - std::min(tiles.size(), tilesToDraw));
    // Each drawn tile moves to the end of the list.
    for (auto end = tiles.end(); end - tiles.begin() > left; --end) {
        const auto drawn = tiles.begin() + random.Next(int(end - tiles.begin()));
        std::rotate(drawn, drawn + 1, tiles.end());
    }
    return {tiles.begin() + left, tiles.end()};
}

size_t AutoRefillBag::GetLetterTilesLeft(const Text& letter) const {
    return size_t(std::ranges::count(randomSortDrawTilebag, letter, &LocaleLetter::Letter));
}

// Sorts the letters by random numbers. There is one draw per letter, in the letters' order.
static void Shuffle(Letters& letters, IRandom& random) {
    std::vector<std::pair<int, LocaleLetter>> drawn;
    for (auto& letter : letters) drawn.emplace_back(random.Next(), std::move(letter));
    std::ranges::stable_sort(drawn, {}, &std::pair<int, LocaleLetter>::first);
    std::ranges::transform(drawn, letters.begin(), [](auto& entry) { return std::move(entry.second); });
}

static Letters Alternate(const Letters& a, const Letters& b) {
    Letters all;
    for (size_t i = 0; i < std::max(a.size(), b.size()); ++i) {
        if (i < a.size()) all.push_back(a[i]);
        if (i < b.size()) all.push_back(b[i]);
    }
    return all;
}

std::optional<Letters> DrawAutoRefilled(const TileBagState& bag, const RiggedRackConfig& rig, size_t count,
    std::span<const Text> rack, IRandom& random) {
    const GameLocale locale = ToGameLocale(bag.Locale);
    auto isVowel = [&](const Text& letter) { return CharacterMappings::IsVowel(locale, letter); };
    const int rackVowels = int(std::ranges::count_if(rack, isVowel));
    size_t needVowels = size_t(std::max(0, rig.Vowels - rackVowels));
    size_t needConsonants = size_t(std::max(0, rig.Consonants - (int(rack.size()) - rackVowels)));

    Letters all = bag.Enumerate();
    Shuffle(all, random);
    Letters vowels, consonants;
    for (auto& letter : all) {
        const bool isVowelTile = isVowel(letter.Letter);
        auto& kind = isVowelTile ? vowels : consonants;
        const size_t needed = isVowelTile ? needVowels : needConsonants;
        if (kind.size() < needed) kind.push_back(letter);
    }
    Letters drawn;
    if (count < needVowels + needConsonants) {
        drawn = Alternate(vowels, consonants);
    } else {
        drawn = vowels;
        drawn.insert(drawn.end(), consonants.begin(), consonants.end());
        drawn.insert(drawn.end(), all.begin() + ptrdiff_t(drawn.size()), all.end());
    }
    drawn.resize(std::min(drawn.size(), count));
    Shuffle(drawn, random);
    return drawn.size() < count ? std::nullopt : std::optional(drawn);
}

}

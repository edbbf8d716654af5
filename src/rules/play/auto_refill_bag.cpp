/*
 * Draws letters from bags that a draw doesn't use up, in two ways. AutoRefillBag keeps one list of
 * tiles, and its draws only change the order of that list. DrawFromRefillingBag keeps nothing
 * between calls: it lists and shuffles the bag anew, then picks letters that bring the rack closer
 * to the wanted numbers of vowels and consonants. Both take their randomness from the IRandom they
 * are given, so the number and order of the calls to it decide which letters come out.
 */
#include "rules/play/auto_refill_bag.h"

#include "platform/foundation/random.h"
#include "rules/board/api/records/board.h"
#include "rules/board/character_mappings.h"

namespace Lexaro {

using Letters = std::vector<LocaleLetter>;

AutoRefillBag::AutoRefillBag(const TileBagState& full)
    : bagLocale(ToGameLocale(full.Locale)), randomSortDrawTilebag(full.Enumerate()) {}

// Takes one random number for each drawn tile. Asking for more tiles than there are returns them
// all, and asking for 0 returns none.
Letters AutoRefillBag::DrawTiles(size_t tilesToDraw, IRandom& random) {
    auto& tiles = randomSortDrawTilebag;
    const auto remaining = ptrdiff_t(tiles.size() - std::min(tiles.size(), tilesToDraw));
    // Each drawn tile moves to the end of the list.
    for (auto end = tiles.end(); end - tiles.begin() > remaining; --end) {
        // Only tiles before `end` can be chosen, so no tile comes twice in one draw.
        const auto drawn = tiles.begin() + random.Next(int(end - tiles.begin()));
        // Rotating up to the end of the list, not just to `end`, keeps the drawn tiles in the
        // order of drawing. Drawing two from A B C D with the numbers 1 and 0 gives A C D B, then
        // C D B A, and the result is B A.
        std::rotate(drawn, drawn + 1, tiles.end());
    }
    // Returns copies. The tiles stay in the list, so the next draw chooses from the full bag
    // again, but from the changed order.
    return {tiles.begin() + remaining, tiles.end()};
}

size_t AutoRefillBag::GetLetterTilesLeft(const Text& letter) const {
    // Draws reorder the list without removing anything, so this number stays the same after a
    // draw.
    return size_t(std::ranges::count(randomSortDrawTilebag, letter, &LocaleLetter::Letter));
}

// Sorts the letters by random numbers. There is one draw per letter, in the letters' order.
static void ShuffleLetters(Letters& letters, IRandom& random) {
    std::vector<std::pair<int, LocaleLetter>> numberedLetters;
    for (auto& letter : letters) numberedLetters.emplace_back(random.Next(), std::move(letter));
    // Stable, so letters with equal numbers keep their order and the same random numbers give the
    // same result.
    std::ranges::stable_sort(numberedLetters, {}, &std::pair<int, LocaleLetter>::first);
    std::ranges::transform(
        numberedLetters, letters.begin(), [](auto& entry) { return std::move(entry.second); });
}

// Takes from the two lists in turn and then adds the rest of the longer one: A E and T R S become
// A T E R S.
static Letters Interleave(const Letters& a, const Letters& b) {
    Letters merged;
    for (size_t i = 0; i < std::max(a.size(), b.size()); ++i) {
        if (i < a.size()) merged.push_back(a[i]);
        if (i < b.size()) merged.push_back(b[i]);
    }
    return merged;
}

std::optional<Letters> DrawFromRefillingBag(const TileBagState& bag, const RiggedRackConfig& rig,
    size_t count, std::span<const Text> rack, IRandom& random) {
    const GameLocale locale = ToGameLocale(bag.Locale);
    auto isVowel = [&](const Text& letter) { return CharacterMappings::IsVowel(locale, letter); };
    const int rackVowels = int(std::ranges::count_if(rack, isVowel));
    // For 3 vowels and 4 consonants and a rack of A T S, 2 vowels and 2 consonants are needed. A
    // rack that already has more than asked for gives 0, not a negative number.
    size_t neededVowels = size_t(std::max(0, rig.Vowels - rackVowels));
    // A tile that isn't a vowel counts as a consonant, whatever it is. The size is made an int
    // first, because an unsigned subtraction would wrap round instead of going below 0.
    size_t neededConsonants = size_t(std::max(0, rig.Consonants - (int(rack.size()) - rackVowels)));

    Letters bagLetters = bag.Enumerate();
    ShuffleLetters(bagLetters, random);
    Letters vowels, consonants;
    for (auto& letter : bagLetters) {
        const bool isVowelTile = isVowel(letter.Letter);
        auto& sameKind = isVowelTile ? vowels : consonants;
        const size_t needed = isVowelTile ? neededVowels : neededConsonants;
        // Copies the letter, so bagLetters stays complete for filling up below.
        if (sameKind.size() < needed) sameKind.push_back(letter);
    }
    Letters drawnLetters;
    if (count < neededVowels + neededConsonants) {
        // There isn't room for all the needed letters, so the kinds alternate and the cut below
        // keeps some of both. With 2 vowels, 2 consonants and a count of 3, it keeps vowel,
        // consonant, vowel.
        drawnLetters = Interleave(vowels, consonants);
    } else {
        drawnLetters = vowels;
        drawnLetters.insert(drawnLetters.end(), consonants.begin(), consonants.end());
        // Skips as many shuffled letters as were picked, not the picked ones themselves. From T S
        // A R E with one vowel and one consonant picked, A T is followed by A R E. The list ends
        // up as long as the bag, so here it is shorter than `count` only if the bag is.
        drawnLetters.insert(
            drawnLetters.end(), bagLetters.begin() + ptrdiff_t(drawnLetters.size()), bagLetters.end());
    }
    drawnLetters.resize(std::min(drawnLetters.size(), count));
    // Without this second shuffle the vowels would come before the consonants.
    ShuffleLetters(drawnLetters, random);
    return drawnLetters.size() < count ? std::nullopt : std::optional(drawnLetters);
}

}

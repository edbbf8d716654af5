// Words as letters of a language, tile bags filled with given letters, and the codes that other games use for
// the squares of their boards.
#pragma once
#include "rules/board/api/records/tile_bag_state.h"
#include "rules/board/character_mappings.h"
#include "rules/board/tile.h"
#include "rules/modes/api/enums/puzzles.h"

namespace Lexaro {

struct LocaleWord {
    std::vector<LocaleLetter> Letters;

    size_t Length() const { return Letters.size(); }
    friend bool operator==(const LocaleWord&, const LocaleWord&) = default;

    // Splits the word into letters. If several letters fit, the first one in the alphabet is taken: "chico"
    // becomes c, h, i, c, o, although Spanish has a "ch". Throws InvalidArgument if no letter fits.
    static LocaleWord FromString(GameLocale locale, std::string_view word) {
        LocaleWord result;
        const auto alphabet = CharacterMappings::CharacterMap(locale);
        while (!word.empty()) {
            const auto letter = std::ranges::find_if(
                alphabet, [&](auto each) { return !each.empty() && word.starts_with(each); });
            if (letter == alphabet.end()) throw InvalidArgument(Concat("No letter begins ", word));
            result.Letters.push_back({locale, Text(*letter)});
            word.remove_prefix(letter->size());
        }
        return result;
    }
};

// A word on the board with its score.
struct TileWord {
    Text Word;
    int Score = 0;
    std::vector<Ref<Tile>> Tiles;
};

// Tells a player which tile of the rack to select next. If ClearRequired is true, the player must first take
// back the tiles on the board, from ClearGreaterEqualIndex on.
struct SelectionHint {
    int RackIndex = -1;
    bool ClearRequired = false;
    int ClearGreaterEqualIndex = 0;

    bool IsValid() const { return RackIndex != -1; }
};

// Takes the letters out of the bag. Returns false if one was missing, but takes the others all the same.
inline bool TryRemoveLetters(TileBagState& bag, std::span<const LocaleLetter> letters) {
    bool wereThere = true;
    for (auto& letter : letters) wereThere &= bag.TryPullSpecificLetter(letter.Letter.View()).has_value();
    return wereThere;
}

inline TileBagState BagFromLetters(
    GameLocale locale, std::span<const std::pair<std::string_view, int>> counts) {
    Bytes tiles;
    for (auto& [letter, count] : counts) {
        tiles.insert(tiles.end(), {*CharacterMappings::LetterId(locale, letter), uint8_t(count)});
    }
    TileBagState bag;
    bag.Locale = ToIsoString(locale);
    bag.SetAvailableTiles(std::move(tiles));
    return bag;
}

inline PremiumTileType ToPremiumTileType(std::string_view code) {
    using enum PremiumTileType;
    static constexpr std::pair<std::string_view, PremiumTileType> Codes[] = {{"DL", DOUBLE_LETTER},
        {"DW", DOUBLE_WORD}, {"TL", TRIPLE_LETTER}, {"TW", TRIPLE_WORD}, {"D", DISABLED}};
    const auto* found = std::ranges::find(Codes, code, &std::pair<std::string_view, PremiumTileType>::first);
    return found == std::end(Codes) ? NONE : found->second;
}

enum class MinigameType : int32_t { NONE = 0, SCATTER = 1 };

inline MinigameType EventMinigameType(uint8_t squareFlags) {
    if (!(squareFlags & 0x20)) return MinigameType::NONE;
    if (squareFlags != 0x21) throw InvalidOperation("Invalid flags determined, data must be corrupt");
    return MinigameType::SCATTER;
}

}

/*
 * Estimates the next draw by elimination. The constructor counts the letters of a full bag and
 * takes away those on the board and on the visible racks. What remains is spread over the bag and
 * the racks that the player can't see, and the shares are computed from these counts.
 */
#include "rules/words/bots/draw_probability.h"

#include "rules/board/api/records/board_layout.h"
#include "rules/board/tile.h"

namespace Lexaro {

DrawProbability::DrawProbability(const TileBagState& bag, const BoardState& board,
    std::span<const Ref<Tile>> rack, std::span<const Ref<Tile>> opponentRack)
    : _locale(ToGameLocale(bag.Locale)) {
    for (auto& letter : bag.Enumerate()) ++_counts[letter.Letter];
    // Empty squares and slots are skipped. A blank is taken away as a blank, whatever letter it
    // stands for, because that is how the bag counted it.
    auto removeTiles = [&](auto&& tiles) {
        for (auto& tile : tiles) {
            if (tile) RemoveLetter(tile->IsBlank ? Text(Tile::BLANK_LETTER) : tile->Content.Letter);
        }
    };
    removeTiles(board.Tiles());
    removeTiles(rack);
    removeTiles(opponentRack);
}

int DrawProbability::Total() const {
    int total = 0;
    for (auto& [letter, count] : _counts) total += count;
    return total;
}

float DrawProbability::ProbabilityOf(const Text& letter) const {
    const int total = Total();
    return total <= BoardLayout::RACK_TILE_MAX ? 0 : float(_counts.Get(letter)) / float(total);
}

float DrawProbability::VowelShare() const {
    int vowels = 0;
    for (auto& [letter, count] : _counts) vowels += CharacterMappings::IsVowel(_locale, letter) ? count : 0;
    const int total = Total();
    return total == 0 ? 0 : float(vowels) / float(total);
}

void DrawProbability::RemoveLetter(const Text& letter) {
    // A letter that is unknown or used up is ignored, so the counts don't fall below 0.
    if (auto* count = _counts.Find(letter); count && *count > 0) --*count;
}

}

/*
 * Works out which rack tiles are needed to write a move on the board. FindLaidTiles follows the
 * word square by square and picks a slot for each letter that isn't there yet. MoveToPlayedTiles
 * turns these slots into copies of the tiles, ready to be placed.
 */
#include "rules/words/bots/laid_tiles.h"

#include "rules/board/api/records/board_state.h"
#include "rules/board/tile.h"

namespace Lexaro {

std::vector<LaidTile> FindLaidTiles(
    Rack rack, const Move& move, const BoardLayout& layout, const BoardState& state, GameLocale locale) {
    std::vector<LaidTile> laid;
    int square = move.y * layout.Width + move.x;
    // Returns the slot of a tile that can be used for the letter, or -1.
    auto findSlot = [&](uint8_t letter) {
        int blank = -1;
        for (int slot = 0; slot < int(rack.size()); ++slot) {
            // Slots taken for earlier letters are skipped, so a tile isn't used twice.
            if (!rack[slot] || std::ranges::find(laid, slot, &LaidTile::slot) != laid.end()) continue;
            // A real tile ends the search at once, while a blank is only remembered in case no
            // real one follows.
            if (!rack[slot]->IsBlank && rack[slot]->GetCharacterCode() == letter) return slot;
            if (rack[slot]->IsBlank && blank < 0) blank = slot;
        }
        return blank;
    };
    const auto letters = CharacterMappings::ToLetterIds(locale, move.word).value_or(std::vector<uint8_t>());
    for (uint8_t letter : letters) {
        // A letter that is already on the board takes no tile, but the word still moves on to the
        // next square.
        if (!state.HasTileOnIndex(square)) {
            int slot = findSlot(letter);
            if (slot < 0) {
                throw InvalidOperation(
                    Concat("DAWG word selection failure, an invalid word letter should be impossible ",
                        EnumName(locale)));
            }
            const uint8_t blankFlag = rack[slot]->IsBlank ? Tile::BLANK_TILE_FLAG : 0;
            laid.push_back({slot, square, uint8_t(letter | blankFlag)});
        }
        // Squares are numbered row by row, so going down one row adds the width of the board: with
        // 15 columns, 112 is followed by 127.
        square += move.isVertical ? layout.Width : 1;
    }
    return laid;
}

std::vector<Ref<Tile>> MoveToPlayedTiles(
    Rack rack, const Move& move, const BoardLayout& layout, const BoardState& state, GameLocale locale) {
    std::vector<Ref<Tile>> tiles;
    for (auto& laid : FindLaidTiles(rack, move, layout, state, locale)) {
        // The change of letter below applies to a copy, so a blank on the rack stays blank.
        auto tile = Make<Tile>(*rack[laid.slot]);
        tile->ChangeLetter(laid.flags, locale);
        tile->BoardIndex = laid.square;
        tiles.push_back(tile);
    }
    return tiles;
}

}

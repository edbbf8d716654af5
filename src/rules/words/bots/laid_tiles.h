// Finds out which tiles of a rack a move takes.
#pragma once
#include "rules/words/dawg_board_scanner.h"

namespace Lexaro {

struct LaidTile {
    int slot;       // in the rack
    int square;     // on the board
    uint8_t flags;  // the tile's flag byte on the board, as in Tile
};

// The tiles that a move takes, in the order of the word. A blank is used only if no other tile has the
// letter. Throws InvalidOperation if the rack lacks a letter.
std::vector<LaidTile> FindLaidTiles(
    Rack rack, const Move& move, const BoardLayout& layout, const BoardState& state, GameLocale locale);

// Copies of these tiles, with their squares and letters. The rack isn't changed.
std::vector<Ref<Tile>> MoveToPlayedTiles(
    Rack rack, const Move& move, const BoardLayout& layout, const BoardState& state, GameLocale locale);

}

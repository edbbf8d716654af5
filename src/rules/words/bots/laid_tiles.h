// Which tiles of a rack a move takes.
#pragma once
#include "rules/words/dawg_board_scanner.h"

namespace Lexaro {

struct LaidTile {
    int slot;       // in the rack
    int square;     // on the board
    uint8_t flags;  // as it lies there: the letter's id, and 0x80 for a blank
};

// In the order of the word. A blank is taken only for a letter that no other tile has. Throws InvalidOperation when the
// rack lacks a letter.
std::vector<LaidTile> TakeFromRack(
    Rack rack, const Move& move, const BoardLayout& layout, const BoardState& state, GameLocale locale);

// Copies of them on their squares; the rack stays as it is.
std::vector<Ref<Tile>> MoveToPlayedTiles(
    Rack rack, const Move& move, const BoardLayout& layout, const BoardState& state, GameLocale locale);

}

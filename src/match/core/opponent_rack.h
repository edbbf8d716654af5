// The opponent's tiles as the header shows them: from behind, and packed to the right.
#pragma once
#include "match/core/board_tiles.h"

namespace Lexaro {

class OpponentRack {
public:
    explicit OpponentRack(BoardTiles& tiles) : _tiles(tiles) {}

    void Resize(int count, TileAnimationType anim);  // `anim` is that of new ones
    void Swap(int count);
    // some turn into these and go to their squares; how many there were
    size_t Lay(const std::vector<Ref<Tile>>& played);
    void Reveal(const std::vector<Ref<Tile>>& letters);

private:
    BoardTiles::TileList BySlot() const;

    BoardTiles& _tiles;
};

}

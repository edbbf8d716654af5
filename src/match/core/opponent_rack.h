// The opponent's tiles in the header, with their letters hidden. They are lined up at the right.
#pragma once
#include "match/core/board_tiles.h"

namespace Lexaro {

class OpponentRack {
public:
    explicit OpponentRack(BoardTiles& tiles) : _tiles(tiles) {}

    void Resize(int count, TileAnimationType anim);  // `anim`: how new tiles appear
    void AnimateSwap(int count);
    // Turns tiles of the rack into the played ones, which go to their squares. Returns the number of tiles.
    size_t LayTiles(const std::vector<Ref<Tile>>& played);
    void Reveal(const std::vector<Ref<Tile>>& letters);  // after the match

private:
    BoardTiles::TileList TilesBySlot() const;

    BoardTiles& _tiles;
};

}

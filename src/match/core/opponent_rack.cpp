/*
 * Shows the opponent's rack as tiles of the UI layer in the shared BoardTiles, and keeps no list
 * of its own. Each method fetches the tiles anew through TilesBySlot, so it sees what earlier
 * calls have added, removed or moved to the board.
 */
#include "match/core/opponent_rack.h"

#include "platform/foundation/random_choices.h"

namespace Lexaro {

using enum TileAnimationType;

BoardTiles::TileList OpponentRack::TilesBySlot() const {
    auto tiles = _tiles.GetTilesOfLayer(TileLayer::UI);
    std::ranges::sort(tiles, {}, [](auto& tile) { return tile->Index; });
    return tiles;
}

void OpponentRack::Resize(int count, TileAnimationType anim) {
    // With 7 positions and a count of 5, first is 2 and the tiles fill slots 2 to 6. A count above
    // the number of positions is cut to it.
    const int first = BoardTiles::RackPositions - std::min(count, BoardTiles::RackPositions);
    int slot = BoardTiles::RackPositions;
    auto tiles = TilesBySlot();
    // Going from the right, tiles keep their order as they close gaps. Those left over once first
    // is reached are the leftmost, and are removed.
    for (auto& tile : std::views::reverse(tiles)) {
        if (slot == first) {
            _tiles.Tiles.RemoveAll([&](auto& other) { return other == tile; });
            continue;
        }
        --slot;
        if (tile->Index != slot) {
            tile->MoveInternal(slot, TileLayer::UI, UI_MOVE_TO_RIGHT, true);
        } else {
            tile->SetAnimationState(UI_SNAP, true);
        }
    }
    while (slot > first) {
        --slot;
        auto tile = Make<TileModel>(_tiles, nullptr, TileLayer::UI, slot);
        tile->SetAnimationState(anim, false);
        _tiles.Tiles.Add(tile);
    }
}

void OpponentRack::AnimateSwap(int count) {
    auto tiles = SimpleShuffle(TilesBySlot());
    for (int i = 0; i < count && i < int(tiles.size()); ++i) {
        tiles[i]->SetAnimationState(UI_SWAP, true, float(i + 1) * 0.1f);
    }
}

size_t OpponentRack::LayTiles(const std::vector<Ref<Tile>>& played) {
    // Shuffled, so that the played tiles leave from random slots.
    auto tiles = SimpleShuffle(TilesBySlot());
    for (size_t i = 0; i < tiles.size(); ++i) {
        auto& tile = *tiles[i];
        if (i >= played.size()) {
            tile.SetAnimationState(UI_FLIP_DEACTIVE, true);
            continue;
        }
        // Read before Bind, which puts the tile on another layer and may change its index.
        int slot = tile.Index;
        tile.Bind(played[i], TileLayer::BOARD);
        tile.UndoIndex = slot;  // where its flight begins
        tile.SetContent(tile.Content);
        tile.SetAnimationState(UI_FLIP, true, float(i + 1));
    }
    return std::min(tiles.size(), played.size());
}

void OpponentRack::Reveal(const std::vector<Ref<Tile>>& letters) {
    auto tiles = TilesBySlot();
    for (size_t i = 0; i < tiles.size() && i < letters.size(); ++i) {
        auto& tile = *tiles[i];
        // Skips tiles that are already revealed, so a second call doesn't animate them again.
        if (tile.AnimateState == VIEW_BOARD) continue;
        tile.Bind(letters[i], TileLayer::UI, tile.Index);
        tile.SetContent(tile.Content);
        tile.SetAnimationState(VIEW_BOARD, true);
    }
}

}

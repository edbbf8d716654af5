// Shows a word on the board with ghosts of the player's rack tiles. Letters that aren't on the rack are left
// out.
#pragma once
#include "base/unicode.h"
#include "match/core/board_model.h"

namespace Lexaro {

inline void CreateGhostTiles(
    BoardModel& board, const std::vector<Text>& word, int startIndex, bool isVertical) {
    const auto rack = board.Tiles.GetRackTiles();
    for (int i = 0; i < int(word.size()); ++i) {
        const auto own =
            std::ranges::find(rack, ToLower(word[size_t(i)]), [](auto& tile) { return tile->Content; });
        if (own == rack.end()) continue;
        auto ghost = Make<TileModel>(board.Tiles, Make<Tile>(*(*own)->Data), TileLayer::GHOST,
            startIndex + i * (isVertical ? board.Squares.Width : 1));
        ghost->SetAnimationState(TileAnimationType::BOARD_GHOST, false, float(i));
        board.Tiles.Tiles.Add(ghost);
    }
}

}

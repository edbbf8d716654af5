// What the player does with tiles, as actions for the rules; and what analytics hear of them.
#pragma once
#include "match/core/board_tiles.h"

namespace Lexaro {

struct ActionBase;
struct GameDetailDto;
struct PlayTilesAction;
struct SwapTilesAction;
struct SwapTilesBaseBoostAction;
struct TilePlacement;
struct TransferTile;

namespace GameActionsController {

// each with the place where it is
std::vector<Ref<TransferTile>> ToTransfer(const BoardTiles::TileList& tiles);

// Golden tiles and special blanks among the tiles are used up.
Ref<PlayTilesAction> CreatePlayTilesAction(const BoardTiles::TileList& tiles);
Ref<SwapTilesAction> CreateSwapTilesAction(const BoardTiles::TileList& tiles);
void SetSwappedTiles(SwapTilesBaseBoostAction& boost, const BoardTiles::TileList& tiles);

// No fault in these costs the player a turn.
void PublishPosted(const GameDetailDto& game, const std::vector<Ref<ActionBase>>& actions);
void PublishInvalidWords(
    const GameDetailDto& game, const PlayTilesAction& play, const TilePlacement& placement);

}

}

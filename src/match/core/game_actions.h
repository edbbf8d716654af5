// Turns what the player does with tiles into actions for the rules, and reports actions to analytics.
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

// Each tile keeps the index of its square or slot.
std::vector<Ref<TransferTile>> ToTransferTiles(const BoardTiles::TileList& tiles);

// Each action also says which golden tiles and special blanks are used up.
Ref<PlayTilesAction> CreatePlayTilesAction(const BoardTiles::TileList& tiles);
Ref<SwapTilesAction> CreateSwapTilesAction(const BoardTiles::TileList& tiles);
void SetSwappedTiles(SwapTilesBaseBoostAction& boost, const BoardTiles::TileList& tiles);

// If these fail, the error is only logged, so that analytics never cost the player a turn.
void PublishPostedActions(const GameDetailDto& game, const std::vector<Ref<ActionBase>>& actions);
void PublishInvalidWords(
    const GameDetailDto& game, const PlayTilesAction& play, const TilePlacement& placement);

}

}

/*
 * Tells the engine which data types and parts the view of the board consists of, and has the
 * manifest service initialized at the PROFILE stage of the start. Both are bundled in one Feature
 * object.
 */
#include "match/board/view/register.h"

#include "engine/parts.h"
#include "match/board/tiles/manifest_service.h"
#include "match/board/tiles/tile_animator.h"
#include "match/board/tiles/tile_config.h"
#include "match/board/tiles/tile_effects.h"
#include "match/board/tiles/tile_touch.h"
#include "match/board/tiles/tile_vm.h"
#include "match/board/view/board_gestures.h"
#include "match/board/view/board_vm.h"
#include "match/board/view/drop_targets.h"
#include "match/board/view/match_place.h"
#include "match/board/view/motion.h"
#include "match/board/view/square_vm.h"
#include "match/board/view/stamp.h"
#include "match/board/view/typing_cursor.h"

namespace Lexaro {

static void RegisterBoardView() {
    Assets::RegisterData<BoardSquareConfig>("BoardSquareConfig");
    Assets::RegisterData<BoardTileConfig>("BoardTileConfig");
    Assets::RegisterData<GlobalTilesData>("GlobalTilesData");
    // The list covers squares and tiles alike, so a new part of either kind needs an entry here
    // and its header above.
    REGISTER_PARTS(BoardCamera, BoardGestures, BoardTileConfigBinder, BoardTileFXLoader, BoardTileFXVM,
        Foreground, GridLayout3D, LexaroBoardVM, MatchPlace, SquareVM, StampImage, TileAnimator,
        TileDropTarget, TileTouch, TileVM, TypingCursor);
}

// The extern declaration in the header lets other files link to this object; a const at namespace
// scope is otherwise local to its file.
const Feature BoardViewFeature{
    .parts = RegisterBoardView,
    .start = {{StartStage::PROFILE, Initialize<LexaroManifestService>}},
};

}

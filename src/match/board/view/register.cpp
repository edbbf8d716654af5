#include "match/board/view/register.h"

#include "engine/parts.h"
#include "match/board/tiles/tile_animator.h"
#include "match/board/tiles/tile_config.h"
#include "match/board/tiles/tile_effects.h"
#include "match/board/tiles/tile_touch.h"
#include "match/board/tiles/tile_vm.h"
#include "match/board/tiles/word_builder_vm.h"
#include "match/board/view/board_gestures.h"
#include "match/board/view/board_vm.h"
#include "match/board/view/drop_targets.h"
#include "match/board/view/motion.h"
#include "match/board/view/square_vm.h"
#include "match/board/view/stamp.h"

namespace Lexaro {

void RegisterBoardView() {
    Assets::RegisterData<BoardSquareConfig>("BoardSquareConfig");
    Assets::RegisterData<BoardTileConfig>("BoardTileConfig");
    Assets::RegisterData<GlobalTilesData>("GlobalTilesData");
    Parts::Register<BoardCamera>("BoardCamera");
    Parts::Register<BoardGestures>("BoardGestures");
    Parts::Register<BoardTileConfigBinder>("BoardTileConfigBinder");
    Parts::Register<BoardTileFXLoader>("BoardTileFXLoader");
    Parts::Register<BoardTileFXVM>("BoardTileFXVM");
    Parts::Register<Foreground>("Foreground");
    Parts::Register<GridLayout3D>("GridLayout3D");
    Parts::Register<LexaroBoardVM>("LexaroBoardVM");
    Parts::Register<SquareVM>("SquareVM");
    Parts::Register<StampImage>("StampImage");
    Parts::Register<TileAnimator>("TileAnimator");
    Parts::Register<TileDropTarget>("TileDropTarget");
    Parts::Register<TileTouch>("TileTouch");
    Parts::Register<TileVM>("TileVM");
    Parts::Register<WordBuilder3DVM>("WordBuilder3DVM");
}

}

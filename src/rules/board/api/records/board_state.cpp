/*
 * Numbers the fields of the tiles on a board, with TileStates ahead of the flags that depend on
 * it.
 */
#include "rules/board/api/records/board_state.h"

namespace Lexaro {

const RecordType BoardState::record = RecordType::Of<BoardState>("BoardState", {
    {1, "TileStates", &BoardState::TileStates},
    {2, "TileFlags", Computed<&BoardState::TileFlags, &BoardState::SetTileFlags>(), WriteEmpty},
    {3, "ScoreOverrides", &BoardState::ScoreOverrides},
});

}

/*
 * Numbers the fields of a board and of its extras for sending and saving.
 */
#include "rules/board/api/records/board_layout.h"

#include "rules/board/api/records/tile_bag_state.h"

namespace Lexaro {

RECORD(BoardExtraFeatures, Board = 1, FloatingMultipliers = 2, ChangingMultipliers = 3);

// Squares isn't listed, because SetSquareFlags creates it from fields 3 and 4. The states come
// first, since it needs them.
const RecordType BoardLayout::record = RecordType::Of<BoardLayout>("BoardLayout", {
    {1, "Width", &BoardLayout::Width},
    {2, "Height", &BoardLayout::Height},
    {3, "SquareStates", Computed<&BoardLayout::SquareStates, &BoardLayout::SetSquareStates>()},
    {4, "SquareFlags", Computed<&BoardLayout::SquareFlags, &BoardLayout::SetSquareFlags>(), WriteEmpty},
    {5, "TileBagState", &BoardLayout::TileBagState},
    {6, "Extra", &BoardLayout::Extra},
    {7, "BingoDisabled", &BoardLayout::BingoDisabled},
});

}

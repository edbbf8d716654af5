#include "rules/board/api/records/board_layout.h"

#include "rules/board/api/records/tile_bag_state.h"

namespace Lexaro {

const RecordType BoardExtraFeatures::record = RecordType::Of<BoardExtraFeatures>("BoardExtraFeatures", nullptr, {
    {1, "Board", &BoardExtraFeatures::Board},
    {2, "FloatingMultipliers", &BoardExtraFeatures::FloatingMultipliers},
    {3, "ChangingMultipliers", &BoardExtraFeatures::ChangingMultipliers},
});

const RecordType BoardLayout::record = RecordType::Of<BoardLayout>("BoardLayout", nullptr, {
    {1, "Width", &BoardLayout::Width},
    {2, "Height", &BoardLayout::Height},
    {3, "SquareStates", Computed<&BoardLayout::SquareStates, &BoardLayout::SetSquareStates>()},
    {4, "SquareFlags", Computed<&BoardLayout::SquareFlags, &BoardLayout::SetSquareFlags>(), WriteEmpty},
    {5, "TileBagState", &BoardLayout::TileBagState},
    {6, "Extra", &BoardLayout::Extra},
    {7, "BingoDisabled", &BoardLayout::BingoDisabled},
});

}

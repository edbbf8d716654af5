/*
 * Numbers the fields of a tile bag, with Locale first because the tiles need it.
 */
#include "rules/board/api/records/tile_bag_state.h"

namespace Lexaro {

const RecordType TileBagState::record = RecordType::Of<TileBagState>("TileBagState", {
    {1, "Locale", &TileBagState::Locale},
    {2, "AvailableTiles", Computed<&TileBagState::AvailableTiles, &TileBagState::SetAvailableTiles>(), WriteEmpty},
});

}

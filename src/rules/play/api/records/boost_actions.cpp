/*
 * Describes the boost actions to the record system: the table of BoostUsageAction gives each
 * action a number, and the RECORD lines number the fields. BoostUsageAction lists no fields
 * itself, so the actions have to number the inherited BoostListing and BoostStorefrontContext
 * along with their own. A field that isn't listed, such as CachedMoves, is neither stored nor
 * sent.
 */
#include "rules/play/api/records/boost_actions.h"

#include "rules/board/api/records/board.h"
#include "rules/play/api/records/coaching_actions.h"
#include "rules/play/api/records/puzzle_boost_actions.h"

namespace Lexaro {

// The entries are addresses because these records are defined further down or in other files and
// may not be constructed yet when this table is. A new action needs a number that isn't taken; the
// first one after QuickWordV3Action is 325.
const RecordType BoostUsageAction::record = RecordType::Of<BoostUsageAction>("BoostUsageAction", {}, {
    {300, &SwapTilesBoostAction::record},
    {301, &RaradidRespinBoostAction::record},
    {302, &RaradidUpgradeBoostAction::record},
    {303, &RaradidHintBoostAction::record},
    {304, &VadiRiveHintBoostAction::record},
    {305, &VadiRiveUpgradeBoostAction::record},
    {306, &VadiRiveVortexBoostAction::record},
    {307, &WordRadarAction::record},
    {308, &WordHintAction::record},
    {309, &QuickWordAction::record},
    {310, &ScholarBoostAction::record},
    {311, &DailyPuzzleHintBoostAction::record},
    {312, &SwapBoardAction::record},
    {313, &ShowdownGilderAction::record},
    {314, &ShowdownQuickWordAction::record},
    {315, &ShowdownVortexAction::record},
    {316, &VadiRiveerRadarAction::record},
    {317, &BlankTileBoostAction::record},
    {318, &WordSpyAction::record},
    {319, &QuickWordV2Action::record},
    {320, &EducationQuickWordBoostAction::record},
    {321, &EducationWordSpyBoostAction::record},
    {322, &SwapTilesV2BoostAction::record},
    {323, &EducationUndoBoostAction::record},
    {324, &QuickWordV3Action::record},
});

RECORD(ScholarBoostAction, BoostListing = 201, BoostStorefrontContext = 202);
// SwapTilesBaseBoostAction has no record of its own, so its fields are listed both here and in
// SwapTilesV2BoostAction, with the same numbers.
RECORD(SwapTilesBoostAction, Tiles = 201, BoostListing = 202, BoostStorefrontContext = 203, IsFullRackSwap = 204, IsPreGame = 205,
    TilesPlayed = 206, TilesReceived = 207);
RECORD(SwapTilesV2BoostAction, Tiles = 201, BoostListing = 202, BoostStorefrontContext = 203, IsFullRackSwap = 204,
    IsPreGame = 205, TilesPlayed = 206, TilesReceived = 207);
// The context is 201 here and the listing 202, the reverse of QuickWordAction, so don't assume one
// order for all boosts.
RECORD(BlankTileBoostAction, BoostStorefrontContext = 201, BoostListing = 202, Tile = 203);
RECORD(QuickWordAction, BoostListing = 201, BoostStorefrontContext = 202, Tiles = 203);
RECORD(QuickWordV2Action, BoostListing = 201, BoostStorefrontContext = 202);
RECORD(QuickWordV3Action, BoostListing = 201, BoostStorefrontContext = 202, Tiles = 203);
RECORD(SwapBoardAction, BoostListing = 201, BoostStorefrontContext = 202);
RECORD(VadiRiveerRadarAction, BoostStorefrontContext = 201, BoostListing = 202, AvailableTiles = 203, Turn = 204);
RECORD(WordHintAction, BoostListing = 201, BoostStorefrontContext = 202, HintTiles = 203);
RECORD(WordRadarAction, BoostListing = 201, BoostStorefrontContext = 202, RadarTiles = 203);
RECORD(WordSpyAction, BoostListing = 201, BoostStorefrontContext = 202);

}

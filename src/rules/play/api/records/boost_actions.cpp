#include "rules/play/api/records/boost_actions.h"

#include "rules/board/api/records/board.h"
#include "rules/play/api/records/coaching_actions.h"
#include "rules/play/api/records/puzzle_boost_actions.h"

namespace Lexaro {

const RecordType BoostUsageAction::record = RecordType::Of<BoostUsageAction>("BoostUsageAction", &ActionBase::record, {}, {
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

const RecordType ScholarBoostAction::record = RecordType::Of<ScholarBoostAction>("ScholarBoostAction", &BoostUsageAction::record, {
    {201, "BoostListing", &ScholarBoostAction::BoostListing},
    {202, "BoostStorefrontContext", &ScholarBoostAction::BoostStorefrontContext},
});

const RecordType SwapTilesBoostAction::record = RecordType::Of<SwapTilesBoostAction>("SwapTilesBoostAction", &BoostUsageAction::record, {
    {201, "Tiles", &SwapTilesBoostAction::Tiles},
    {202, "BoostListing", &SwapTilesBoostAction::BoostListing},
    {203, "BoostStorefrontContext", &SwapTilesBoostAction::BoostStorefrontContext},
    {204, "IsFullRackSwap", &SwapTilesBoostAction::IsFullRackSwap},
    {205, "IsPreGame", &SwapTilesBoostAction::IsPreGame},
    {206, "TilesPlayed", &SwapTilesBoostAction::TilesPlayed},
    {207, "TilesReceived", &SwapTilesBoostAction::TilesReceived},
});

const RecordType SwapTilesV2BoostAction::record = RecordType::Of<SwapTilesV2BoostAction>("SwapTilesV2BoostAction", &BoostUsageAction::record, {
    {201, "Tiles", &SwapTilesV2BoostAction::Tiles},
    {202, "BoostListing", &SwapTilesV2BoostAction::BoostListing},
    {203, "BoostStorefrontContext", &SwapTilesV2BoostAction::BoostStorefrontContext},
    {204, "IsFullRackSwap", &SwapTilesV2BoostAction::IsFullRackSwap},
    {205, "IsPreGame", &SwapTilesV2BoostAction::IsPreGame},
    {206, "TilesPlayed", &SwapTilesV2BoostAction::TilesPlayed},
    {207, "TilesReceived", &SwapTilesV2BoostAction::TilesReceived},
});

const RecordType BlankTileBoostAction::record = RecordType::Of<BlankTileBoostAction>("BlankTileBoostAction", &BoostUsageAction::record, {
    {201, "BoostStorefrontContext", &BlankTileBoostAction::BoostStorefrontContext},
    {202, "BoostListing", &BlankTileBoostAction::BoostListing},
    {203, "Tile", &BlankTileBoostAction::Tile},
});

const RecordType QuickWordAction::record = RecordType::Of<QuickWordAction>("QuickWordAction", &BoostUsageAction::record, {
    {201, "BoostListing", &QuickWordAction::BoostListing},
    {202, "BoostStorefrontContext", &QuickWordAction::BoostStorefrontContext},
    {203, "Tiles", &QuickWordAction::Tiles},
});

const RecordType QuickWordV2Action::record = RecordType::Of<QuickWordV2Action>("QuickWordV2Action", &BoostUsageAction::record, {
    {201, "BoostListing", &QuickWordV2Action::BoostListing},
    {202, "BoostStorefrontContext", &QuickWordV2Action::BoostStorefrontContext},
});

const RecordType QuickWordV3Action::record = RecordType::Of<QuickWordV3Action>("QuickWordV3Action", &BoostUsageAction::record, {
    {201, "BoostListing", &QuickWordV3Action::BoostListing},
    {202, "BoostStorefrontContext", &QuickWordV3Action::BoostStorefrontContext},
    {203, "Tiles", &QuickWordV3Action::Tiles},
});

const RecordType SwapBoardAction::record = RecordType::Of<SwapBoardAction>("SwapBoardAction", &BoostUsageAction::record, {
    {201, "BoostListing", &SwapBoardAction::BoostListing},
    {202, "BoostStorefrontContext", &SwapBoardAction::BoostStorefrontContext},
});

const RecordType VadiRiveerRadarAction::record = RecordType::Of<VadiRiveerRadarAction>("VadiRiveerRadarAction", &BoostUsageAction::record, {
    {201, "BoostStorefrontContext", &VadiRiveerRadarAction::BoostStorefrontContext},
    {202, "BoostListing", &VadiRiveerRadarAction::BoostListing},
    {203, "AvailableTiles", &VadiRiveerRadarAction::AvailableTiles},
    {204, "Turn", &VadiRiveerRadarAction::Turn},
});

const RecordType WordHintAction::record = RecordType::Of<WordHintAction>("WordHintAction", &BoostUsageAction::record, {
    {201, "BoostListing", &WordHintAction::BoostListing},
    {202, "BoostStorefrontContext", &WordHintAction::BoostStorefrontContext},
    {203, "HintTiles", &WordHintAction::HintTiles},
});

const RecordType WordRadarAction::record = RecordType::Of<WordRadarAction>("WordRadarAction", &BoostUsageAction::record, {
    {201, "BoostListing", &WordRadarAction::BoostListing},
    {202, "BoostStorefrontContext", &WordRadarAction::BoostStorefrontContext},
    {203, "RadarTiles", &WordRadarAction::RadarTiles},
});

const RecordType WordSpyAction::record = RecordType::Of<WordSpyAction>("WordSpyAction", &BoostUsageAction::record, {
    {201, "BoostListing", &WordSpyAction::BoostListing},
    {202, "BoostStorefrontContext", &WordSpyAction::BoostStorefrontContext},
});

}

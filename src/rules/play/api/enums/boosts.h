// Enumerations for boosts.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Lexaro {

// Gives boosts fixed numbers, with gaps between groups, and printable names;
// BoostUsageAction::BoostType() picks among them by record class. Numbering starts at 1, which
// leaves 0 free as that method's answer for a class it doesn't list.
enum class BoostType : int32_t {
    SwapTileBoost = 1,
    SwapAllTilesBoost = 2,
    WordRadarBoost = 3,
    WordHintBoost = 4,
    QuickWordBoost = 5,
    ScholarBoost = 6,
    VadiRiveerBoost = 7,
    BlankTileBoost = 8,
    WordSpyBoost = 9,
    RaradidRespin = 10,
    RaradidUpgrade = 11,
    RaradidHint = 12,
    VadiRiveVortex = 20,
    VadiRiveUpgrade = 21,
    VadiRiveHint = 22,
    DailyPuzzleHint = 30,
    SwapBoard = 40,
    ShowdownGilder = 50,
    ShowdownQuickWord = 51,
    ShowdownVortex = 52,
    // The V2 and V3 boosts have numbers of their own, so code that compares with QuickWordBoost
    // (5) or SwapTileBoost (1) doesn't match them.
    QuickWordV2Boost = 60,
    SwapTilesV2Boost = 61,
    QuickWordV3Boost = 62,
    EducationQuickWordBoost = 70,
    EducationWordSpyBoost = 71,
    EducationUndoBoost = 72,
};
ENUM_NAMES(BoostType, SwapTileBoost, SwapAllTilesBoost, WordRadarBoost, WordHintBoost, QuickWordBoost,
    ScholarBoost, VadiRiveerBoost, BlankTileBoost, WordSpyBoost, RaradidRespin, RaradidUpgrade, RaradidHint,
    VadiRiveVortex, VadiRiveUpgrade, VadiRiveHint, DailyPuzzleHint, SwapBoard, ShowdownGilder,
    ShowdownQuickWord, ShowdownVortex, QuickWordV2Boost, SwapTilesV2Boost, QuickWordV3Boost,
    EducationQuickWordBoost, EducationWordSpyBoost, EducationUndoBoost)

enum class HintsType : int32_t { FULL = 0, BANNER = 1, TOOLTIP = 2 };
// The names are listed separately from the values and must be kept in step with them.
ENUM_NAMES(HintsType, FULL, BANNER, TOOLTIP)

}

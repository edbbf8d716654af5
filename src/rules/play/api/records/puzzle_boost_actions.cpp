#include "rules/play/api/records/puzzle_boost_actions.h"

#include "rules/modes/api/records/daily_puzzle.h"

namespace Lexaro {

const RecordType DailyPuzzleHintBoostAction::record = RecordType::Of<DailyPuzzleHintBoostAction>("DailyPuzzleHintBoostAction", &BoostUsageAction::record, {
    {201, "BoostStorefrontContext", &DailyPuzzleHintBoostAction::BoostStorefrontContext},
    {202, "BoostListing", &DailyPuzzleHintBoostAction::BoostListing},
    {203, "Price", &DailyPuzzleHintBoostAction::Price},
    {204, "IsFreebie", &DailyPuzzleHintBoostAction::IsFreebie},
    {205, "IsPriceOverridden", &DailyPuzzleHintBoostAction::IsPriceOverridden},
});

const RecordType ShowdownGilderAction::record = RecordType::Of<ShowdownGilderAction>("ShowdownGilderAction", &BoostUsageAction::record, {
    {201, "BoostListing", &ShowdownGilderAction::BoostListing},
    {202, "BoostStorefrontContext", &ShowdownGilderAction::BoostStorefrontContext},
});

const RecordType ShowdownQuickWordAction::record = RecordType::Of<ShowdownQuickWordAction>("ShowdownQuickWordAction", &BoostUsageAction::record, {
    {201, "BoostListing", &ShowdownQuickWordAction::BoostListing},
    {202, "BoostStorefrontContext", &ShowdownQuickWordAction::BoostStorefrontContext},
});

const RecordType ShowdownVortexAction::record = RecordType::Of<ShowdownVortexAction>("ShowdownVortexAction", &BoostUsageAction::record, {
    {201, "BoostListing", &ShowdownVortexAction::BoostListing},
    {202, "BoostStorefrontContext", &ShowdownVortexAction::BoostStorefrontContext},
});

const RecordType RaradidHintBoostAction::record = RecordType::Of<RaradidHintBoostAction>("RaradidHintBoostAction", &BoostUsageAction::record, {
    {201, "BoostStorefrontContext", &RaradidHintBoostAction::BoostStorefrontContext},
    {202, "BoostListing", &RaradidHintBoostAction::BoostListing},
});

const RecordType RaradidRespinBoostAction::record = RecordType::Of<RaradidRespinBoostAction>("RaradidRespinBoostAction", &BoostUsageAction::record, {
    {201, "BoostStorefrontContext", &RaradidRespinBoostAction::BoostStorefrontContext},
    {202, "BoostListing", &RaradidRespinBoostAction::BoostListing},
});

const RecordType RaradidUpgradeBoostAction::record = RecordType::Of<RaradidUpgradeBoostAction>("RaradidUpgradeBoostAction", &BoostUsageAction::record, {
    {201, "BoostStorefrontContext", &RaradidUpgradeBoostAction::BoostStorefrontContext},
    {202, "BoostListing", &RaradidUpgradeBoostAction::BoostListing},
});

const RecordType VadiRiveHintBoostAction::record = RecordType::Of<VadiRiveHintBoostAction>("VadiRiveHintBoostAction", &BoostUsageAction::record, {
    {201, "BoostStorefrontContext", &VadiRiveHintBoostAction::BoostStorefrontContext},
    {202, "BoostListing", &VadiRiveHintBoostAction::BoostListing},
});

const RecordType VadiRiveUpgradeBoostAction::record = RecordType::Of<VadiRiveUpgradeBoostAction>("VadiRiveUpgradeBoostAction", &BoostUsageAction::record, {
    {201, "BoostStorefrontContext", &VadiRiveUpgradeBoostAction::BoostStorefrontContext},
    {202, "BoostListing", &VadiRiveUpgradeBoostAction::BoostListing},
});

const RecordType VadiRiveVortexBoostAction::record = RecordType::Of<VadiRiveVortexBoostAction>("VadiRiveVortexBoostAction", &BoostUsageAction::record, {
    {201, "BoostStorefrontContext", &VadiRiveVortexBoostAction::BoostStorefrontContext},
    {202, "BoostListing", &VadiRiveVortexBoostAction::BoostListing},
});

}

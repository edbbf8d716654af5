/*
 * Registers the field tables of the boost actions for word puzzles, which mostly number two fields
 * that they inherit from BoostUsageAction.
 */
#include "rules/play/api/records/puzzle_boost_actions.h"

#include "rules/modes/api/records/daily_puzzle.h"

namespace Lexaro {

RECORD(DailyPuzzleHintBoostAction, BoostStorefrontContext = 201, BoostListing = 202, Price = 203, IsFreebie = 204,
    IsPriceOverridden = 205);
// In the three showdown actions BoostListing is 201 and BoostStorefrontContext is 202. The other
// actions here have them the other way round, so a row copied from one group to the other would
// swap the two texts.
RECORD(ShowdownGilderAction, BoostListing = 201, BoostStorefrontContext = 202);
RECORD(ShowdownQuickWordAction, BoostListing = 201, BoostStorefrontContext = 202);
RECORD(ShowdownVortexAction, BoostListing = 201, BoostStorefrontContext = 202);
RECORD(RaradidHintBoostAction, BoostStorefrontContext = 201, BoostListing = 202);
RECORD(RaradidRespinBoostAction, BoostStorefrontContext = 201, BoostListing = 202);
RECORD(RaradidUpgradeBoostAction, BoostStorefrontContext = 201, BoostListing = 202);
RECORD(VadiRiveHintBoostAction, BoostStorefrontContext = 201, BoostListing = 202);
RECORD(VadiRiveUpgradeBoostAction, BoostStorefrontContext = 201, BoostListing = 202);
RECORD(VadiRiveVortexBoostAction, BoostStorefrontContext = 201, BoostListing = 202);

}

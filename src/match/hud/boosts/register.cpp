/*
 * Registers the view parts of the boosters and offers that registration as a feature.
 */
#include "match/hud/boosts/register.h"

#include "engine/parts.h"
#include "match/hud/boosts/board_boost_module.h"
#include "match/hud/boosts/boost_bar.h"
#include "match/hud/boosts/scholar.h"

namespace Lexaro {

static void RegisterBoosts() {
    REGISTER_PARTS(BoostBarVM, LexaroBoostVM, LexaroScholarVM, WordSpyVM, WordSpySelectionVM,
        QuickWordWheelVM, QuickWordWheelSliceVM, BlankTileConverterVM);
}

// The header's extern declaration makes this constant visible elsewhere; a namespace-level const
// is otherwise local to its file.
const Feature BoostsFeature{.parts = RegisterBoosts};

}

/*
 * Bundles the registration of the boosts' parts into a feature constant.
 */
#include "match/aids/boosts/register.h"

#include "engine/parts.h"
#include "match/aids/boosts/board_boost_module.h"
#include "match/aids/boosts/boost_bar.h"
#include "match/aids/boosts/scholar.h"

namespace Lexaro {

static void RegisterBoosts() {
    REGISTER_PARTS(BoostBarVM, LexaroBoostVM, LexaroScholarVM, WordSpyVM, WordSpySelectionVM, QuickWordWheelVM,
        QuickWordWheelSliceVM, BlankTileConverterVM);
}

// This stores only the function's address; the parts are registered when it is called.
const Feature BoostsFeature{.parts = RegisterBoosts};

}

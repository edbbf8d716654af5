#include "match/aids/boosts/register.h"

#include "engine/parts.h"
#include "match/aids/boosts/board_boost_module.h"
#include "match/aids/boosts/boost_bar.h"
#include "match/aids/boosts/scholar.h"

namespace Lexaro {

void RegisterBoosts() {
    Parts::Register<BoostBarVM>("BoostBarVM");
    Parts::Register<LexaroBoostVM>("LexaroBoostVM");
    Parts::Register<LexaroScholarVM>("LexaroScholarVM");
    Parts::Register<WordSpyVM>("WordSpyVM");
    Parts::Register<WordSpySelectionVM>("WordSpySelectionVM");
    Parts::Register<QuickWordWheelVM>("QuickWordWheelVM");
    Parts::Register<QuickWordWheelSliceVM>("QuickWordWheelSliceVM");
    Parts::Register<BlankTileConverterVM>("BlankTileConverterVM");
}

}

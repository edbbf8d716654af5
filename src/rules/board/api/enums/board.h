// What game modes can add to the squares of a board.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Lexaro {

enum class BoardSquareExtraFeatures : int32_t {
    None = 0,
    BlockedRight = 2,
    BlockedDown = 4,
    SpecialFeature = 8
};
ENUM_NAMES(BoardSquareExtraFeatures, None, BlockedRight, BlockedDown, SpecialFeature)

// Double or triple letter, double or triple word.
enum class BoardSquareMultiplier : int32_t {
    None = 0,
    DL = 1,
    TL = 2,
    DW = 3,
    TW = 4,
};
ENUM_NAMES(BoardSquareMultiplier, None, DL, TL, DW, TW)

}

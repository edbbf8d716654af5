// The kinds of squares on the boards of adventures.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Lexaro {

// The numbers are set by hand and run from 0 to 17 without a gap. ENUM_NAMES below repeats the
// members in a separate list, so a new kind of square belongs in both places.
enum class AdventuresTileType : int32_t {
    NONE = 0,
    SELECT = 1,
    DISABLED_SQR = 2,
    ALWAYS_EMPTY = 3,
    START_POINT = 4,
    DL = 5,
    TL = 6,
    DW = 7,
    TW = 8,
    ANCHOR_POINT = 9,
    FINISH_LINE = 10,
    SHUFFLE = 11,
    WINGS = 12,
    WALL = 13,
    GIFT = 14,
    TEMP_RACK = 15,
    PERM_RACK = 16,
    BONUS = 17,
};
ENUM_NAMES(AdventuresTileType, NONE, SELECT, DISABLED_SQR, ALWAYS_EMPTY, START_POINT, DL, TL, DW, TW,
    ANCHOR_POINT, FINISH_LINE, SHUFFLE, WINGS, WALL, GIFT, TEMP_RACK, PERM_RACK, BONUS)

}

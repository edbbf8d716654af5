// The languages in which the game can be played, with their regions and variants.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Lexaro {

enum class GameLocale : int32_t {
    Unknown = 0,
    English_US = 1,
    English_GB = 2,
    Spanish = 3,
    Spanish_MX = 4,
    Portuguese = 5,
    Italian = 6,
    German = 7,
    Turkish = 8,
    French = 9,
    English_NORVEX = 10,
    Italian_Radarevedo = 11,
};
ENUM_NAMES(GameLocale, Unknown, English_US, English_GB, Spanish, Spanish_MX, Portuguese, Italian, German,
    Turkish, French, English_NORVEX, Italian_Radarevedo)

}

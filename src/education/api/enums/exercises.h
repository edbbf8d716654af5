// How difficult the tasks of weekly exercises are.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Lexaro {

enum class ChallengeTier : int32_t {
    UNKNOWN = 0,
    NOVICE = 1,
    INTERMEDIATE = 2,
    ADVANCED = 3,
    MASTER = 4,
    FTUE = 5,
};
ENUM_NAMES(ChallengeTier, UNKNOWN, NOVICE, INTERMEDIATE, ADVANCED, MASTER, FTUE)

}

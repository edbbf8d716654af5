// Enumerations for charms.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Lexaro {

// These are plain numbers, not flags: GAME_EXIT is 3, which doesn't mean TIME and GAME_ENTRY
// together.
enum class CharmConsumeType : int32_t {
    NONE = 0,
    TIME = 1,
    GAME_ENTRY = 2,
    GAME_EXIT = 3,
    TURN_EXIT = 4,
    USAGE = 5,
};
ENUM_NAMES(CharmConsumeType, NONE, TIME, GAME_ENTRY, GAME_EXIT, TURN_EXIT, USAGE)

enum class CharmEffect : int32_t { COMMODITY_BUFF = 0, COMMODITY_GRANT = 1, VANITY = 2 };
ENUM_NAMES(CharmEffect, COMMODITY_BUFF, COMMODITY_GRANT, VANITY)

enum class CharmFilterType : int32_t {
    // Zero is a real filter here, unlike NONE in CharmConsumeType, so a zeroed value filters by
    // game type.
    GAME_TYPE = 0,
    GAME_MODE = 1,
    COMMODITY_KEY = 2,
    COMMODITY_CATEGORY_KEY = 3
};
ENUM_NAMES(CharmFilterType, GAME_TYPE, GAME_MODE, COMMODITY_KEY, COMMODITY_CATEGORY_KEY)

enum class CharmRechargeType : int32_t { COOL_DOWN = 0, PURCHASED = 1 };
ENUM_NAMES(CharmRechargeType, COOL_DOWN, PURCHASED)

}

// Enumerations for the settings of game modes.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Lexaro {

enum class GamesResultType : int32_t { Win = 0, Lost = 1 };
// The list repeats the enumerators by hand, so a new one has to be added in both places.
ENUM_NAMES(GamesResultType, Win, Lost)

enum class RewardType : int32_t { Unknown = 0, ScoreMultiplier = 1, ScoreBonus = 2, CommodityGranted = 3 };
ENUM_NAMES(RewardType, Unknown, ScoreMultiplier, ScoreBonus, CommodityGranted)

}

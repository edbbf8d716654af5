// Enumerations for the ranks and prizes of tournaments.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Lexaro {

enum class TournamentRankType : int32_t { Absolute = 0, Percentile = 1 };
ENUM_NAMES(TournamentRankType, Absolute, Percentile)

enum class PrizeTierType : int32_t { Score = 0, CumulativeEarnings = 1 };
ENUM_NAMES(PrizeTierType, Score, CumulativeEarnings)

}

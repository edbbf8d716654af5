// The states and types of tournaments in game rooms.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Lexaro {

enum class LexaroTournamentStatus : int32_t { OPEN = 0, ACTIVE = 1, FINISHED = 2, CANCELLED = 3 };
ENUM_NAMES(LexaroTournamentStatus, OPEN, ACTIVE, FINISHED, CANCELLED)

enum class LexaroTournamentType : int32_t { UNKNOWN = 0, STANDARD = 1, SPECIAL = 2 };
ENUM_NAMES(LexaroTournamentType, UNKNOWN, STANDARD, SPECIAL)

}

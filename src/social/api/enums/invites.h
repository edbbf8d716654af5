// Occasions on which players can tell others of a success.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Lexaro {

// GENERIC stands last but is -1. An enumerator added after it without a number would get 0, the
// value of LEXARO_GAME_WIN, so give new ones explicit numbers.
enum class BragOpportunity : int32_t {
    LEXARO_GAME_WIN = 0,
    TOURNAMENT_GAME_END = 1,
    SIT_N_GO_GAME_END = 2,
    CHALLENGE_COMPLETE = 3,
    ACHIEVEMENT_COMPLETE = 4,
    TOURNAMENT_RESULTS = 5,
    LEVEL_UP = 6,
    GENERIC = -1,
};
ENUM_NAMES(BragOpportunity, LEXARO_GAME_WIN, TOURNAMENT_GAME_END, SIT_N_GO_GAME_END, CHALLENGE_COMPLETE,
    ACHIEVEMENT_COMPLETE, TOURNAMENT_RESULTS, LEVEL_UP, GENERIC)

}

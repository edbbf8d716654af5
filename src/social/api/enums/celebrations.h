// The kinds of phrases with which a minigame comments on what the player does.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Lexaro {

enum class PhraseType : int32_t {
    CELEBRATION = 0,
    INVALID = 1,
    DUPLICATE = 2,
    INACTIVE_PLAYER = 3,
    HINT_WHEN_WORD_IS_ALREADY_BEST = 4,
    CELEBRATION_WITH_BONUS = 5,
    NO_SUBMISSION = 6,
    IMPOSSIBLE_RACK = 7,
};
ENUM_NAMES(PhraseType, CELEBRATION, INVALID, DUPLICATE, INACTIVE_PLAYER, HINT_WHEN_WORD_IS_ALREADY_BEST,
    CELEBRATION_WITH_BONUS, NO_SUBMISSION, IMPOSSIBLE_RACK)

}

// Enumerations for the words in a player's statistics.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Lexaro {

enum class StatWordLetterSource : int32_t { UNKNOWN = 0, PLAYED = 1, REUSED = 2 };
ENUM_NAMES(StatWordLetterSource, UNKNOWN, PLAYED, REUSED)

enum class TileModifier : int32_t {
    NONE = 0,
    DOUBLE_LETTER = 10,
    DOUBLE_WORD = 12,
    START = 13,
    TRIPLE_LETTER = 18,
    TRIPLE_WORD = 20,
    MINIGAME = 32,
    DISABLED = -1,
};
ENUM_NAMES(
    TileModifier, NONE, DOUBLE_LETTER, DOUBLE_WORD, START, TRIPLE_LETTER, TRIPLE_WORD, MINIGAME, DISABLED)

}

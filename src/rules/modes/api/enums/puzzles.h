// Enumerations for word puzzles: premium tiles, and what became of a submitted word.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Lexaro {

enum class PremiumTileType : int32_t {
    NONE = 0,
    DOUBLE_LETTER = 1,
    DOUBLE_WORD = 2,
    TRIPLE_LETTER = 3,
    TRIPLE_WORD = 4,
    // Lies outside the range 0 to 4 of the other values, so code that indexes an array by type
    // must handle it first.
    DISABLED = -1,
};
ENUM_NAMES(PremiumTileType, NONE, DOUBLE_LETTER, DOUBLE_WORD, TRIPLE_LETTER, TRIPLE_WORD, DISABLED)

enum class SubmissionResult : int32_t {
    // Counting starts at 1, so a value-initialized result equals none of the enumerators.
    InvalidWord = 1,
    InvalidSize = 2,
    DuplicatedWord = 3,
    BonusWord = 4,
    RequiredWord = 5,
    RequiredPremiumWord = 6,
};
ENUM_NAMES(
    SubmissionResult, InvalidWord, InvalidSize, DuplicatedWord, BonusWord, RequiredWord, RequiredPremiumWord)

}

// What the squares of the board do, and which view draws them.
#pragma once
#include "base/enum_names.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

// What a square does for the tile on it.
enum class SquareModifier : int32_t {
    DEFAULT = 0,
    DOUBLE_LETTER = 1,
    TRIPLE_LETTER = 2,
    DOUBLE_WORD = 3,
    TRIPLE_WORD = 4,
    START = 5,
    GENERATOR = 6,
    GOLDEN_TILE = 7,
    FINISH_LINE = 8,
};
ENUM_NAMES(SquareModifier, DEFAULT, DOUBLE_LETTER, TRIPLE_LETTER, DOUBLE_WORD, TRIPLE_WORD, START, GENERATOR,
    GOLDEN_TILE, FINISH_LINE)

// The view that draws a square.
enum class SquareTemplate : int32_t {
    Default = 0,
    Premium = 1,
    Generator = 2,
    Flying = 3,
    GoldenTile = 4,
    AdventuresPremium = 5,
    AdventuresDefault = 6,
    RandomPremiumSquare = 7,
    FinishLine = 8,
    Invalid = 9,  // none chosen: the square's modifier and the mode decide
};
ENUM_NAMES(SquareTemplate, Default, Premium, Generator, Flying, GoldenTile, AdventuresPremium,
    AdventuresDefault, RandomPremiumSquare, FinishLine, Invalid)

}

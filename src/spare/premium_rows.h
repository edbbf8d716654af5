// Draws the premiums for a whole row of tiles. The row gets from `min` to `max` premiums, or fewer if the
// same tile is drawn twice.
#pragma once
#include "rules/modes/word_puzzle.h"

namespace Lexaro {

inline std::vector<PremiumTileType> NextPremiums(
    int count, int min, int max, IRandom& random, Callee<PremiumTileType()> next) {
    std::vector<PremiumTileType> row(size_t(count), PremiumTileType::NONE);
    for (int left = random.Next(min, max + 1); left > 0; --left) {
        const int tile = random.Next(0, count);
        row[size_t(tile)] = next();
    }
    return row;
}

}

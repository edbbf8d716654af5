// Creates a board from the square grid of an editor. Rows and columns at the edges are cut off if they are
// empty. The game's own boards are made by rules/board/board_design.h.
#pragma once
#include "rules/board/api/records/board_layout.h"
#include "rules/board/letter_sets.h"
#include "social/api/enums/statistics.h"

namespace Lexaro {

struct LexaroSquareConfig {
    bool isEnabled = false;
    int premiumType = 0;

    ::Lexaro::TileModifier ToTileModifier() const {
        return isEnabled ? ::Lexaro::TileModifier(premiumType) : ::Lexaro::TileModifier::DISABLED;
    }
};

namespace LexaroBoardLayoutCreator {
using Config = std::span<const LexaroSquareConfig>;

// These count the empty rows or columns on one side. If all `max` of them are empty, they return `max`.
int16_t TryShrinkFromLeft(Config config, int16_t max);
int16_t TryShrinkFromRight(Config config, int16_t max);
int16_t TryShrinkFromTop(Config config, int16_t max);
int16_t TryShrinkFromBottom(Config config, int16_t max);

// Throws if the grid isn't square, if it is empty, or if a square within the board is disabled.
Ref<BoardLayout> Create(Config config, ByteView bagBytes, const GameDefinition& gameDefinition);
}

}

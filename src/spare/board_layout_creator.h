// A board as an editor hands it over: a grid with as many rows as columns, of which the outer ones may be empty as a whole. They are
// cut off. What this game's boards are made of is rules/board/board_design.h.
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

// Empty rows or columns before the first that isn't; max when all are empty.
int16_t TryShrinkFromLeft(Config config, int16_t max);
int16_t TryShrinkFromRight(Config config, int16_t max);
int16_t TryShrinkFromTop(Config config, int16_t max);
int16_t TryShrinkFromBottom(Config config, int16_t max);

// Throws for a square that is missing within the board.
Ref<BoardLayout> Create(Config config, ByteView bagBytes, const GameDefinition& gameDefinition);
}

}

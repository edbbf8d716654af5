// What a mode changes on a board: squares out of play, borders that no word may cross, multipliers that come and go. A
// board without Extra answers "no" and 1.
#pragma once
#include "rules/board/api/records/board_layout.h"
#include "rules/board/move.h"

namespace Lexaro {

// These four need Extra, with an entry for every square in the list that they change.
void DisableSquareOnExtra(const BoardLayout& layout, int boardIndex);
// floating
void SetMultiplierOnExtra(const BoardLayout& layout, int boardIndex, BoardSquareMultiplier multiplier);
void SetChangingMultiplierOnExtra(
    const BoardLayout& layout, int boardIndex, BoardSquareMultiplier multiplier);
bool HasSquareFlag(const BoardLayout& layout, int boardIndex, BoardSquareExtraFeatures flag);

bool IsSquareDisabledOnExtra(const BoardLayout& layout, int boardIndex);  // closed on all four sides

int GetTileSquareMultiplierValue(BoardSquareMultiplier multiplier);
int GetWordSquareMultiplierValue(BoardSquareMultiplier multiplier);
// The larger of the floating and the changing one; on top of what the square itself multiplies.
int GetSpecialFeatureTileMultiplier(const BoardLayout& layout, int boardIndex);
int GetSpecialFeatureWordMultiplier(const BoardLayout& layout, int boardIndex);

struct FloatingMultiplierLocation {
    BoardSquareMultiplier Multiplier;
    int Index;
    int Row;
    int Column;
};
std::vector<FloatingMultiplierLocation> GetFloatingMultiplierLocations(const BoardLayout& layout);

// Whether a word of so many squares crosses a closed border. `column` and `row` are its first square.
bool CrossesDisabledConnection(const BoardLayout& layout, int column, int row, int length, bool isVertical);
bool CrossesDisabledConnection(const BoardLayout& layout, const Move& move, GameLocale locale);

// The most squares that the move shares with any of the others.
int GetMaxOverlapTiles(std::span<const Move> moves, const Move& move, GameLocale locale);

}

// What a game mode can add to a board: disabled squares, borders that no word may cross, and multipliers that
// appear or change during the game. All this is in BoardLayout::Extra.
#pragma once
#include "rules/board/api/records/board_layout.h"
#include "rules/board/move.h"

namespace Lexaro {

// The next four functions need Extra, and an entry for every square in the list that they use.

void DisableSquareOnExtra(const BoardLayout& layout, int boardIndex);
// Sets the floating multiplier, which appears during the game.
void SetMultiplierOnExtra(const BoardLayout& layout, int boardIndex, BoardSquareMultiplier multiplier);
// Sets the changing multiplier, which changes after each turn.
void SetChangingMultiplierOnExtra(
    const BoardLayout& layout, int boardIndex, BoardSquareMultiplier multiplier);
bool HasSquareFlag(const BoardLayout& layout, int boardIndex, BoardSquareExtraFeatures flag);

// Without Extra, the following functions return false, 1 or an empty list.

// Whether the square is closed on all four sides.
bool IsSquareDisabledOnExtra(const BoardLayout& layout, int boardIndex);

int GetTileSquareMultiplierValue(BoardSquareMultiplier multiplier);
int GetWordSquareMultiplierValue(BoardSquareMultiplier multiplier);
// The larger of the square's floating and changing multipliers. The square's own multiplier is applied, too.
int GetSpecialFeatureTileMultiplier(const BoardLayout& layout, int boardIndex);
int GetSpecialFeatureWordMultiplier(const BoardLayout& layout, int boardIndex);

struct FloatingMultiplierLocation {
    BoardSquareMultiplier Multiplier;
    int Index;
    int Row;
    int Column;
};
std::vector<FloatingMultiplierLocation> GetFloatingMultiplierLocations(const BoardLayout& layout);

// Whether a word that begins on this square crosses a closed border.
bool CrossesDisabledConnection(const BoardLayout& layout, int column, int row, int length, bool isVertical);
bool CrossesDisabledConnection(const BoardLayout& layout, const Move& move, GameLocale locale);

// The largest number of squares that `move` shares with one of the other moves.
int GetMaxOverlapTiles(std::span<const Move> moves, const Move& move, GameLocale locale);

}

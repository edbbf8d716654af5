// Finds every move that a rack allows on a board. The new tiles lie in one row or column and are part of one
// word there. If they also form crossing words, these must be valid, too. At least one new tile touches a
// tile on the board or covers a start square.
#pragma once
#include "rules/words/found_move.h"

namespace Lexaro {

// The letter numbers of the tiles on a rack, with Dawg::Blank for a blank. They are tried in this order.
using RackLetters = std::vector<int>;

// Most computer players choose their moves by the default scores, and adventures deal racks by them. For
// scores that players see, use ActualScores.
struct ScanOptions {
    // Whether blanks on the board score as their letters in crossing words.
    bool BlankTilesHasScore = true;
    // Whether a crossing word scores even if its tiles on the board are worth nothing.
    bool WordsOfBlanksHaveScore = false;
    // Leaves out moves that form an offensive crossing word. The main word of a move may still be offensive.
    bool AvoidsOffensiveCrossings = false;
};

// With these options, moves have the same scores as with PlaceTiles.
inline constexpr ScanOptions ActualScores{.BlankTilesHasScore = false, .WordsOfBlanksHaveScore = true};

// Passes all moves to `filter`. `tiles` has the flag byte of the tile on each square, or 0 for no tile.
void GenerateMoves(const Dawg& dawg, const BoardLayout& layout, std::span<const uint8_t> tiles,
    const RackLetters& rack, IDawgScannerMoveFilter& filter, ScanOptions options = {});

}

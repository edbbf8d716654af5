// Finds every move that a rack has on a board: tiles in one row or column that form a word along it, form only words across
// it, and touch a tile on the board or cover a start square.
#pragma once
#include "rules/words/found_move.h"

namespace Lexaro {

// The letters that can be laid, by number, a blank as Dawg::Blank. Their order is the order in which they are tried.
using RackLetters = std::vector<int>;

struct ScanOptions {
    bool BlankTilesHasScore = true;  // whether blanks on the board count their letter in words across a move
    bool WordsOfBlanksCount = false;  // whether a word across counts whose other tiles are worth nothing
};

// With these a move scores what PlaceTiles gives for it.
inline constexpr ScanOptions ScoresAsLaid{.BlankTilesHasScore = false, .WordsOfBlanksCount = true};

// `tiles` has the flag byte of each square's tile, 0 where there is none.
void GenerateMoves(const Dawg& dawg, const BoardLayout& layout, std::span<const uint8_t> tiles,
    const RackLetters& rack, IDawgScannerMoveFilter& solution, ScanOptions options = {});

}

// Finds the words that a person sees in a rack. Each word is listed only once, not for every place where it
// fits.
#pragma once
#include "rules/words/dawg_board_scanner.h"

namespace Lexaro {

// Returns each word once, at its best place. The best words come first. A place is worth its score plus the
// value of the tiles that stay on the rack. Words that need a blank are left out unless they are better
// than all words without one. Offensive words are left out, too. So are places with more than `maxPoints`
// points. If all places have more, those with the lowest score are used.
std::vector<Move> FindBestPlaces(const DawgFile& wordList, const BoardLayout& layout, const BoardState& state,
    Rack rack, int tilesInBag, double maxPoints = std::numeric_limits<double>::infinity());

}

// What a person sees in a rack and a board: words, not the many places where each fits.
#pragma once
#include "rules/words/dawg_board_scanner.h"

namespace Lexaro {

// Each word once, where it brings most: its points, and what the tiles that stay are worth in later turns. The best comes first;
// a blank is laid only by words that are better than all without it. None of them offends. Places that bring more than `most`
// points are overlooked, unless there are no others.
std::vector<Move> FindBestPlaces(const DawgFile& list, const BoardLayout& layout, const BoardState& state,
    Rack rack, int tilesInBag, double most = std::numeric_limits<double>::infinity());

}

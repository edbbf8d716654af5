// Computes which letters may still be drawn, from what a player can see.
#pragma once
#include "rules/board/api/records/board_state.h"
#include "rules/board/api/records/tile_bag_state.h"

namespace Lexaro {

class DrawProbability {
public:
    // Counts the letters that are neither on the board nor on the racks that the player sees. `bag` is the
    // full bag of a new game.
    DrawProbability(const TileBagState& bag, const BoardState& board, std::span<const Ref<Tile>> rack,
        std::span<const Ref<Tile>> opponentRack = {});

    const OrderedMap<Text, int>& Counts() const { return _counts; }  // by letter, a blank as " "
    int Total() const;
    // The probability that the next tile has this letter. 0 if the other racks may hold all tiles that are
    // left.
    float ProbabilityOf(const Text& letter) const;
    float VowelShare() const;  // 0 if no tiles are left
    void RemoveLetter(const Text& letter);  // for a tile that the player has seen

private:
    GameLocale _locale;
    OrderedMap<Text, int> _counts;
};

}

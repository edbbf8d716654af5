// Which letters may still come out of the bag, as far as a player can tell.
#pragma once
#include "rules/board/api/records/board_state.h"
#include "rules/board/api/records/tile_bag_state.h"

namespace Lexaro {

class DrawProbability {
public:
    // What neither lies on the board nor on the racks that he sees. `bag` is the full one of the game.
    DrawProbability(const TileBagState& bag, const BoardState& board, std::span<const Ref<Tile>> rack,
        std::span<const Ref<Tile>> opponentRack = {});

    const OrderedMap<Text, int>& Counts() const { return _counts; }  // by letter, a blank as " "
    int Total() const;
    float Of(const Text& letter) const;  // of the next draw; 0 once the other racks may hold all that is left
    float VowelShare() const;  // 0 when nothing is left
    void Remove(const Text& letter);  // it has been seen

private:
    GameLocale _locale;
    OrderedMap<Text, int> _counts;
};

}

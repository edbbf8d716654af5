// The special squares and tiles that adventures add to a board. The board calls this in levels of adventures.
#pragma once
#include "base/object.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

class BoardSquares;
class TileModel;

class IAdventuresBoard {
public:
    virtual ~IAdventuresBoard() = default;
    // Makes the special squares as the open game has them now.
    virtual void GenerateTiles(BoardSquares& squares) = 0;
    // Makes golden tiles and special blanks of the tiles on the rack. Called after the rack was filled up.
    virtual void ModifyScores(int userId, const std::vector<Ref<TileModel>>& keptTiles,
        const std::vector<Ref<TileModel>>& drawnTiles) = 0;
};

}

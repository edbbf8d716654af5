// What adventures add to a board: squares that do something, and tiles that score more than their letter.
#pragma once
#include "base/object.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

class BoardSquares;
class TileModel;

class IAdventuresBoard {
public:
    virtual ~IAdventuresBoard() = default;
    virtual void GenerateTiles(BoardSquares& squares) = 0;  // as the open game has them now
    // After the rack was filled up.
    virtual void ModifyScores(
        int userId, const std::vector<Ref<TileModel>>& kept, const std::vector<Ref<TileModel>>& drawn) = 0;
};

}

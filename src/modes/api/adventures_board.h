// What adventures add to a board: squares that do something, and tiles that score more than their letter.
#pragma once
#include "base/answer.h"
#include "base/object.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

class BoardSquares;
class LexaroBoostModel;
class TileModel;

class IAdventuresBoard {
public:
    virtual ~IAdventuresBoard() = default;
    virtual void GenerateTiles(BoardSquares&) {}
    // After the rack was filled up.
    virtual void ModifyScores(int /*userId*/, const std::vector<Ref<TileModel>>& /*kept*/, const std::vector<Ref<TileModel>>& /*drawn*/) {}
    // Marks the squares that can be reached, and lets the player choose one.
    virtual void OnVadiRiveerPressed(const Ref<LexaroBoostModel>&, Answer<> /*done*/) {}
};

}

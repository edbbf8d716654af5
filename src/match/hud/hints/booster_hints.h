// Draws the player's attention to a booster when it seems to be needed. The server says which
// boosters have hints.
#pragma once
#include "base/routine.h"
#include "base/signal.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

class BoardModel;
class BoosterProactiveHintModule;

// The booster hints of one match.
class BoosterHints {
public:
    explicit BoosterHints(BoardModel& board);
    ~BoosterHints();

    // Whether it is the player's turn and neither a panel nor the coach's assessment is open.
    bool IsGoodMoment() const;

private:
    void SetOnTurn(bool isOnTurn);
    Routine RotateIdleHints();
    bool TryShowIdleHint();

    BoardModel& _board;
    std::vector<std::unique_ptr<BoosterProactiveHintModule>> _modules;
    bool _isOnTurn = false, _isCovered = false;
    Connections _connections;
    Routines _routines;
};

}

// Points the player at a booster when his play suggests that he could use one. The server says for which of them.
#pragma once
#include "base/routine.h"
#include "base/signal.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

class BoardModel;
class BoosterProactiveHintModule;

// Those of one match.
class BoosterHints {
public:
    explicit BoosterHints(BoardModel& board);
    ~BoosterHints();

    bool IsGoodMoment() const;  // it is the player's turn, and nothing else has his attention

private:
    void SetOnTurn(bool isOnTurn);
    Routine RotateIdleHints();
    bool OfferIdleHint() const;

    BoardModel& _board;
    std::vector<std::unique_ptr<BoosterProactiveHintModule>> _modules;
    bool _isOnTurn = false, _isCovered = false;
    Connections _connections;
    Routines _routines;
};

}

// Reports a new player's first steps to analytics: some of the levels up to 20, the first finished game, and
// on the account's first day fifteen turns, an hour of play and three adverts.
#pragma once
#include "framework/mvvm/base_service.h"
#include "base/signal.h"

namespace Lexaro {

class FirstSteps final : public BaseService {
private:
    void Init() override;
    void CountAdverts();
    void CountMinutes();

    DateTime _returnedAt;  // when the player came back to the game, or started it
    bool _isAway = false;
    Connection _levels, _firstGame, _turns, _adverts, _pauses, _quit;  // each ends after its last report
};

}

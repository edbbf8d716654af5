// A new player's first steps, each told to the collector as it is made: his levels, his first game, and in the first day of
// his account fifteen turns, an hour of play and three adverts.
#pragma once
#include "framework/mvvm/base_service.h"
#include "base/signal.h"

namespace Lexaro {

class FirstSteps final : public BaseService {
private:
    void Init() override;
    void CountAdverts();
    void CountMinutes();

    DateTime _cameBack;  // since then he has been playing
    bool _isAway = false;
    Connection _levels, _firstGame, _turns, _adverts, _pauses, _quit;  // each until its last milestone
};

}

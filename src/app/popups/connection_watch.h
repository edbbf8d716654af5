// Tells the player when the game server is slow, gone or talks nonsense. The start and the board do so themselves.
#pragma once
#include "base/routine.h"
#include "base/signal.h"
#include "framework/mvvm/base_service.h"

namespace Lexaro {

class ConnectionWatch final : public BaseService {
private:
    void Init() override;
    Routine TellOfOutage();

    Connections _connections;
    Routines _outage;
};

}

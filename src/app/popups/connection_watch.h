// Tells the player when the game server is slow, can't be reached, or sends answers that make no sense. The
// loading screen and the board report such problems themselves.
#pragma once
#include "base/routine.h"
#include "base/signal.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/of_player.h"

namespace Lexaro {

struct WatchOfPlayer {
    Routines _outage;
};

class ConnectionWatch final : public BaseService, OfPlayer<WatchOfPlayer> {
private:
    void Init() override;
    Routine ShowOutagePopup();
};

}

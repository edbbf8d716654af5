// Tells the error reports what the player does: where he goes, what he opens and taps, what fails on the way.
#pragma once
#include "base/signal.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

class PlayerSteps {
public:
    PlayerSteps();

private:
    Connections _connections;
};

}

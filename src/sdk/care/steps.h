// Leaves breadcrumbs for error reports: what the player opens and taps, and which requests fail.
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

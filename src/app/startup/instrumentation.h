// Carries what the game tells of itself on the data events' bus to the collector, and makes a few events of its own of it.
#pragma once
#include "base/signal.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

class Instrumentation {
public:
    Instrumentation();

private:
    Connections _connections;
};

}

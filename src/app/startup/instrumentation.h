// Passes the game's data events on to analytics, and derives a few more events from them.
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

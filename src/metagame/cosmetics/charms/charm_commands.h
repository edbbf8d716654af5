#pragma once
#include "base/signal.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

// For the console. Only a server that is set up for development obeys them.
void AddCharmCommands(Connections& to);

}

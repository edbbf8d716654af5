// Commands for charms in the developers' console.
#pragma once
#include "base/signal.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

// The server refuses these commands unless its settings allow them.
void AddCharmCommands(Connections& to);

}

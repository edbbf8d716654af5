// A tool for developers that finds leaks: what still exists after a restart of the client, but didn't at its
// first start.
#pragma once
#include "base/signal.h"

namespace Lexaro {

// Adds its commands to `commands`. The reports are written to the log and to the folder "TeardownReports" of
// the player's data.
void AddTeardownPolice(Base::Connections& commands);

}

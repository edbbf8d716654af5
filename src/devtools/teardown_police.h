#pragma once
#include "base/signal.h"

namespace Lexaro {

// For developers: what outlives a restart of the client and was not there at its first start. It is told to the log and lies in
// the folder "TeardownReports" of the player's data.
void AddTeardownPolice(Base::Connections& commands);

}

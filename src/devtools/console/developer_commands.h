// The console's commands that show the state of the running client and cause rare situations. Features add
// their own commands elsewhere.
#pragma once
#include "base/signal.h"

namespace Lexaro {

// The commands exist as long as the returned Connections.
Base::Connections DeveloperCommands(std::function<void()> closeConsole);

}

// Commands that look into the running client, and provoke what seldom happens. Features add their own.
#pragma once
#include "base/signal.h"

namespace Lexaro {

Base::Connections DeveloperCommands(std::function<void()> closeConsole);

}

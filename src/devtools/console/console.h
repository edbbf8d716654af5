// The developers' console: it shows the log and has a line for the commands of GameConsole. The keys ` and \
// open and close it, and a touch with three fingers opens it.
#pragma once
#include "base/text.h"
#include "framework/mvvm/singleton_event.h"

namespace Harbix {

struct GameConsoleStateChanged : SingletonEvent<GameConsoleStateChanged> {
    bool IsEnabled = false;
};

namespace ConsoleService {
void Start();  // must come before the services that add commands
// Runs a command, which writes its answer to the log. Returns false if it can't be done.
bool RunCommand(const Text& command);
}

void RegisterConsole();

}

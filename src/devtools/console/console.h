// The developers' console on the screen: the log, and a line for GameConsole's commands. ` or \ opens and closes it, and so
// do three fingers.
#pragma once
#include "base/text.h"
#include "framework/mvvm/singleton_event.h"

namespace Harbix {

struct GameConsoleStateChanged : SingletonEvent<GameConsoleStateChanged> {
    bool IsEnabled = false;
};

namespace ConsoleService {
void Begin();  // before the services that add commands
bool Obey(const Text& command);  // what it answers is logged; false when it can't be done
}

void RegisterConsole();

}

// Every module that a game can be played with, by its name.
#pragma once
#include "rules/play/game_module.h"

namespace Lexaro {

Ref<GameModulesFactory> AllGameModules();  // for whoever starts the program to register

}

// The list of all modules of rules, by the names that games use for them.
#pragma once
#include "rules/play/game_module.h"

namespace Lexaro {

Ref<GameModulesFactory> AllGameModules();  // SetUpRules registers it as a service

}

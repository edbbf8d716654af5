// Starts every mode and opens every kind of prize as a new player would. This finds mistakes in content/ with
// which the game doesn't run, wherever they are.
#pragma once
#include "platform/foundation/api/layers.h"

namespace Lexaro::Server {

// Returns what goes wrong. Registers its own services, so it needs a process of its own.
std::vector<std::string> FindFaultsInTrialRun();

}

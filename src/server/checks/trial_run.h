// Starts every mode as a new player would. This finds mistakes in content/ that no other check knows.
#pragma once
#include "platform/foundation/api/layers.h"

namespace Lexaro::Server {

// Returns what goes wrong. Registers its own services, so it needs a process of its own.
std::vector<std::string> FindFaultsInTrialRun();

}

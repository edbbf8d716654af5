// Checks all files in content/rules, which people edit. Each file is read as the game reads it.
#pragma once
#include "platform/foundation/api/layers.h"

namespace Lexaro::Server {

// Returns the faults, each with its file.
std::vector<std::string> FindRuleFaults();

}

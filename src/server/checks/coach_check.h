// Compares the coach's messages in all languages, for the build (content/rules/coach*.json).
#pragma once
#include "platform/foundation/api/layers.h"

namespace Lexaro::Server {

// Returns messages that players would see unfinished, or wouldn't see, each with its file and place.
std::vector<std::string> FindCoachFaults(const std::filesystem::path& folder);

}

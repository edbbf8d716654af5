// Finds what is probably a slip, although somebody can mean it. The build only mentions it, and the game starts.
// Only the build uses this.
#pragma once
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro::Server {

struct ClientNames;

// Returns a message for each slip, with its file and place. The files must have no faults.
std::vector<std::string> FindLikelySlips(const ClientNames& client);

}

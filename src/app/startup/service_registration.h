// Who answers for each service of the client. The start-up reads it from top to bottom; whoever builds a service that is
// still absent puts its class into its line.
#pragma once
#include "platform/foundation/api/layers.h"

namespace Lexaro {

void RegisterMain();                                   // before anything else runs
void RegisterCoreClient();
void RegisterRules(const std::filesystem::path& data);  // what games are played by; throws when its files are missing

}

// Checks the SDK's configuration files for settings that the program doesn't have, and for values that it
// can't read. The build calls this for the files in content/server/sdk.
#pragma once
#include "base/value.h"
#include "platform/foundation/api/layers.h"

namespace Corvane {

// Each fault begins with the path of the setting.
std::vector<std::string> FaultsOfConfig(const Value& document);      // for remote_config.h
std::vector<std::string> FaultsOfDynamicConfig(const Value& types);  // for dynamic_config.h

}

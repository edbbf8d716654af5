// Tries what people edit for the SDK's packages, as the build does: settings that nobody declares, and values that can't be read.
#pragma once
#include "base/value.h"
#include "platform/foundation/api/layers.h"

namespace Corvane {

std::vector<std::string> FaultsOfConfig(const Value& document);  // each with its place; remote_config.h
std::vector<std::string> FaultsOfDynamicConfig(const Value& types);  // dynamic_config.h

}

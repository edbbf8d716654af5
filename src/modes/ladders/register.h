// The feature entry of duels and the gauntlet, which src/all_features.h lists.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature LaddersFeature;

}

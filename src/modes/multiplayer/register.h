// The feature entry of the group games, which src/all_features.h lists.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature MultiplayerFeature;

void RegisterMultiplayer();  // the parts that screen files use

}

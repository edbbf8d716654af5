// The feature entry of the leagues, which src/all_features.h lists.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature LeaguesFeature;

void RegisterLeagues();  // registers the components that screen files name

}

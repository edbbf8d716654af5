// The feature entry of the Masters, which src/all_features.h lists.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature MastersFeature;

void RegisterMasters();  // the parts that screen files use

}

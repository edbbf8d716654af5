// The feature entry of the plain experience, which src/all_features.h lists.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature StreamlineFeature;

void RegisterStreamlineService();

}

// The feature entry of the coach, which src/all_features.h lists.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature CoachingFeature;

void RegisterCoaching();  // registers the components that screen files name

}

// The feature entry of what new players see first, which src/all_features.h lists.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature WelcomeFeature;

}

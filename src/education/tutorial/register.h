// The feature entry of the tutorials, which src/all_features.h lists.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature TutorialFeature;

}

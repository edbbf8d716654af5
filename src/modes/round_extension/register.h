// The feature entry of the popups that offer more time or turns, which src/all_features.h lists.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature RoundExtensionFeature;

}

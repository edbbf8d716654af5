// Switches features on for a percentage of the devices. Each device draws a number for a feature once, and
// saves it. So the feature stays on or off, and a changed percentage is compared with the same number.
#pragma once
#include "engine/preferences.h"
#include "platform/foundation/api/layers.h"

namespace Corvane {

class FeatureFlag {
public:
    static bool ShouldEnableFeature(Engine::Preferences& store, std::string_view featureName,
        int reportPercentage, bool forceRefresh = false);
};

}

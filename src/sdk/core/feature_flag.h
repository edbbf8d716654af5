// Features that only a share of the players has. Each device draws once for a feature and keeps the draw, so that the
// feature stays on or off, and a changed share is judged against the same draw.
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

// Which of the platform's features the server has switched on for this player.
#pragma once
#include "base/ordered_map.h"
#include "base/text.h"
#include "platform/foundation/common_service_factory.h"

namespace Kindrel {

struct FeatureManifestResponse;
struct FeaturesUpdatedEvent {};  // others than before

class FeatureService : public Tracked {
public:
    FeatureService();  // with what the server said last time

    bool HasFeature(const Text& feature) const { return _featureRollout.Contains(feature); }
    void RefreshFeatures();

private:
    void OnManifest(const Ref<FeatureManifestResponse>& manifest);

    OrderedSet<Text> _featureRollout;
};

}

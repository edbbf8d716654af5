// Which of the platform's features the server has switched on for this player.
#pragma once
#include "base/ordered_map.h"
#include "base/text.h"
#include "platform/foundation/api/records/errors_and_events.h"
#include "platform/foundation/common_service_factory.h"

namespace Kindrel {

struct FeaturesUpdatedEvent {};  // others than before

class FeatureService : public Tracked {
public:
    FeatureService();  // with what the server said last time

    bool HasFeature(const Text& feature) const;
    void RefreshFeatures();
    void SetFeatureVersion(const Text& feature, const ClientVersion& least);  // older clients don't have it

    // On this device, whatever the server says, from the next start or refresh on. Only for features with a version.
    void SetPersistentFeatureOverride(const Text& feature);
    void ClearPersistentFeatureOverride(const Text& feature);

private:
    void OnManifest(const Ref<FeatureManifestResponse>& manifest);
    void ApplyOverrides();

    OrderedSet<Text> _featureRollout;
    std::map<Text, ClientVersion> _features;  // the least version of each
    std::vector<Text> _overrides;
};

}

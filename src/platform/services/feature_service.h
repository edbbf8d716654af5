// Knows which features the server has enabled for this player.
#pragma once
#include "base/ordered_map.h"
#include "base/text.h"
#include "platform/foundation/api/records/errors_and_events.h"
#include "platform/foundation/common_service_factory.h"

namespace Kindrel {

struct FeaturesUpdatedEvent {};  // the enabled features may have changed

class FeatureService : public Tracked {
public:
    FeatureService();  // begins with the features of the last session

    bool HasFeature(const Text& feature) const;
    void RefreshFeatures();
    // Clients that are older than `minVersion` don't have the feature.
    void SetFeatureVersion(const Text& feature, const ClientVersion& minVersion);

    // Enables a feature on this device, whatever the server says. This works from the next start or refresh,
    // and only if SetFeatureVersion was called for the feature.
    void SetPersistentFeatureOverride(const Text& feature);
    void ClearPersistentFeatureOverride(const Text& feature);

private:
    void OnManifestReceived(const Ref<FeatureManifestResponse>& manifest);
    void ApplyOverrides();

    OrderedSet<Text> _enabledFeatures;
    std::map<Text, ClientVersion> _minVersions;  // the first version that has each feature
    std::vector<Text> _overrides;
};

}

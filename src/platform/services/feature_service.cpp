#include "platform/services/feature_service.h"

#include "platform/foundation/api/common_constants.h"
#include "platform/foundation/api/records/account_routes.h"
#include "platform/foundation/domain_events.h"
#include "platform/network/network_request_factory.h"
#include "platform/network/network_service.h"
#include "platform/services/device_info.h"
#include "platform/services/user_service.h"

namespace Kindrel {

static const CacheKey manifestKey("FeatureManifestResponse", 1);
static const CacheKey overridesKey("Kindrel.PersistentFeatureOverrides", 1);

FeatureService::FeatureService() {
    Service<DiskBasedCache> cache;
    if (auto manifest = cache->Get<Ref<FeatureManifestResponse>>(manifestKey)) {
        _featureRollout = manifest->Manifest;
    }
    _overrides = cache->Get<std::vector<Text>>(overridesKey);
}

bool FeatureService::HasFeature(const Text& feature) const {
    auto least = _features.find(feature);
    return _featureRollout.Contains(feature) &&
        (least == _features.end() || least->second <= Service<DeviceInfo>()->ClientVersion());
}

void FeatureService::SetFeatureVersion(const Text& feature, const ClientVersion& least) {
    _features.insert_or_assign(feature, least);
    ApplyOverrides();
    DomainEvents::Raise(FeaturesUpdatedEvent());
}

void FeatureService::SetPersistentFeatureOverride(const Text& feature) {
    ClearPersistentFeatureOverride(feature);
    _overrides.push_back(feature);
    Service<DiskBasedCache>()->Set(overridesKey, _overrides);
}

void FeatureService::ClearPersistentFeatureOverride(const Text& feature) {
    std::erase(_overrides, feature);
    Service<DiskBasedCache>()->Set(overridesKey, _overrides);
}

void FeatureService::ApplyOverrides() {
    for (auto& feature : _overrides) {
        if (_features.contains(feature)) _featureRollout.Add(feature);
    }
}

void FeatureService::RefreshFeatures() {
    auto user = Service<UserService>()->User;
    auto request =
        Api::GetFeatures().With(CommonConstants::Api::SessionTokenUserIdKey, Concat(user ? user->Id : -1));
    Service<NetworkService>()->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest(
        std::move(request), [self = Weak(this)](const auto& answer) {
            if (self && answer->IsSuccess) self->OnManifest(answer->Data);
        }));
}

void FeatureService::OnManifest(const Ref<FeatureManifestResponse>& manifest) {
    Service<DiskBasedCache>()->Set(manifestKey, manifest);
    auto rollout = manifest ? manifest->Manifest : OrderedSet<Text>();
    if (rollout == _featureRollout) return;
    _featureRollout = std::move(rollout);
    ApplyOverrides();
    DomainEvents::Raise(FeaturesUpdatedEvent());
}

}

#include "platform/services/feature_service.h"

#include "platform/foundation/api/common_constants.h"
#include "platform/foundation/api/records/account_routes.h"
#include "platform/foundation/domain_events.h"
#include "platform/network/network_request_factory.h"
#include "platform/network/network_service.h"
#include "platform/services/device_info.h"
#include "platform/services/user_service.h"

namespace Kindrel {

static const CacheKey FeatureManifestKey("FeatureManifestResponse", 1);
static const CacheKey FeatureOverridesKey("Kindrel.PersistentFeatureOverrides", 1);

FeatureService::FeatureService() {
    Service<DiskBasedCache> cache;
    if (auto manifest = cache->Get<Ref<FeatureManifestResponse>>(FeatureManifestKey)) {
        _enabledFeatures = manifest->Manifest;
    }
    _overrides = cache->Get<std::vector<Text>>(FeatureOverridesKey);
}

bool FeatureService::HasFeature(const Text& feature) const {
    auto minVersion = _minVersions.find(feature);
    return _enabledFeatures.Contains(feature) &&
        (minVersion == _minVersions.end() || minVersion->second <= Service<DeviceInfo>()->ClientVersion());
}

void FeatureService::SetFeatureVersion(const Text& feature, const ClientVersion& minVersion) {
    _minVersions.insert_or_assign(feature, minVersion);
    ApplyOverrides();
    DomainEvents::Raise(FeaturesUpdatedEvent());
}

void FeatureService::SetPersistentFeatureOverride(const Text& feature) {
    ClearPersistentFeatureOverride(feature);
    _overrides.push_back(feature);
    Service<DiskBasedCache>()->Set(FeatureOverridesKey, _overrides);
}

void FeatureService::ClearPersistentFeatureOverride(const Text& feature) {
    std::erase(_overrides, feature);
    Service<DiskBasedCache>()->Set(FeatureOverridesKey, _overrides);
}

void FeatureService::ApplyOverrides() {
    for (auto& feature : _overrides) {
        if (_minVersions.contains(feature)) _enabledFeatures.Add(feature);
    }
}

void FeatureService::RefreshFeatures() {
    auto user = Service<UserService>()->User;
    auto request =
        Api::GetFeatures().With(CommonConstants::Api::SessionTokenUserIdKey, Concat(user ? user->Id : -1));
    Service<NetworkService>()->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest(
        std::move(request), [self = Weak(this)](const auto& answer) {
            if (self && answer->IsSuccess) self->OnManifestReceived(answer->Data);
        }));
}

void FeatureService::OnManifestReceived(const Ref<FeatureManifestResponse>& manifest) {
    Service<DiskBasedCache>()->Set(FeatureManifestKey, manifest);
    auto enabledFeatures = manifest ? manifest->Manifest : OrderedSet<Text>();
    if (enabledFeatures == _enabledFeatures) return;
    _enabledFeatures = std::move(enabledFeatures);
    ApplyOverrides();
    DomainEvents::Raise(FeaturesUpdatedEvent());
}

}

#include "platform/services/feature_service.h"

#include "platform/foundation/api/common_constants.h"
#include "platform/foundation/api/records/account_routes.h"
#include "platform/foundation/domain_events.h"
#include "platform/network/network_request_factory.h"
#include "platform/network/network_service.h"
#include "platform/services/user_service.h"

namespace Kindrel {

static const CacheKey manifestKey("FeatureManifestResponse", 1);

FeatureService::FeatureService() {
    auto manifest = CommonServiceFactory::GetService<DiskBasedCache>()->Get<Ref<FeatureManifestResponse>>(manifestKey);
    if (manifest) _featureRollout = manifest->Manifest;
}

void FeatureService::RefreshFeatures() {
    auto user = CommonServiceFactory::GetService<UserService>()->User;
    auto request = Api::GetFeatures().With(CommonConstants::Api::SessionTokenUserIdKey, Concat(user ? user->Id : -1));
    CommonServiceFactory::GetService<NetworkService>()->QueueNetworkRequest(
        NetworkRequestFactory::CreateNetworkRequest(std::move(request), [self = Weak(this)](const auto& answer) {
            if (self && answer->IsSuccess) self->OnManifest(answer->Data);
        }));
}

void FeatureService::OnManifest(const Ref<FeatureManifestResponse>& manifest) {
    CommonServiceFactory::GetService<DiskBasedCache>()->Set(manifestKey, manifest);
    auto rollout = manifest ? manifest->Manifest : OrderedSet<Text>();
    if (rollout == _featureRollout) return;
    _featureRollout = std::move(rollout);
    DomainEvents::Raise(FeaturesUpdatedEvent());
}

}

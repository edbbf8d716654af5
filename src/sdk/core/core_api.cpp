#include "sdk/core/core_api.h"

#include "base/culture.h"
#include "engine/device.h"
#include "sdk/core/service_factory.h"
#include "sdk/core/service_host.h"
#include "sdk/core/shared_fact.h"

namespace Corvane {

Text CoreApi::UserId() const {
    return SdkService<UserIdProvider>()->Get();
}
void CoreApi::SetProfileUserId(const Text& userId) {
    SdkService<UserIdProvider>()->Set(userId);
}

void CoreApi::RequestAppReview() {
    Engine::System::OpenUrl(
        Concat(SdkService<ServiceHost>()->Address(), "/pages/review.html#", Culture::Current().name));
}

void CoreApi::OpenLink(const Text& link) {
    if (_isReadyForLinks) {
        OnDeepLinkRequested.Raise(link);
    } else {
        _pendingLinks.push_back(link);
    }
}

void CoreApi::SetReadyForDeepLinks() {
    _isReadyForLinks = true;
    for (auto& link : std::exchange(_pendingLinks, {})) OnDeepLinkRequested.Raise(link);
}

// The first update belongs to the frame in which Start() was called.
void CoreApi::Update() {
    if (_updateCount >= 2) return;
    ++_updateCount;
    if (_updateCount == 2) OnSetupDeferred.Raise();
}

}

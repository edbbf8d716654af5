#include "framework/mvvm/application_pause_handler.h"

#include "framework/mvvm/ads_overlay_changed_event.h"
#include "framework/mvvm/client_events.h"
#include "framework/shell/api/teardown_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

static constexpr TimeSpan longPause(0, 1, 0);  // one minute

ApplicationPauseHandler::ApplicationPauseHandler() : _lastPauseTime(Clock::Instance()->DeviceTime()) {
    _adsOverlay = DomainEvents::RegisterDomainEventHandler<AdsOverlayChangedEvent>(
        [this](const AdsOverlayChangedEvent& e) { _isPausedByAd = e.IsOpening; });
}

void ApplicationPauseHandler::PauseEvent(bool isPaused) {
    _isPaused = isPaused;
    DateTime now = Clock::Instance()->DeviceTime();
    bool isLong = false, restarted = false;
    if (isPaused) {
        _lastPauseTime = now;
    } else {
        auto duration = now - _lastPauseTime;
        isLong = duration > longPause;
        auto teardown = CommonServiceFactory::GetServiceIfExists<ITeardownService>();
        restarted = teardown && teardown->TryTeardownAfterPause(duration, _isPausedByAd);
    }
    Log::Warn("OnApplicationPause",
        {{"is_paused", isPaused}, {"is_paused_for_long_time", isLong}, {"is_paused_by_ad", _isPausedByAd}});
    if (restarted) {
        _isPausedByAd = false;
    } else {
        ApplicationPauseEvent::Raise(isPaused, isLong, _isPausedByAd);
    }
}

void ApplicationPauseHandler::Slept(TimeSpan duration) {
    if (_isPaused) return;  // the player hasn't come back yet
    PauseEvent(true);
    _lastPauseTime = Clock::Instance()->DeviceTime() - duration;
    PauseEvent(false);
}

}

/*
 * Measures how long the player was away and reports each pause and return. On a return the
 * teardown service is asked first, and if it restarts the client, no event is raised.
 */
#include "framework/mvvm/application_pause_handler.h"

#include "framework/mvvm/ads_overlay_changed_event.h"
#include "framework/mvvm/client_events.h"
#include "framework/shell/api/teardown_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

static constexpr TimeSpan LongPause(0, 1, 0);  // one minute

ApplicationPauseHandler::ApplicationPauseHandler() : _lastPauseTime(Clock::Instance()->DeviceTime()) {
    _adsConnection = DomainEvents::RegisterDomainEventHandler<AdsOverlayChangedEvent>(
        [this](const AdsOverlayChangedEvent& e) { _isPausedByAd = e.IsOpening; });
}

void ApplicationPauseHandler::PauseEvent(bool isPaused) {
    _isPaused = isPaused;
    DateTime now = Clock::Instance()->DeviceTime();
    bool isLong = false, isRestarting = false;
    if (isPaused) {
        _lastPauseTime = now;
    } else {
        auto duration = now - _lastPauseTime;
        // Exactly one minute isn't long yet; 61 seconds are.
        isLong = duration > LongPause;
        auto teardown = CommonServiceFactory::GetServiceIfExists<ITeardownService>();
        isRestarting = teardown && teardown->TryTeardownAfterPause(duration, _isPausedByAd);
    }
    Log::Warn("OnApplicationPause",
        {{"is_paused", isPaused}, {"is_paused_for_long_time", isLong}, {"is_paused_by_ad", _isPausedByAd}});
    if (isRestarting) {
        // Left set, the flag would mark later pauses as caused by an advert.
        _isPausedByAd = false;
    } else {
        ApplicationPauseEvent::Raise(isPaused, isLong, _isPausedByAd);
    }
}

void ApplicationPauseHandler::HandleSleep(TimeSpan duration) {
    if (_isPaused) return;  // the player hasn't come back yet
    PauseEvent(true);
    // PauseEvent(true) has just stored the current time, so this must come after it. After five
    // minutes of sleep, PauseEvent(false) then measures about five minutes.
    _lastPauseTime = Clock::Instance()->DeviceTime() - duration;
    PauseEvent(false);
}

}

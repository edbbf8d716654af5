/*
 * Keeps two independent switches for the meter: the server's config and a stored player
 * preference. Neither getter looks at the other, so code that needs both must ask both. A change
 * of the server's switch is passed on as events.
 */
#include "match/hud/meter/word_power_meter_service.h"

#include "framework/mvvm/client_events.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "sdk/analytics/api/analytics_module.h"

namespace Lexaro {

static constexpr const char* WPM_ENABLED_LAST = "wpmvis";

bool WordPowerMeterService::IsEnabled() const {
    return Service<IFeatureCoordinator>()->IsConfigEnabled(FeatureName::WORD_POWER_METER);
}
bool WordPowerMeterService::IsSwitchedOn() const {
    return PlayerPrefsProxy::GetBool(WPM_ENABLED_LAST, true);
}
void WordPowerMeterService::SetSwitchedOn(bool on) {
    PlayerPrefsProxy::PutBool(WPM_ENABLED_LAST, on);
}

void WordPowerMeterService::EnabledStatusChange(bool enabled) {
    // Drops the old handler first, so that a second enable doesn't add another one and a disable
    // ends the raising on resume.
    _resumeConnection = {};
    if (enabled) {
        OnMeterActiveStateChanged.Raise(true);
        _resumeConnection =
            DomainEvents::RegisterDomainEventHandler<ApplicationPauseEvent>([this](auto& event) {
                if (!event.IsPaused) OnMeterActiveStateChanged.Raise(true);
            });
    }
    DomainEvents::Raise(FeatureAvailabilityStatusChangedEvent{FeatureLocks::WORD_POWER_METER, enabled});
}

// `flowOrder` is the caller's own counter: after a reset, the first tap is sent with 1 and the
// second with 2.
void WordPowerMeterService::TrackButton(std::string_view setting, bool isActive, int& flowOrder) {
    AnalyticsModule().TrackUIEvent({.InteractionType = "tap",
        .InteractionObject = Concat(setting, isActive ? "_on_button" : "_off_button"),
        .InteractionObjectCategory = "display",
        .FlowName = Concat(setting, "_settings"),
        .FlowOrder = flowOrder++,
        .ScreenContent = "",
        .ScreenSection = "game_settings"});
}

}

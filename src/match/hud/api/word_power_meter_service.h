#pragma once
#include "base/signal.h"
#include "framework/mvvm/base_service.h"
#include "sdk/analytics/api/framework_events.h"

namespace Lexaro {

struct WordPowerMeterToggleEvent : AnalyticsEvent {
    bool Enabled = false;

    Text GetAnalyticsEventName() const override { return "word_power_meter_toggle"; }
    Value::Map ToEventSpec() const override { return {{"enabled", Enabled}}; }
};

// The player has looked at the meter up close in a turn, once or several times.
struct WordPowerMeterModalViewEvent : AnalyticsEvent {
    bool UsedForSubmission = false;  // he then played the word
    int WordValue = 0, Rating = 0;   // of the last word that was rated
    int ViewCount = 0;
    DateTime InitialOpenForTurn;

    Text GetAnalyticsEventName() const override { return "word_power_meter_modal_view"; }
    Value::Map ToEventSpec() const override {
        return {{"used_for_submission", UsedForSubmission}, {"word_value", WordValue}, {"rating", Rating},
            {"view_count", ViewCount}, {"initial_open_for_turn", InitialOpenForTurn}};
    }
};

// Tells how strong a word is among all that the rack could make.
class IWordPowerMeterService : public virtual IBaseService {
public:
    virtual bool IsEnabled() const = 0;     // by the server
    virtual bool IsSwitchedOn() const = 0;  // by the player, on this device
    virtual void SwitchOn(bool on) = 0;
    Signal<bool> OnMeterActiveStateChanged;  // it has become available, or the player is back from elsewhere

    // ---- What the player chose in the menu, counted from the start of each match ----
    virtual void TrackWordPowerMeterToggle(bool isActive) = 0;
    virtual void TrackZoomToggle(bool isActive) = 0;
    virtual void ResetFlowOrders() = 0;
};

}

// The word power meter: its settings, and the analytics events about it.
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

// The player has opened the close-up of the meter in a turn, once or several times.
struct WordPowerMeterModalViewEvent : AnalyticsEvent {
    bool UsedForSubmission = false;  // the player then played the word
    int WordValue = 0, Rating = 0;   // of the last word that was rated
    int ViewCount = 0;
    DateTime InitialOpenForTurn;

    Text GetAnalyticsEventName() const override { return "word_power_meter_modal_view"; }
    Value::Map ToEventSpec() const override {
        return {{"used_for_submission", UsedForSubmission}, {"word_value", WordValue}, {"rating", Rating},
            {"view_count", ViewCount}, {"initial_open_for_turn", InitialOpenForTurn}};
    }
};

// Settings of the meter that rates a word against all that the player's rack allows.
class IWordPowerMeterService : public virtual IBaseService {
public:
    virtual bool IsEnabled() const = 0;     // whether the server allows the meter
    virtual bool IsSwitchedOn() const = 0;  // whether the player wants it, on this device
    virtual void SetSwitchedOn(bool on) = 0;
    // The meter has become available, or the application has resumed.
    Signal<bool> OnMeterActiveStateChanged;

    // ---- Analytics of the player's choices in the menu, numbered from the start of each match ----

    virtual void TrackWordPowerMeterToggle(bool isActive) = 0;
    virtual void TrackZoomToggle(bool isActive) = 0;
    virtual void ResetFlowOrders() = 0;
};

}

#pragma once
#include "base/date_time.h"
#include "base/signal.h"
#include "framework/mvvm/base_service.h"

namespace Lexaro {

struct WordPowerMeterToggleEvent : Object {
    int UserId = 0;
    bool Enabled = false;
    DateTime Timestamp;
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

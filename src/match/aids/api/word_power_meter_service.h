#pragma once
#include "framework/mvvm/base_service.h"

namespace Lexaro {

// Tells how strong a word is among all that the rack could make.
class IWordPowerMeterService : public virtual IBaseService {
public:
    virtual bool IsEnabled() const { return false; }     // by the server
    virtual bool IsSwitchedOn() const { return false; }  // by the player
    virtual void SwitchOn(bool on) { (void)on; }
};

}

#pragma once
#include "framework/mvvm/base_service.h"

namespace Harbix {

// Hears what the player does, and whether something is to come of it.
class ITriggerService : public virtual IBaseService {
public:
    virtual bool FtueBackEnabled() const { return true; }  // the introduction's present step lets the player go back
};

}

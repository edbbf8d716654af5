#pragma once
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/client_events.h"

namespace Harbix {

// Leads the client from nothing to its first screen, one state after the other. StartupStateChangeEvent tells of each.
class IStartupService : public virtual IBaseService {
public:
    virtual StartupState State() const = 0;
    bool IsComplete() const { return State() == StartupState::COMPLETE; }
    virtual LocalizableString Problem() const = 0;  // in state ERROR: what the player can read

    virtual void ChangeState(StartupState next) = 0;
    virtual void Retry() = 0;  // after an ERROR: once more what failed
};

}

#pragma once
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/client_events.h"

namespace Harbix {

// Leads the client from nothing to its first screen, one state after the other. StartupStateChangeEvent tells of each.
class IStartupService : public virtual IBaseService {
public:
    virtual StartupState State() const { return StartupState::UNKNOWN; }
    bool IsComplete() const { return State() == StartupState::COMPLETE; }
    virtual LocalizableString Problem() const { return {}; }  // in state ERROR: what the player can read

    virtual void ChangeState(StartupState next) { (void)next; }
    virtual void Retry() {}  // after an ERROR: once more what failed
};

}

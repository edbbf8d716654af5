// Starts the client: goes through the startup states one after the other, up to the first screen. Each new
// state raises a StartupStateChangeEvent.
#pragma once
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/client_events.h"

namespace Harbix {

class IStartupService : public virtual IBaseService {
public:
    virtual StartupState State() const = 0;
    bool IsComplete() const { return State() == StartupState::COMPLETE; }
    virtual LocalizableString ProblemText() const = 0;  // in the state ERROR: the text for the player

    virtual void ChangeState(StartupState next) = 0;
    virtual void Retry() = 0;  // after an ERROR: repeats the step that has failed
};

}

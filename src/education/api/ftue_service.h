// The tutorials of the first-time experience. Screens ask about them through ITriggerService.
#pragma once
#include "education/api/enums/ftue_sequences.h"
#include "framework/mvvm/base_service.h"

namespace Harbix {

class IFtueService : public virtual IBaseService {
public:
    virtual bool DependsOn(const Text& /*trigger*/) const { return false; }    // it is a tutorial's: no popup is opened for it
    virtual bool Whitelisted(const Text& /*trigger*/) const { return false; }  // starts one also over a popup
    virtual bool TryStartSequence(const Text& /*trigger*/) { return false; }
    virtual bool IsComplete(const Text& /*trigger*/, const Text& /*sequence*/) const { return true; }

    virtual std::optional<FtueSequences> CurrentSequence() const { return {}; }
    virtual bool IsGameSequence() const { return false; }
    virtual bool BlockNavigation() const { return false; }
    virtual bool IsBackButtonEnabled() const { return true; }
    virtual void NextStep() {}
    virtual void CompleteSequence(FtueSequences) {}
    virtual void CompleteStep(FtueSequences, const Text& /*trigger*/, const Text& /*step*/, int /*ftueId*/) {}  // one that is done by playing
    virtual void StopCurrentSequence() {}
    virtual void ToggleQuitFtue() {}
};

}

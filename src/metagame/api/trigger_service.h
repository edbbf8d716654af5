#pragma once
#include "education/api/enums/ftue_sequences.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"

namespace Harbix {

struct HintCloseEvent : SingletonEvent<HintCloseEvent> {};

// Hears what the player does, and whether something is to come of it.
class ITriggerService : public virtual IBaseService {
public:
    // Whether something began because of it.
    virtual bool CheckTrigger(const Text& /*trigger*/, Answer<bool> callback = nullptr, bool /*allowDynamic*/ = true, bool /*ignoreRules*/ = false) {
        return callback(false), false;
    }
    virtual bool CheckTriggers(const std::vector<Text>& /*triggers*/) { return false; }  // all at once; at most one thing begins
    virtual bool DynamicLinkToID(int /*featureId*/) { return false; }
    virtual void PollForUpdates() {}
    virtual bool IsFtueBlockingNavigation() const { return false; }
    virtual bool HintRunning() const { return false; }
    virtual void HintClose(bool /*force*/, bool /*raiseEvent*/) {}
    virtual bool FtueRunning() const { return false; }
    virtual bool FtueGameRunning() const { return false; }
    virtual bool FtueCheckSequenceRunning(FtueSequences) const { return false; }
    virtual void FtueTryCompleteStep(FtueSequences, const Text& /*triggerSuffix*/, const Text& /*step*/, int /*ftueId*/) {}
    virtual void FtueStopCurrentSequence() {}
    virtual bool FtueBackEnabled() const { return true; }  // the introduction's present step lets the player go back
    virtual void FtueQuitToggle() {}                       // asks whether the player wants to leave it, or stops asking
};

}

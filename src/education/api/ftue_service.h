// The tutorials of the first-time experience. Screens ask about them through ITriggerService.
#pragma once
#include "education/api/enums/ftue_sequences.h"
#include "framework/mvvm/base_service.h"

namespace Harbix {

class IFtueService : public virtual IBaseService {
public:
    virtual bool DependsOn(const Text& trigger) const = 0;  // it is a tutorial's: no popup is opened for it
    virtual bool Whitelisted(const Text& trigger) const = 0;  // starts one also over a popup
    virtual void AddWhitelisted(const std::vector<Text>& triggers) = 0;
    virtual void SetPaused(bool paused) = 0;
    // or the name of a sequence; it may also release the one that waits
    virtual bool TryStartSequence(const Text& trigger) = 0;
    virtual bool IsSequenceAvailable(FtueSequences) const = 0;  // it is still to be played, and may be now
    virtual bool IsDisabled(FtueSequences) const = 0;  // there is none, or it is switched off
    virtual bool IsComplete(const Text& trigger, const Text& sequence) const = 0;

    virtual std::optional<FtueSequences> CurrentSequence() const = 0;
    virtual bool IsGameSequence() const = 0;
    virtual bool BlockNavigation() const = 0;
    virtual bool IsBackButtonEnabled() const = 0;
    virtual void NextStep() = 0;
    virtual void CompleteSequence(FtueSequences) = 0;
    // one that is done by playing
    virtual void CompleteStep(FtueSequences, const Text& trigger, const Text& step, int ftueId) = 0;
    virtual void StopCurrentSequence() = 0;
    virtual void ToggleQuitFtue() = 0;
};

}

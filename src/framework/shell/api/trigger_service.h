// Hears what the player does, and offers each trigger (api/triggers.h of the rooms) to the tutorials, then to the server's
// content, then to the hints: the first that wants it takes it.
#pragma once
#include "education/api/enums/ftue_sequences.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"

namespace Lexaro {
enum class FeatureLocks : int32_t;
}

namespace Harbix {

enum class ServiceState : int32_t;
struct HintRequest;

struct HintCloseEvent : SingletonEvent<HintCloseEvent> {};

class ITriggerService : public virtual IBaseService {
public:
    virtual ServiceState State() const = 0;  // of the server's rules

    // Whether something began that the caller should wait for. With `allowDynamic` the server's content is no such thing: when it
    // takes the trigger, the callback is not called. `ignoreRules` is for hints.
    virtual bool CheckTriggers(const std::vector<Text>& triggers, Answer<bool> callback = nullptr,
        bool allowDynamic = true, bool ignoreRules = false) = 0;
    bool CheckTrigger(const Text& trigger, Answer<bool> callback = nullptr, bool allowDynamic = true,
        bool ignoreRules = false) {
        return CheckTriggers({trigger}, std::move(callback), allowDynamic, ignoreRules);
    }
    template <class... More>
    bool CheckTrigger(const char* undeclared, More&&...) = delete;
    // By its own name, which is a trigger, too.
    bool CheckTrigger(FtueSequences tutorial, Answer<bool> callback = nullptr, bool allowDynamic = true,
        bool ignoreRules = false) {
        return CheckTriggers({EnumName(tutorial)}, std::move(callback), allowDynamic, ignoreRules);
    }
    // A tap on a feature that is still locked.
    bool CheckTrigger(Lexaro::FeatureLocks feature, Answer<bool> callback = nullptr, bool allowDynamic = true,
        bool ignoreRules = false);
    static Text GetTriggerForFeature(Lexaro::FeatureLocks feature);  // "" for most
    virtual std::vector<Text> CurrentTriggers() const = 0;  // of the last check

    virtual bool HasContentFor(const Text& trigger) const = 0;  // else no button is to lead to it
    virtual bool DynamicLinkToID(int featureId) = 0;
    virtual void PollForUpdates() = 0;

    // ---- Hints ----
    virtual bool HintsReady() const = 0;
    virtual bool HintRunning() const = 0;
    virtual void HintQueueToggle(const Text& trigger, bool remove) = 0;
    virtual bool HintDisplay(HintRequest&&) = 0;  // not over a tutorial or the server's popup
    virtual void HintClose(bool force, bool raiseEvent) = 0;

    // ---- Tutorials ----
    virtual bool FtueRunning() const = 0;
    virtual bool FtueGameRunning() const = 0;
    virtual bool FtueCheckSequenceRunning(FtueSequences) const = 0;
    virtual bool IsFtueBlockingNavigation() const = 0;
    virtual bool FtueBackEnabled() const = 0;  // the introduction's present step lets the player go back
    virtual void FtueNextStep() = 0;
    virtual void FtueCompleteSequence(FtueSequences) = 0;
    virtual void FtueTryCompleteStep(
        FtueSequences, const Text& triggerSuffix, const Text& step, int ftueId) = 0;
    virtual void FtueStopCurrentSequence() = 0;
    virtual void FtueQuitToggle() = 0;  // asks whether the player wants to leave it, or stops asking
};

}

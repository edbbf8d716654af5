// Features report moments of the game as triggers (triggers.h). The service
// offers each trigger to the tutorials, then to the server's content, and
// then to the hints. The first of them that reacts takes the trigger.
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
    virtual ServiceState State() const = 0;  // whether the server's rules have been loaded

    // Returns whether something has begun that the caller should wait for, and tells
    // `callback` the same. With `allowDynamic`, callers don't wait for the server's
    // content: if it takes the trigger, `callback` isn't called. With `ignoreRules`,
    // hints are shown even if the server's rules don't allow them now.
    virtual bool CheckTriggers(const std::vector<Text>& triggers, Answer<bool> callback = nullptr,
        bool allowDynamic = true, bool ignoreRules = false) = 0;
    bool CheckTrigger(const Text& trigger, Answer<bool> callback = nullptr, bool allowDynamic = true,
        bool ignoreRules = false) {
        return CheckTriggers({trigger}, std::move(callback), allowDynamic, ignoreRules);
    }
    template <class... More>
    bool CheckTrigger(const char* undeclared, More&&...) = delete;
    // The name of each tutorial is a trigger, too.
    bool CheckTrigger(FtueSequences tutorial, Answer<bool> callback = nullptr, bool allowDynamic = true,
        bool ignoreRules = false) {
        return CheckTriggers({EnumName(tutorial)}, std::move(callback), allowDynamic, ignoreRules);
    }
    // For a tap on a feature that is still locked.
    bool CheckTrigger(Lexaro::FeatureLocks feature, Answer<bool> callback = nullptr, bool allowDynamic = true,
        bool ignoreRules = false);
    static Text GetTriggerForFeature(Lexaro::FeatureLocks feature);  // "" for features without a trigger
    virtual std::vector<Text> CurrentTriggers() const = 0;  // those of the last check that had content

    // Whether anything would react to the trigger. Otherwise, buttons that only fire it are hidden.
    virtual bool HasContentFor(const Text& trigger) const = 0;
    virtual bool DynamicLinkToID(int featureId) = 0;
    virtual void PollForUpdates() = 0;

    // ---- Hints ----
    virtual bool HintsReady() const = 0;
    virtual bool HintRunning() const = 0;
    // Adds the trigger's hints to a queue, or removes them. CheckTrigger accepts only the most important hint
    // in this queue.
    virtual void HintQueueToggle(const Text& trigger, bool remove) = 0;
    virtual bool HintDisplay(HintRequest&&) = 0;  // false during a tutorial or the server's popup
    virtual void HintClose(bool force, bool raiseEvent) = 0;

    // ---- Tutorials ----
    virtual bool FtueRunning() const = 0;
    // Whether a tutorial is running that plays a game of its own, which the server doesn't know. The present
    // tutorials explain ordinary matches, so they don't count.
    virtual bool FtueGameRunning() const = 0;
    virtual bool FtueCheckSequenceRunning(FtueSequences) const = 0;
    virtual bool IsFtueBlockingNavigation() const = 0;
    virtual bool FtueBackEnabled() const = 0;  // whether the current step lets the player go back
    virtual void FtueNextStep() = 0;
    virtual void FtueCompleteSequence(FtueSequences) = 0;
    virtual void FtueTryCompleteStep(
        FtueSequences, const Text& triggerSuffix, const Text& step, int ftueId) = 0;
    virtual void FtueStopCurrentSequence() = 0;
    virtual void FtueQuitToggle() = 0;  // asks whether the player wants to quit the program
};

}

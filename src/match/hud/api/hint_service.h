// Bubbles that point at something on the screen. Only the trigger hub calls this; screens go through ITriggerService.
#pragma once
#include "engine/math.h"
#include "framework/mvvm/base_service.h"

namespace Engine {
class Node;
}

namespace Harbix {

struct DynamicHintConfig;

struct HintRequest {
    Text Trigger;
    Weak<Node> Focus;
    Weak<Node> Group{};  // beside which it stands where it would cover something near the focus
    bool RespectAdSpace = false, EarlyTap = false;
    Vec2 Offset{};
    Function<void()> Callback{};
    Ref<DynamicHintConfig> Config{};  // none: what the last check chose
};

// Asks what carries this hint to try it now.
struct HintCheckEvent {
    Text HintTriggerName;
    bool IgnoreConditions = false;
};

class IHintService : public virtual IBaseService {
public:
    virtual bool HintsReady() const = 0;
    virtual bool Running() const = 0;
    virtual bool DependsOn(const Text& trigger) const = 0;  // it is a hint's: no popup is opened for it
    virtual bool Whitelisted(const Text& trigger) const = 0;  // shown also when something else is in the way

    virtual void QueueHint(const Text& trigger, bool remove) = 0;
    virtual bool CheckHint(const Text& trigger, bool ignoreRules) = 0;
    virtual void DisplayHint(HintRequest) = 0;
    virtual bool Stop(bool force) = 0;

    virtual void Update() = 0;  // the data rules have changed
    virtual void TeardownStart() = 0;
};

}

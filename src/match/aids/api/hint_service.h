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
    virtual bool HintsReady() const { return false; }
    virtual bool Running() const { return false; }
    virtual bool DependsOn(const Text& /*trigger*/) const { return false; }    // it is a hint's: no popup is opened for it
    virtual bool Whitelisted(const Text& /*trigger*/) const { return false; }  // shown also when something else is in the way

    virtual void QueueHint(const Text& /*trigger*/, bool /*remove*/) {}
    virtual bool CheckHint(const Text& /*trigger*/, bool /*ignoreRules*/) { return false; }
    virtual void DisplayHint(HintRequest) {}
    virtual bool Stop(bool /*force*/) { return false; }

    virtual void Update() {}  // the data rules have changed
    virtual void TeardownStart() {}
};

}

// Shows hints: bubbles that point at something on the screen. Only the trigger hub calls this service.
// Screens use ITriggerService.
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
    Weak<Node> Group{};  // the hint may stand beside this node if it would cover something near the focus
    bool RespectAdSpace = false;
    bool EarlyTap = false;  // a tap closes the hint even while it is still opening
    Vec2 Offset{};
    Function<void()> Callback{};
    Ref<DynamicHintConfig> Config{};  // null: the config that the last check has chosen
};

// Asks the component that carries this hint to check whether it can be shown now.
struct HintCheckEvent {
    Text HintTriggerName;
    bool IgnoreConditions = false;
};

class IHintService : public virtual IBaseService {
public:
    virtual bool HintsReady() const = 0;
    virtual bool IsRunning() const = 0;
    virtual bool DependsOn(const Text& trigger) const = 0;  // whether it belongs to a hint, not to a popup
    // Whether the hint is shown even if something else is in the way.
    virtual bool CanShowOverPopups(const Text& trigger) const = 0;

    virtual void QueueHint(const Text& trigger, bool remove) = 0;
    // Chooses the most important hint in the queue, which DisplayHint then shows. Returns false if that hint
    // doesn't react to the trigger.
    virtual bool CheckHint(const Text& trigger, bool ignoreRules) = 0;
    virtual void DisplayHint(HintRequest) = 0;
    // Closes the hint. Returns false if there is none, or if it isn't open yet, which `force` ignores.
    virtual bool Stop(bool force) = 0;

    virtual void RefreshHints() = 0;  // called when the data rules have changed
    virtual void TeardownStart() = 0;
};

}

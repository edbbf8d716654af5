// Binders that switch things on and off, or call back when a state is reached.
#include "engine/canvas.h"
#include "engine/label.h"
#include "engine/renderer.h"
#include "engine/slider.h"
#include "framework/binders/binder_tables.h"
#include "framework/binders/register.h"
#include "framework/binders/state_binder_base.h"
#include "framework/binders/targets_binder.h"
#include "framework/binders/touch_manager.h"
#include "framework/binders/tweener.h"
#include "framework/mvvm/countdown.h"
#include "platform/foundation/log.h"

namespace Harbix {

namespace {

// Invokes its action whenever OnBind reports true. A false state does nothing.
class ActionStateBinder final : public StateBinderBase {
public:
    static void Describe(PartFields& f) {
        StateBinderBase::Describe(f);
        PART_FIELDS(f, ActionStateBinder, _actionToInvoke);
    }

private:
    void OnBind(bool state) override {
        if (state) _actionToInvoke.InvokeAction();
    }
    ActionObserver _actionToInvoke;
};

// Adds a CanvasGroup if the node has none. Both flags follow the state: a disabled group takes no
// input, and it also lets pointer events through to what lies behind it.
class EnableCanvasGroupInteractionStateBinder : public StateBinderBase {
protected:
    void OnBind(bool state) override {
        auto& group = node->GetOrAdd<CanvasGroup>();
        group.interactable = state;
        group.blocksRaycasts = state;
    }
};

// Switches touch input together with the canvas group. Without a TouchManager on the node nothing
// is changed, not even the group.
class EnableGameButtonStateBinder final : public EnableCanvasGroupInteractionStateBinder {
public:
    static void Describe(PartFields& f) {
        StateBinderBase::Describe(f);
        PART_FIELDS(f, EnableGameButtonStateBinder, disableCanvasAlphaChange);
    }

private:
    void OnBind(bool state) override {
        auto* touch = node->Get<TouchManager>();
        if (!touch) return;
        EnableCanvasGroupInteractionStateBinder::OnBind(state);
        // Otherwise a button that is disabled during a press would stay pressed.
        if (!state) touch->InvalidateTouch();
        touch->isDisabled = !state;
        // The group surely exists here, because the base class has just added it if it was
        // missing. With disableCanvasAlphaChange the alpha is left alone.
        if (!disableCanvasAlphaChange) node->Get<CanvasGroup>()->alpha = state ? 1 : 0.5f;
    }

    bool disableCanvasAlphaChange = false;
};

// Raises _onTimeExpired at the observed date.
class TimerActivatorBinder final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, TimerActivatorBinder, _endDateTime); }

private:
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _onTimeExpired); }
    void OnEnabled() override {
        _endDateTime.Bind<DateTime>([this](DateTime endsOn) { StartTimeout(endsOn); });
        // The date can be observed as a plain or an optional value. An empty optional becomes
        // DateTime(), for which StartTimeout begins no countdown.
        _endDateTime.Bind<std::optional<DateTime>>(
            [this](const std::optional<DateTime>& endsOn) { StartTimeout(endsOn.value_or(DateTime())); });
    }
    // Both the observer and the countdown end here, so the event isn't raised by a disabled node.
    // OnEnabled binds again.
    void OnDisabled() override {
        _endDateTime.UnBind();
        _timeout.Stop();
    }
    void StartTimeout(DateTime endsOn) {
        // DateTime() means that no date is set, so it must not count as one that has already
        // passed.
        if (endsOn != DateTime()) _timeout.Begin(endsOn, nullptr, [this] { _onTimeExpired.Raise(); });
    }
    ObserverOf<DateTime, std::optional<DateTime>> _endDateTime;
    ObservableEvent _onTimeExpired;
    Countdown _timeout;
};

}

void RegisterSwitches() {
    REGISTER_PARTS(ActionStateBinder, EnableCanvasGroupInteractionStateBinder, EnableGameButtonStateBinder,
        TimerActivatorBinder);
    Switches(
        "EnableRendererStateBinder", "_target", [](Renderer& renderer, bool on) { Switch(renderer, on); });
    Parts::Register<TargetsBinder<Component>>("MultipleEnableStatesBinder");
}

}

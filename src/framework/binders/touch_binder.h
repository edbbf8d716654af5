// What calls a view model when its node's touch manager tells of a touch.
#pragma once
#include "framework/binders/touch_manager.h"

namespace Harbix {

// An action that takes a place gets that of the touch, one that takes a text the node's name.
using TouchObserver = ObserverOf<Action<>, Action<Vec2>, Action<Text>, ObservableEvent>;

class TouchBinder : public Component {
protected:
    virtual void Listen(TouchManager& touch) = 0;

    // The call runs while this binder is enabled.
    void When(Signal<TouchManager&>& event, Function<void(TouchManager&)> call) {
        _touches += event.Connect([this, call = std::move(call)](TouchManager& touch) {
            if (IsActiveAndEnabled()) call(touch);
        });
    }
    static void Invoke(Observer& action, const TouchManager& touch) {
        if (action.IsValue<Action<Vec2>>()) {
            action.InvokeAction(touch.currentWorldTouchPosition);
        } else if (action.IsValue<Action<Text>>()) {
            action.InvokeAction(touch.node->name);
        } else {
            action.InvokeAction();
        }
    }

private:
    void OnStarted() override {
        if (auto* touch = node->Get<TouchManager>()) Listen(*touch);
    }
    Connections _touches;
};

}

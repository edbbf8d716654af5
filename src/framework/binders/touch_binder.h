// A base for binders that call a view model when the player touches their node. The node needs a
// TouchManager.
#pragma once
#include "framework/binders/touch_manager.h"

namespace Harbix {

// An Action<Vec2> gets the position of the touch, an Action<Text> the name of the node.
using TouchObserver = ObserverOf<Action<>, Action<Vec2>, Action<Text>, ObservableEvent>;

class TouchBinder : public Component {
protected:
    // Called once, at the start. Subscribes to the events that the binder passes on.
    virtual void SubscribeTo(TouchManager& touch) = 0;

    // Runs `call` at each event, as long as this binder is enabled.
    void Subscribe(Signal<TouchManager&>& event, Function<void(TouchManager&)> call) {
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
        if (auto* touch = node->Get<TouchManager>()) SubscribeTo(*touch);
    }
    Connections _touches;
};

}

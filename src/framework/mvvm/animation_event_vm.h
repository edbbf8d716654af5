// Offers the events of an animation clip to binders.
#pragma once
#include "engine/parts.h"
#include "framework/mvvm/observable_behaviour.h"

namespace Harbix {

// Passes the number of a clip's event to the screen: Describe registers TriggerAnimationEvent by
// name, and each call puts its number into _trigger, which binders can follow.
class AnimationEventVM : public ObservableBehaviour {
public:
    void TriggerAnimationEvent(int event) { _trigger.Set(event, true); }
    static void Describe(PartFields& f) {
        f.Method("TriggerAnimationEvent", &AnimationEventVM::TriggerAnimationEvent);
    }

protected:
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _trigger); }

private:
    Observable<int> _trigger;
};

}

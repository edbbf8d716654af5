// Lets the back key dismiss a popup or a screen. The one enabled last is asked first, but never past an open popup.
#pragma once
#include "framework/mvvm/observer.h"
#include "framework/mvvm/priority_events.h"

namespace Harbix {

class AndroidBackButtonBinder : public ObservableBehaviour {
public:
    void OnEnabled() override;
    void OnDisabled() override { _registered = {}; }
    static void Describe(PartFields& f);

private:
    ActionObserver _dismissAction;  // without one the key does nothing, and nobody else hears it
    Connection _registered;
};

}

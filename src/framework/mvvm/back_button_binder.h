// Lets the back key close a popup or a screen. If there are several binders, the key reaches the one that was
// enabled last. An open popup keeps the key from the screens below.
#pragma once
#include "framework/mvvm/observer.h"
#include "framework/mvvm/priority_events.h"

namespace Harbix {

class AndroidBackButtonBinder : public ObservableBehaviour {
public:
    void OnEnabled() override;
    void OnDisabled() override { _backKeyHandler = {}; }
    static void Describe(PartFields& f);

private:
    // If this isn't set, the key does nothing, and other binders don't get it either.
    ActionObserver _dismissAction;
    Connection _backKeyHandler;
};

}

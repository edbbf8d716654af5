// Tells the loading screen what the player is being asked during the start. It then hides its progress.
#pragma once
#include "framework/mvvm/observable.h"

namespace Lexaro {

class GameLoaderService {
public:
    Observable<bool> ShowTOS;  // true while the player is asked to accept the terms of service
    // True while the player is asked how to sign in. The loading screen then shows the auth gate, which
    // calls CompleteAuthGate when the player has decided.
    Observable<bool> ShowAuthGate;

    void DoAuthGate();
    void CompleteAuthGate();
    void Reset();
};

}

// What a start has to ask the player, in place of the loading screen's progress.
#pragma once
#include "framework/mvvm/observable.h"

namespace Lexaro {

class GameLoaderService {
public:
    Observable<bool> ShowTOS, ShowAuthGate;

    void DoAuthGate();  // the loading screen shows the gate, and the gate completes it
    void CompleteAuthGate();
    void Reset();
};

}

// Tells the player when the server hasn't received the last turn yet. Short delays aren't mentioned.
#pragma once
#include "framework/mvvm/observable_behaviour.h"

namespace Lexaro {

class UnsentTurnVM final : public ObservableBehaviour {
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _isUnsent); }
    void OnTick() override;

    Observable<bool> _isUnsent;
    float _waitSeconds = 0;
};

}

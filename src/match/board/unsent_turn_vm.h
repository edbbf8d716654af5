// Tells the player when the server has still not taken what he did. A moment's wait is not worth a word.
#pragma once
#include "framework/mvvm/observable_behaviour.h"

namespace Lexaro {

class UnsentTurnVM final : public ObservableBehaviour {
    void Fields(ObservableBinder& binder) override { FIELDS(binder, _isUnsent); }
    void OnTick() override;

    Observable<bool> _isUnsent;
    float _waited = 0;
};

}

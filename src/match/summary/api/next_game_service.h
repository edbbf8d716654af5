// The button that leads from a finished turn straight to another game that waits for the player's move.
#pragma once
#include "framework/mvvm/base_service.h"
#include "rules/play/api/enums/game.h"

namespace Lexaro {

class IEottNextGameService : public virtual IBaseService {
public:
    virtual bool IsFeatureActiveByGameMode(GameMode mode) const = 0;
    virtual bool KeepsTrayClosed() const = 0;  // the end-of-turn tray doesn't open by itself, in any mode

    virtual void NextGameButtonIsShown() = 0;
    virtual void NextGameButtonIsPressed() = 0;  // starts a new game if no other one is waiting
    virtual void MoreGameButtonIsPressed() = 0;
};

}

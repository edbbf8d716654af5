// A button that leads from a finished turn straight to another game in which it is the player's.
#pragma once
#include "framework/mvvm/base_service.h"
#include "rules/play/api/enums/game.h"

namespace Lexaro {

class IEottNextGameService : public virtual IBaseService {
public:
    virtual bool IsFeatureActiveByGameMode(GameMode mode) const = 0;
    virtual bool KeepsTrayClosed() const = 0;  // after a turn, in all modes

    virtual void NextGameButtonIsShown() = 0;
    virtual void NextGameButtonIsPressed() = 0;  // when no game waits, a new one begins
    virtual void MoreGameButtonIsPressed() = 0;
};

}

// A button that leads from a finished turn straight to another game in which it is the player's.
#pragma once
#include "framework/mvvm/base_service.h"
#include "rules/play/api/enums/game.h"

namespace Lexaro {

class IEottNextGameService : public virtual IBaseService {
public:
    virtual bool IsFeatureActiveByGameMode(GameMode /*mode*/) const { return false; }
    virtual bool IsFeatureActiveWhenIsEOTTVisible() const { return false; }  // the tray opens all the same
    virtual void MoreGameButtonIsPressed() {}
};

}

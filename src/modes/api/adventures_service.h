// Travels from board to board.
#pragma once
#include "framework/mvvm/base_service.h"

namespace Lexaro {

class IAdventuresService : public virtual IBaseService {
public:
    virtual bool GetIsStartGameNew() const { return false; }  // its button among the ways to start has a badge
    virtual void SeenStartGame() {}
};

}

#pragma once
#include "framework/mvvm/base_service.h"

namespace Lexaro {

struct GameDetailDto;

// The turns of the game on the board.
class ILexaroTurnService : public virtual IBaseService {
public:
    virtual void ClearTurns(const Ref<GameDetailDto>& game) { (void)game; }  // reads them anew from the record
};

}

#pragma once
#include "framework/mvvm/base_service.h"

namespace Lexaro {

enum class LeagueState : int32_t { NONE = 0, INITIALIZING = 1, LOCKED = 2, ONGOING = 3, OVER = 4, ERROR = 5 };

class ILeaguesService : public virtual IBaseService {
public:
    virtual LeagueState State() const { return LeagueState::NONE; }  // OVER: its results are still to be shown
};

}

#pragma once
#include "framework/mvvm/base_service.h"

namespace Lexaro {

class IDailyPuzzleService : public virtual IBaseService {
public:
    virtual bool IsReadyAndEnabled() const { return false; }
    virtual void GoToGameFromLink() {}
};

}

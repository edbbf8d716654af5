#pragma once
#include "framework/mvvm/base_service.h"

namespace Lexaro {

// Matches in which both players are there.
class ILivePVPService : public virtual IBaseService {
public:
    virtual bool IsNavigatingToBoard() const { return false; }
    virtual bool IsSearchingForMatch() const { return false; }
};

}

#pragma once
#include "framework/mvvm/base_service.h"

namespace Lexaro {

class ILexaroExpressService : public virtual IBaseService {
public:
    // At how many percent of its turns a player is told how many are left.
    virtual std::vector<int> ShowTurnsPercentages() const { return {}; }
};

}

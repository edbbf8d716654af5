#pragma once
#include "framework/mvvm/base_service.h"

namespace Lexaro {

// Everybody else.
class ILexaroPlayerService : public virtual IBaseService {
public:
    virtual void GetPlayers(const std::vector<int>& userIds, Answer<> callback) { (void)userIds, (void)callback; }  // once they are known
};

}

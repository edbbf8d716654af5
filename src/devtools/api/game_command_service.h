// Commands by which developers change their account on the server. The players' build sends none.
#pragma once
#include "framework/mvvm/base_service.h"

namespace Lexaro {

class IGameCommandService : public virtual IBaseService {
public:
    // Answered with what the server says, or with none if it refuses.
    virtual void Post(const Text& key, std::vector<Text> arguments = {}, Answer<Text> done = nullptr) = 0;
};

}

// Sends commands with which developers change their account on the server. It exists only if the program has
// a console.
#pragma once
#include "framework/mvvm/base_service.h"

namespace Lexaro {

class IGameCommandService : public virtual IBaseService {
public:
    // `done` gets the server's message, or an absent text if the command has failed.
    virtual void Post(const Text& key, std::vector<Text> arguments = {}, Answer<Text> done = nullptr) = 0;
};

}

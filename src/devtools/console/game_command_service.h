// Adds the server's own commands to the console. This service exists only if the program has a console.
#pragma once
#include "base/signal.h"
#include "framework/mvvm/base_service.h"
#include "devtools/api/game_command_service.h"

namespace Lexaro {

class GameCommandService : public BaseService, public IGameCommandService, public Tracked {
public:
    GameCommandService();
    void Post(const Text& key, std::vector<Text> arguments = {}, Answer<Text> done = nullptr) override;

private:
    void RequestCommands();

    Connections _lasting, _commands;
};

}

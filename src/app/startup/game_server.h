// The game server that runs beside this client. It starts when it is needed, and again whenever it has
// ended.
#pragma once
#include "base/answer.h"
#include "base/routine.h"
#include "base/signal.h"
#include "base/text.h"
#include "framework/assets/api/localizable_string.h"
#include "platform/foundation/api/layers.h"
#include "server/api/server_process.h"

namespace Lexaro {

class GameServer : public Tracked {
public:
    // Clients with the same folder share one server.
    explicit GameServer(std::filesystem::path data, std::vector<std::string> options = {});

    // `done` gets the server's address, or an absent text if the server can't be started.
    void Start(Answer<Text> done);
    // Why the server didn't start, if the player can do something about it. Otherwise empty.
    const LocalizableString& Problem() const { return _problem; }

private:
    Routine Launch(Answer<Text> done);
    Routine RestartUntilOnline();
    void ShowDamageDialog();

    std::filesystem::path _data;
    std::vector<std::string> _options;
    std::shared_ptr<ServerProcess> _process;
    // What was lost because the server's database was damaged. The player is told in the lobby.
    ServerProcess::Loss _loss = ServerProcess::Loss::None;
    bool _isClientReady = false;
    LocalizableString _problem;
    Connection _connectivityChanged, _startupStateChanged;
    RoutineHandle _launching, _restarting;
    Routines _routines;
};

}

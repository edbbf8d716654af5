// The game server beside this client: started when it is first needed, and again whenever it is gone.
#pragma once
#include "base/answer.h"
#include "base/routine.h"
#include "base/signal.h"
#include "base/text.h"
#include "platform/foundation/api/layers.h"
#include "server/api/server_process.h"

namespace Lexaro {

class GameServer : public Tracked {
public:
    // All clients that name one folder share one server.
    explicit GameServer(std::filesystem::path data, std::vector<std::string> options = {});

    void Start(Answer<Text> done);  // its address; none when it does not start
    bool IsTooOld() const { return _isTooOld; }  // for these games: that is why it has not started

private:
    Routine Launch(Answer<Text> done);
    Routine BringBack();
    void TellOfLoss();

    std::filesystem::path _data;
    std::vector<std::string> _options;
    std::shared_ptr<ServerProcess> _process;
    // of which the player hears once he is in the lobby
    ServerProcess::Loss _loss = ServerProcess::Loss::None;
    bool _isClientReady = false, _isTooOld = false;
    Connection _lost, _started;
    RoutineHandle _launching, _bringingBack;
    Routines _routines;
};

}

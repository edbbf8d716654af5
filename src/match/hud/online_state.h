// Whether this player is online, not the opponent. In some modes, the server has to answer
// (GameModeExtensions::NeedsServer). In the others, it is enough that the device has a network.
#pragma once
#include "framework/mvvm/observable.h"
#include "match/core/connectivity_actions.h"

namespace Lexaro {

class OnlineState {
public:
    OnlineState();
    void Start();  // for the game that is open on the board
    void Stop();

    Observable<bool> IsOnline{true};
    bool NeedsServer() const { return _needsServer; }

private:
    ConnectivityActionsController _serverWatch;
    Connection _networkConnection;
    bool _needsServer = false;
};

}

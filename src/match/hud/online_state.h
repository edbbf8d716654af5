// Whether what needs the server may be offered. Some modes ask that the server answers, the others only that the device
// has a network.
#pragma once
#include "framework/mvvm/observable.h"
#include "match/core/connectivity_actions.h"

namespace Lexaro {

class OnlineState {
public:
    OnlineState();
    void Start();  // for the game that is open
    void Stop();

    Observable<bool> IsOnline{true};
    bool NeedsServer() const { return _needsServer; }

private:
    ConnectivityActionsController _controller;
    Connection _network;
    bool _needsServer = false;
};

}

// Switches a view between what it does online and offline, in the modes that need the server for more than turns.
#pragma once
#include "base/signal.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

class ConnectivityActionsController {
public:
    ConnectivityActionsController(Function<void()> onHealthy, Function<void()> onUnhealthy)
        : _onConnectivityHealthy(std::move(onHealthy)), _onConnectivityUnhealthy(std::move(onUnhealthy)) {}
    ConnectivityActionsController(const ConnectivityActionsController&) = delete;

    bool Start();  // false: it runs already, or is not for this game; offline is told at once
    void Stop() { _health = {}; }

private:
    Function<void()> _onConnectivityHealthy, _onConnectivityUnhealthy;
    Connection _health;
};

}

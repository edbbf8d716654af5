// Tells a view when the server can't be reached and when it can again, in the modes that need a connection.
#pragma once
#include "base/signal.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

class ConnectivityActionsController {
public:
    ConnectivityActionsController(Function<void()> onHealthy, Function<void()> onUnhealthy)
        : _onConnectivityHealthy(std::move(onHealthy)), _onConnectivityUnhealthy(std::move(onUnhealthy)) {}
    ConnectivityActionsController(const ConnectivityActionsController&) = delete;

    // Returns false if it has started already, or if the open match doesn't need it. If the server can't be
    // reached right now, onUnhealthy is called at once.
    bool Start();
    void Stop() { _healthConnection = {}; }

private:
    Function<void()> _onConnectivityHealthy, _onConnectivityUnhealthy;
    Connection _healthConnection;
};

}

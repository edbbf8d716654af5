// Runs actions immediately if the client is online. Otherwise they run in their order as soon as it is.
#pragma once
#include "framework/mvvm/of_player.h"
#include "platform/network/api/network_events.h"
#include "platform/network/network_service.h"

namespace Harbix {

struct WaitingActions {
    std::deque<Function<void()>> _pendingActions;
};

class NetworkOfflineQueueService : OfPlayer<WaitingActions> {
public:
    void QueueAction(Function<void()> action) {
        _pendingActions.push_back(std::move(action));
        ProcessQueue();
    }

private:
    void ProcessQueue() {
        while (_isOnline && !_pendingActions.empty()) {
            auto action = std::move(_pendingActions.front());
            _pendingActions.pop_front();
            action();
        }
    }

    bool _isOnline = Service<NetworkService>()->IsOnline();
    Connection _connectivityChanges =
        DomainEvents::RegisterDomainEventHandler<ConnectivityChangedEvent>([this](auto& e) {
            _isOnline = e.IsOnline;
            ProcessQueue();
        });
};

}

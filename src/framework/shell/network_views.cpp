/*
 * Publishes the network state to screens in two ways: NetworkHealthVM copies it from a bound
 * model, while ConnectionStatusVM follows events and also invokes an action when the state flips.
 */
#include "framework/shell/network_views.h"

#include "engine/parts.h"

namespace Harbix {

void NetworkHealthVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _isReachable);
    ViewModel::Fields(binder);
}

void NetworkHealthVM::OnStarted() {
    Bind(Service<INetworkHealthService>()->NetworkHealthModel());
}

void NetworkHealthVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    _isReachable.Set(Model()->IsReachable);
}

void ConnectionStatusVM::Describe(PartFields& f) {
    PART_FIELDS(f, ConnectionStatusVM, _onConnected, _onDisconnected);
}
void ConnectionStatusVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _isOnline);
}

void ConnectionStatusVM::OnCreated() {
    _networkConnection = DomainEvents::RegisterDomainEventHandler<NetworkHealthEvent>([this](auto& event) {
        // Events that repeat the state are dropped. A first event without a network therefore
        // invokes nothing, while a first one with a network invokes _onConnected.
        if (_isOnline == event.IsReachable()) return;
        _isOnline.Set(event.IsReachable());
        auto& action = _isOnline ? _onConnected : _onDisconnected;
        action.InvokeAction();
    });
}

}

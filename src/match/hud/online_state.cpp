/*
 * Feeds IsOnline from the server watch if that starts, otherwise from the device's network events.
 */
#include "match/hud/online_state.h"

#include "platform/network/api/network_health_service.h"

namespace Lexaro {

OnlineState::OnlineState() : _serverWatch([this] { IsOnline.Set(true); }, [this] { IsOnline.Set(false); }) {}

void OnlineState::Start() {
    Stop();
    // Gives a first value at once, as both sources report only later changes.
    IsOnline.Set(NetworkHealthHelper::IsInternetReachable());
    _needsServer = _serverWatch.Start();
    if (_needsServer) return;
    _networkConnection = DomainEvents::RegisterDomainEventHandler<NetworkHealthEvent>(
        [this](auto& event) { IsOnline.Set(event.IsReachable()); });
}

void OnlineState::Stop() {
    _serverWatch.Stop();
    _networkConnection = {};
}

}

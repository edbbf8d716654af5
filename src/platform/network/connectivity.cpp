// The part of NetworkService that knows whether the server can be reached, and restores a lost connection.
#include "engine/device.h"
#include "platform/foundation/api/records/client_action_routes.h"
#include "platform/foundation/domain_events.h"
#include "platform/foundation/log.h"
#include "platform/network/api/network_events.h"
#include "platform/network/network_service.h"
#include "platform/network/offline_responses.h"

namespace Kindrel {

static bool HasNetwork() {
    return Engine::Device::Network() != Engine::Reachability::None;
}

bool NetworkService::HasNetworkConnectivity() const {
    return !ForceOffline && !_serverOnMaintenance && HasNetwork();
}

bool NetworkService::HasNetworkConnectivityForRequest(const NetworkRequest& request) const {
    return request.Endpoint == Api::SendClientActions.Path ? HasNetwork() : HasNetworkConnectivity();
}

void NetworkService::SetOnline(bool online, const char* reason) {
    if (AlwaysOnline) return;
    const bool wasOnline = std::exchange(_isOnline, online);
    if (wasOnline == online) return;
    if (!online) NetworkRequestFailed.RaiseGuarded("NetworkRequestFailed");
    // Raised twice, as the declaration of the event says.
    DomainEvents::Raise(ConnectivityChangedEvent{online, nullptr});
    DomainEvents::Raise(ConnectivityChangedEvent{online, reason});
    if (!online && CommonServiceFactory::GetServiceIfExists<OfflineResponses>()) {
        _routines.Start(BeOnlineAgain());
    }
}

// Waits for the server if requests are answered offline. These don't wait for it themselves, so the client
// might stay offline for ever.
Routine NetworkService::BeOnlineAgain() {
    co_await Reconnect();
    SetOnline(true);
}

// All requests that have lost the server wait for the same routine.
RoutineHandle NetworkService::Reconnect() {
    if (!_reconnecting.Running()) {
        auto canPing = [this] { return !_serverOnMaintenance && HasNetwork(); };
        _reconnecting = _routines.Start(AskUntilAnswered(/*pauseSeconds=*/1, canPing));
    }
    return _reconnecting;
}

Routine NetworkService::AskUntilAnswered(double pause, Function<bool()> mayAsk) {
    for (;;) {
        while (!mayAsk()) co_await NextFrame();
        auto call = Engine::Http::Send({.url = BaseUrl + "/clientcheck"});
        bool timedOut = co_await TimeOutYieldInstruction(call, NetworkTimeoutSeconds, _slowNetwork);
        if (!timedOut && call.Result().status == 200) co_return;
        co_await RealSeconds(pause);
    }
}

void NetworkService::SetOnMaintenance(bool on, const Text& message) {
    const bool wasOn = std::exchange(_serverOnMaintenance, on);
    if (wasOn == on) return;
    DomainEvents::Raise(MaintenanceModeEvent{on, message});
    if (!on) return;
    Log::Warn("Maintenance mode: " + message);
    if (!_maintaining.Running()) _maintaining = _routines.Start(EndMaintenance());
}

Routine NetworkService::EndMaintenance() {
    co_await AskUntilAnswered(/*pauseSeconds=*/20, [] { return true; });
    SetOnMaintenance(false);
}

}

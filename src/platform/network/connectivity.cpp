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
        _routines.Start(WaitUntilOnline());
    }
}

// Waits for the server if requests are answered offline. These don't wait for it themselves, so the client
// might stay offline for ever.
Routine NetworkService::WaitUntilOnline() {
    co_await Reconnect();
    SetOnline(true);
}

// All requests that have lost the server wait for the same routine.
RoutineHandle NetworkService::Reconnect() {
    if (!_reconnectRoutine.IsRunning()) {
        auto canPing = [this] { return !_serverOnMaintenance && HasNetwork(); };
        _reconnectRoutine = _routines.Start(PingUntilAnswered(/*pauseSeconds=*/1, canPing));
    }
    return _reconnectRoutine;
}

Routine NetworkService::PingUntilAnswered(double pauseSeconds, Function<bool()> canPing) {
    for (;;) {
        while (!canPing()) co_await NextFrame();
        auto call = Engine::Http::Send({.url = BaseUrl + "/clientcheck"});
        bool timedOut = co_await TimeOutYieldInstruction(call, NetworkTimeoutSeconds, _slowNetwork);
        if (!timedOut && call.Result().status == 200) co_return;
        co_await RealSeconds(pauseSeconds);
    }
}

void NetworkService::SetOnMaintenance(bool on, const Text& message) {
    const bool wasOn = std::exchange(_serverOnMaintenance, on);
    if (wasOn == on) return;
    DomainEvents::Raise(MaintenanceModeEvent{on, message});
    if (!on) return;
    Log::Warn("Maintenance mode: " + message);
    if (!_maintenanceRoutine.IsRunning()) _maintenanceRoutine = _routines.Start(WaitUntilMaintenanceEnds());
}

Routine NetworkService::WaitUntilMaintenanceEnds() {
    co_await PingUntilAnswered(/*pauseSeconds=*/20, [] { return true; });
    SetOnMaintenance(false);
}

}

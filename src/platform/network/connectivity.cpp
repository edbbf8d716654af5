// What is known of the way to the server, and how a lost one is found again.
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
    if (AlwaysOnline || std::exchange(_isOnline, online) == online) return;
    if (!online) NetworkRequestFailed.RaiseGuarded("NetworkRequestFailed");
    DomainEvents::Raise(ConnectivityChangedEvent{online, nullptr});
    DomainEvents::Raise(ConnectivityChangedEvent{online, reason});
    if (!online && CommonServiceFactory::GetServiceIfExists<OfflineResponses>()) {
        _routines.Start(BeOnlineAgain());
    }
}

// Who is answered without the server doesn't wait for it, and perhaps nobody else does.
Routine NetworkService::BeOnlineAgain() {
    co_await Reconnect();
    SetOnline(true);
}

// All who lost the server wait for one answer.
RoutineHandle NetworkService::Reconnect() {
    if (!_reconnecting.Running()) {
        _reconnecting =
            _routines.Start(AskUntilAnswered(1, [this] { return !_serverOnMaintenance && HasNetwork(); }));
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
    if (std::exchange(_serverOnMaintenance, on) == on) return;
    DomainEvents::Raise(MaintenanceModeEvent{on, message});
    if (!on) return;
    Log::Warn("Maintenance mode: " + message);
    if (!_maintaining.Running()) _maintaining = _routines.Start(EndMaintenance());
}

Routine NetworkService::EndMaintenance() {
    co_await AskUntilAnswered(20, [] { return true; });
    SetOnMaintenance(false);
}

}

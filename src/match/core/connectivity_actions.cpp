/*
 * Subscribes a view to changes in the health of the connection, if the open match needs a server
 * and the settings allow it.
 */
#include "match/core/connectivity_actions.h"

#include "match/core/api/game_modes.h"
#include "match/core/api/game_service.h"
#include "match/core/game_data.h"
#include "platform/network/api/network_health_service.h"
#include "match/core/api/records/settings.h"

namespace Lexaro {

bool ConnectivityActionsController::Start() {
    auto game = Service<ILexaroGameService>()->Game();
    if (_healthConnection || !game || !GameModeExtensions::NeedsServer(game->GameMode())) return false;
    if (!Settings::EnableConnectivityActionsSystem()) return false;
    auto notifyView = [this](bool isHealthy) {
        if (auto& callback = isHealthy ? _onConnectivityHealthy : _onConnectivityUnhealthy) callback();
    };
    // Any status but CONNECTED_HEALTHY counts as unhealthy.
    _healthConnection = DomainEvents::RegisterDomainEventHandler<NetworkHealthEvent>(
        [notifyView](auto& event) { notifyView(event.Status == NetworkHealthStatus::CONNECTED_HEALTHY); });
    // The handler hears only of events from now on, so a connection that is already down has to be
    // reported here.
    if (!NetworkHealthHelper::IsInternetHealthy()) notifyView(false);
    return true;
}

}

// A part for the classic lobby's footer. Its field _isTransitioning is true from the player's tap on a tab
// until the tab's panel has moved in.
#pragma once
#include "app/lobby/api/lobby_events.h"
#include "framework/mvvm/observable_behaviour.h"
#include "framework/shell/api/navigation_model.h"
#include "platform/foundation/domain_events.h"

namespace Lexaro {

class FooterTransition final : public ObservableBehaviour {
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _isTransitioning); }
    void OnEnabled() override {
        _connections += DomainEvents::RegisterDomainEventHandler<OnLobbyFooterSelect>(
            [this](auto&) { _isTransitioning.Set(true); });
        _connections += DomainEvents::RegisterDomainEventHandler<LobbyPanelNavigationEvent>([this](auto& e) {
            if (e.State == LobbyPanelNavigationEvent::NavigationState::NAVIGATION_COMPLETED) {
                _isTransitioning.Set(false);
            }
        });
    }
    void OnDisabled() override { _connections.Clear(); }

    Observable<bool> _isTransitioning;
    Connections _connections;
};

}

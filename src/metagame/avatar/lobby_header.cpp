/*
 * Copies the player's own profile into the header's observables, once at the start and again on
 * each profile event. Navigation events within the lobby decide whether the back arrow shows. A
 * tap on the arrow is passed on as a back button event, and a tap on the avatar is only reported
 * to analytics here.
 */
#include "metagame/avatar/lobby_header.h"

#include "app/lobby/api/home_lobby_analytics_commands.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/priority_events.h"
#include "framework/shell/api/navigation_service.h"
#include "metagame/api/profile_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

void LobbyHeaderVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _self, _displayName, _level, _avatarHasPicture, _showNavigationArrow,
        _onNavigationArrow, _onNavigateToProfile);
}

void LobbyHeaderVM::OnStarted() {
    _connections +=
        DomainEvents::RegisterDomainEventHandler<LexaroProfileEvent>([this](auto&) { ShowPlayer(); });
    _connections += DomainEvents::RegisterDomainEventHandler<NavigationEvent>([this](auto& e) {
        // Events for other routes leave the arrow as it is.
        if (e.Route == NavigationRoute::LOBBY) OnNavigationUpdated(e.View);
    });
    // The handlers only hear of later changes, so the current profile has to be read here.
    ShowPlayer();
}

void LobbyHeaderVM::ShowPlayer() {
    auto self = Service<ILexaroProfileService>()->Self();
    _self.Set(self);
    _displayName.Set(self->DisplayName());
    _level.Set(Concat(self->Level));
    _avatarHasPicture.Set(!self->FacebookId.Empty() || !self->PictureUrl.Empty());
}

void LobbyHeaderVM::OnNavigationUpdated(NavigationViews view) {
    _showNavigationArrow.Set(
        view == NavigationViews::LOBBY_MATCH_HISTORY || view == NavigationViews::LOBBY_CHALLENGES);
}

void LobbyHeaderVM::OnNavigationArrow() {
    BackButtonEvent back;
    // While navigation is busy, the tap is dropped and not repeated later.
    if (!Service<INavigationService>()->IsBusy()) PriorityEvents<BackButtonEvent>::Raise(back);
}

void LobbyHeaderVM::OnNavigateToProfile() {
    HomeLobbyAnalyticsCommands::OnButtonInteraction(HomeLobbyAnalyticsCommands::USER_PROFILE_BUTTON,
        HomeLobbyAnalyticsCommands::HEADER, !_avatarHasPicture);
}

}

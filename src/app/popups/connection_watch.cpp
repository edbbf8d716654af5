/*
 * Turns network events into messages for the player. A slow network queues a toast, which is
 * dismissed when the speed recovers; an outage starts a routine that waits before it opens a
 * popup; an unusable answer to the game list request is raised as an error that offers a refresh.
 * The last two hold back until the player is in the lobby or drop the message outside it.
 */
#include "app/popups/connection_watch.h"

#include "app/popups/api/toasts.h"
#include "app/popups/lexaro_errors_service.h"
#include "framework/shell/api/connection_popups.h"
#include "framework/shell/api/loading_screen_service.h"
#include "framework/shell/api/navigation_service.h"
#include "modes/api/showdown_service.h"
#include "platform/games/api/game_data_service.h"
#include "platform/network/api/network_events.h"
#include "platform/network/harbix_network_request_factory.h"

namespace Lexaro {

namespace {

bool IsInLobby() {
    Service<INavigationService> navigation;
    // While a navigation is under way this is false, so nothing pops up between two pages. Any
    // settled route other than GAME counts as the lobby.
    return !navigation->IsBusy() && navigation->Current()->Route != NavigationRoute::GAME;
}

void ShowSlowConnectionToast() {
    auto toast = Make<LexaroToastModel>();
    toast->Theme = ToastUITheme::SLOW_CONNECTION;
    toast->ToastType = ToastType::SlowConnection;
    toast->ToastMessage = ToastMessage::SLOW_CONNECTION;
    toast->Priority = ToastPriorities::SYSTEM_MESSAGE;
    toast->SkipConnectivityCheck = true;
    // The handler for a recovered network dismisses toasts by this same id, so the two strings
    // must stay equal.
    toast->RefId = "slow";
    Service<IToastService>()->QueueToast(toast);
}

}

void ConnectionWatch::Init() {
    _connections += DomainEvents::RegisterDomainEventHandler<SlowNetworkStatusChangedEvent>([](auto& e) {
        if (e.IsNetworkSlow) {
            ShowSlowConnectionToast();
        } else {
            Service<IToastService>()->DismissToastsForRefId("slow");
        }
    });
    _connections += DomainEvents::RegisterDomainEventHandler<ConnectivityChangedEvent>([this](auto& e) {
        // Any change stops a routine that is still waiting. A connection that returns after 2
        // seconds therefore shows no popup, and repeated offline events don't leave several
        // routines running.
        _outage.StopAll();
        if (!e.IsOnline) _outage.Start(ShowOutagePopup());
    });
    // If the list of games can't be loaded, the lobby goes on showing the old one, so the player is told.
    _connections += Service<HarbixNetworkRequestFactory>()->OnRequestFailure.Connect([](auto failure) {
        const bool isGameList = failure.Context.View().starts_with("hxgame/list");
        // Outside the lobby the failure is dropped, not kept for later.
        if (!isGameList || !failure.Error || !IsUnusableAnswer(*failure.Error) || !IsInLobby()) return;
        DomainEvents::Raise(
            ErrorDomainEvent(failure.Error, [] { Service<IGameDataService>()->Refresh(); }, "Listing games"));
    });
}

// Runs once for each outage, and ignores short ones.
Routine ConnectionWatch::ShowOutagePopup() {
    constexpr double minOutageSeconds = 3;
    co_await RealSeconds(minOutageSeconds);
    Service<IPopupsService> popups;
    // The wait has no time limit of its own; it ends when all three conditions hold at once, or
    // when the next connectivity change stops the routine.
    co_await Until([=] {
        return IsInLobby() && !Service<IShowdownService>()->IsRoundRunning() &&
            !Service<ILoadingScreenService>()->IsActive();
    });
    // A popup about the connection may be open already.
    const Text current = popups->CurrentPopupName();
    if (current.View().starts_with("Network") || current == "ShowdownDisconnectionPopupContent") co_return;
    popups->OpenPopup(Make<NetworkDisconnectPopupContent::Config>());
}

}

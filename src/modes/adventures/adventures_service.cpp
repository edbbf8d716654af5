/*
 * Connects the adventures mode with the rest of the game: its lobby popup, the tile in the events
 * lobby, badges, analytics and the network state. Init subscribes to the model in Climb and to
 * network events, and from then on the handlers here react to changes. Most of them end in syncing
 * or replacing the adventure, or in NavigateToHomeLobby, the common way out when the player can't
 * go on. _isEnabled guards the ways in and the reaction to a changed network.
 */
#include "modes/adventures/adventures_service.h"

#include "app/popups/api/error_popups.h"
#include "framework/shell/api/connection_popups.h"
#include "framework/shell/api/ingame_badges_service.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "modes/adventures/popups.h"
#include "modes/api/events_lobby_service.h"
#include "platform/network/api/network_events.h"
#include "platform/games/api/game_data_service.h"
#include "platform/network/api/network_health_service.h"

namespace Lexaro {

Ref<AdventuresService> GetAdventuresService() {
    return CommonServiceFactory::GetService<IAdventuresService>().As<AdventuresService>();
}

static void NotifyEventsLobby() {
    LobbyEventChangedEvent::Raise(LobbyEventId::Adventures);
}

// ---- Start and end ----

void AdventuresService::Init() {
    // This assignment starts the collection of connections anew, so it has to come before the
    // lines that add to it.
    _connections = AddAdventuresCommands(*this);
    _connections += Climb.Model->OnChange([this] { OnModelChange(); });
    _connections += Climb.ArtLoaded.Connect(NotifyEventsLobby);
    _connections += Climb.TreesLoaded.Connect([this] { _notifications.Setup(); });
    _connections += DomainEvents::RegisterDomainEventHandler<NetworkHealthEvent>(
        [this](auto& health) { OnNetworkHealth(health.IsReachable()); });
    _connections += DomainEvents::RegisterDomainEventHandler<ConnectivityChangedEvent>(
        [this](auto& server) { OnConnectivity(server.IsOnline); });
    Service<IEventsLobbyService>()->RegisterLobbyEventService(*this);
}

void AdventuresService::OnTeardown() {
    _notifications.Clear();
    Lobby->Reset();
    Climb.Unload();
    Hearts.Unload();
}

void AdventuresService::EnabledStatusChange(bool enabled) {
    // Set before the event is raised, so that a handler that asks this service already gets the
    // new state.
    _isEnabled = enabled;
    DomainEvents::Raise(FeatureAvailabilityStatusChangedEvent{FeatureLocks::ADVENTURES, enabled});
    // After enabling, the events lobby isn't notified here but by the handlers from Init, when the
    // model changes or its art has loaded.
    if (enabled) return Climb.Sync();
    _notifications.Clear();
    NotifyEventsLobby();
}

bool AdventuresService::IsConfigEnabled() const {
    return Service<IFeatureCoordinator>()->IsEnabled(FeatureName::ADVENTURES);
}
bool AdventuresService::IsLocked() const {
    return Service<IFeatureCoordinator>()->IsLocked(FeatureName::ADVENTURES);
}

// When an adventure has expired, the lobby and the board tell the player. Elsewhere, the next adventure just
// takes its place.
void AdventuresService::OnModelChange() {
    auto& adventure = *Climb.Model;
    const bool isOnBoard =
        Service<INavigationService>()->Current()->View == NavigationViews::GAME_ARENA_ADVENTURES;
    // Returns before any badge is added, so an adventure that has already expired doesn't get one
    // here.
    if (adventure.IsExpired() && !isOnBoard && !Lobby->IsPopupOpen()) return Climb.LoadNext();
    if (adventure.IsLoaded) {
        // Badges are stored by TreeId, so each new adventure gets its own, in both categories.
        // RemoveBadge later marks them as seen, one category at a time.
        for (auto* category : {START_GAME_BADGE_CATEGORY, BADGE_CATEGORY}) {
            Service<IIngameBadgesService>()->AddPending(category, adventure.TreeId);
        }
    }
    PendingEventRewardsChangedEvent::Raise();
    NotifyEventsLobby();
}

void AdventuresService::OnNetworkHealth(bool isReachable) {
    // The new state is stored even while the feature is disabled. Otherwise, a change from that
    // time would be taken for a new one after enabling. Repeated reports of the same state do
    // nothing.
    const bool wasReachable = std::exchange(_wasReachable, isReachable);
    if (wasReachable == isReachable || !_isEnabled) return;
    if (isReachable) return Climb.Sync();
    // Players who are neither in the lobby popup nor waiting for a level aren't disturbed by the
    // error.
    if (!Lobby->IsPopupOpen() && !Lobby->IsAwaitingLevel()) return;
    auto error = Make<ZizErrorPopupContent::Config>();
    error->localizedTitle = "GENERIC_NO_CONNECTION_TITLE"_text;
    error->localizedMessage = "ADVENTURES_NO_CONNECTION"_text;
    // Both buttons lead home, so the player can't close the error and remain in a lobby without a
    // connection.
    error->mainButtonCallback = error->closeButtonCallback = [this] { NavigateToHomeLobby(); };
    Service<IPopupsService>()->OpenPopup(error, /*forceNew=*/false, /*opened=*/nullptr, /*ignorePause=*/true);
}

void AdventuresService::OnConnectivity(bool isOnline) {
    // Ends the wait of an earlier outage. If the connection returns after 3 seconds, nobody is led
    // home.
    _outageRoutines.StopAll();
    if (!isOnline) _outageRoutines.Start(LeaveDuringOutage());
}

// On the intro of a level, and while a prize is claimed, the player can't leave before the server has
// answered. If the server can't be reached for a while, this leads the player home.
Routine AdventuresService::LeaveDuringOutage() {
    static constexpr double MaxWaitSeconds = 5;
    auto isWaiting = [this] { return Lobby->IsAwaitingLevel() || Lobby->IsClaiming(); };
    // The player may try again while there is still no connection.
    for (;;) {
        // The time runs from the start of the outage, not from the moment the player begins to
        // wait. Someone who is waiting at second 0 is led home at second 5, and someone who starts
        // at second 8 leaves at once. After that, another 5 seconds pass before the next check.
        // The loop has no end of its own and runs until OnConnectivity stops it.
        co_await RealSeconds(MaxWaitSeconds);
        co_await Until(isWaiting);
        NavigateToHomeLobby();
        Service<IPopupsService>()->OpenPopup(Make<NetworkDisconnectPopupContent::Config>());
        // The popups disappear one frame later. Until then, isWaiting() is still true.
        co_await Until(std::not_fn(isWaiting));
    }
}

// Waits until the server knows how the level has ended. Before that, it might still answer with that level.
Routine AdventuresService::SyncWhenResultIsKnown(Text gameId) {
    co_await Until([gameId] { return !Service<IGameDataService>()->HasPendingAction(gameId); });
    Climb.Sync();
}

// ---- Badges ----

bool AdventuresService::HasBadge(const char* category) const {
    // TreeId is only used once an adventure is loaded. Before that, there is no badge to show or
    // remove.
    return Climb.Model->IsLoaded && Service<IIngameBadgesService>()->IsPending(category, Climb.Model->TreeId);
}

void AdventuresService::RemoveBadge(const char* category) {
    if (Climb.Model->IsLoaded) Service<IIngameBadgesService>()->AddSeen(category, Climb.Model->TreeId);
}

// ---- Ways in and out ----

static UIAnalyticsModel TapEventFor(AdventuresEntrance entrance) {
    // The four taps differ only in these arguments; the rest of the event is the same for all of
    // them.
    auto makeTap = [](const char* screen, const char* category, const char* subcategory,
                       const char* object = "start_adventures_button") {
        return UIAnalyticsModel{.ScreenId = screen,
            .ScreenName = screen,
            .ScreenType = UIScreenType::Screen,
            .ScreenCategory = category,
            .ScreenSubcategory = subcategory,
            .InteractionType = UIInteractionType::Tap,
            .InteractionObject = object,
            .InteractionObjectCategory = UIInteractionObjectCategory::Display,
            .FlowName = "adventures",
            .FlowOrder = 1};
    };
    if (entrance == AdventuresEntrance::Carousel) return makeTap("LOBBY_HOME", "home", "carousel_card");
    if (entrance == AdventuresEntrance::EventsLobby) {
        return makeTap("LOBBY_EVENTS", "events", "game_mode", "adventures_entry");
    }
    // The remaining entrance isn't tied to one screen, so the current scene decides: in the lobby
    // it is the card of an active game, elsewhere the tray at the end of a turn.
    if (Service<INavigationService>()->CurrentScene() == NavigationRoute::LOBBY) {
        return makeTap("LOBBY_HOME", "home", "active_game_card");
    }
    return makeTap("end_of_turn_tray", "end_of_turn", "end_of_turn_tray");
}

void AdventuresService::OpenLobby(AdventuresEntrance entrance) {
    // Must happen before navigating, because TapEventFor reads the current scene.
    AnalyticsModule().Publish(TapEventFor(entrance));
    Service<INavigationService>()->Navigate(NavigationViews::POPUP_ADVENTURES_LOBBY);
}

Ref<PopupConfig> AdventuresService::GetLobbyPopupConfig() const {
    return _isEnabled ? AdventuresLobbyPopupConfig() : nullptr;
}

void AdventuresService::NavigateToAdventuresLobby() {
    // Without the feature or a connection, the player ends up in the home lobby instead. Unlike
    // OpenLobby, this way in publishes no tap.
    if (!_isEnabled || !NetworkHealthHelper::IsInternetReachable()) return NavigateToHomeLobby();
    auto lobby = Make<NavigationModel>(NavigationViews::POPUP_ADVENTURES_LOBBY, "");
    lobby->ForceRaiseEventWhenIsNotTracked = true;
    Service<INavigationService>()->Navigate(lobby);
}

void AdventuresService::NavigateToHomeLobby() {
    // Ends the wait for a level first. LeaveDuringOutage relies on this, since it continues only
    // when nothing is being waited for.
    Lobby->StopAwaitingLevel();
    Service<IPopupsService>()->DestroyAllPopups();
    Service<INavigationService>()->BackNavigate();
    // OnModelChange leaves an expired adventure in place while the board or the lobby popup shows
    // it. Once the player has left, the next one can be loaded.
    if (Climb.Model->IsExpired()) Climb.LoadNext();
}

// ---- The tile ----

Text AdventuresService::GetDescriptionText() const {
    return "EVENTS_LOBBY_ADVENTURES_DESCRIPTION"_text.Localize();
}

Ref<EventConfigModel> AdventuresService::GetEventConfigModel() {
    auto& adventure = *Climb.Model;
    auto tile = Make<EventConfigModel>();
    // An expired adventure gets an empty timer instead of its own, which has run out.
    tile->TimerModel = adventure.IsExpired() ? Make<TimerModel>() : adventure.TimerModel;
    tile->ProgressModel = Lobby->CurrentStageProgress();
    tile->CooldownModel = adventure.CooldownModel;
    tile->BackgroundAssetConfig = Climb.Background();
    tile->RewardsPendingToCollect = NumberOfPendingRewards();
    // Without a representative reward, the three reward fields keep their defaults.
    if (auto reward = adventure.GetRepresentativeReward()) {
        tile->Reward = reward->GetHeaderIcon();
        tile->RewardCategory = reward->Category();
        tile->RewardKey = reward->CommodityKey;
    }
    return tile;
}

}

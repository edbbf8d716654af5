/*
 * Runs the lobby as a whole: it creates the panels, decides which of them a navigation shows, and
 * keeps the footer's tab and the background colour in step. OnLoaded has to come first, since it
 * makes the panels and registers the handlers. After that, OnNavigationUpdated records the view,
 * starts the tint and gives the old and the new panel their states. Panels report by event when
 * they have stopped, which sets off the errands due on arrival. An update of the settings can add
 * or remove panels later.
 */
#include "app/lobby/lobby_scene.h"

#include "app/lobby/api/home_lobby_analytics_commands.h"
#include "app/lobby/api/home_lobby_service.h"
#include "engine/app.h"
#include "engine/parts.h"
#include "framework/assets/api/lexaro_audio_config.h"
#include "framework/mvvm/client_events.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/toast_service.h"
#include "metagame/api/collections_service.h"
#include "modes/api/events_lobby_service.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/data_event_service.h"
#include "platform/network/api/network_health_service.h"
#include "sdk/analytics/api/records/client_events.h"
#include "sdk/config/api/config_settings_service.h"
#include "social/api/game_rooms_service.h"

namespace Lexaro {

using enum NavigationViews;

namespace {

// One type serves both directions, and the flag picks the event's name.
struct StoreLobbyEvent : AnalyticsEvent {
    bool Entered;

    explicit StoreLobbyEvent(bool entered) : Entered(entered) {}
    Text GetAnalyticsEventName() const override { return Entered ? "lobby_store_enter" : "lobby_store_exit"; }
    Value::Map ToEventSpec() const override { return {{"entered", Entered}}; }
    bool TrackMarketing() const override { return true; }
};

}

void LobbyScene::Tab::Describe(PartFields& f) {
    PART_FIELDS(f, Tab, view, panel, color);
}

void LobbyScene::Describe(PartFields& f) {
    PART_FIELDS(f, LobbyScene, _home, _tabs, _footerPanelsOrder);
}

void LobbyScene::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _lobbyPanelData, _route, _currentView, _currentTab, _backgroundColor,
        _backgroundColorChanged, _hasInternet);
}

// OnCreated would be too late: the scene's node is inactive until the player enters the lobby.
void LobbyScene::OnLoaded() {
    // An order from the screen file takes precedence. The sequence matters, because panels compare
    // their positions in it to find the side on which they slide.
    if (_footerPanelsOrder.empty()) {
        _footerPanelsOrder = {LOBBY_STORE, LOBBY_EVENTS, LOBBY_HOME, LOBBY_ARENA, LOBBY_CHALLENGES,
            LOBBY_SOCIAL, LOBBY_TILES, LOBBY_GAME_ROOMS};
    }
    // The home panel is kept out of _lobbyPanelData, so CreatePanels can't remove it. GetPanel
    // returns it separately.
    _homePanel = Make<LobbyPanelData>(AssetConfig(), LOBBY_HOME, _footerPanelsOrder);
    _home->Bind(_homePanel);
    CreatePanels();
    _hasInternet.Set(NetworkHealthHelper::IsInternetReachable());
    Service<IToastService>()->SetPaused(false);

    _connections += DomainEvents::RegisterDomainEventHandler<ConfigSettingsUpdatedEvent>(
        [this](auto&) { CreatePanels(); });
    _connections += DomainEvents::RegisterDomainEventHandler<LobbyBackgroundColorChangeEvent>(
        [this](auto& e) { OnBackgroundColor(e); });
    _connections += DomainEvents::RegisterDomainEventHandler<LobbyPanelNavigationEvent>(
        [this](auto& e) { OnPanelNavigation(e); });
    _connections += DomainEvents::RegisterDomainEventHandler<NetworkHealthEvent>(
        [this](auto& e) { _hasInternet.Set(e.IsReachable()); });
    // Comes last, so that the panels and handlers exist before an errand can send the player
    // anywhere.
    _errands.Start();
}

// Whether the lobby has a panel for this view. Albums, game rooms and friends compete for the footer's last
// place: the first of them that belongs in the footer gets it.
static bool HasPanel(NavigationViews view) {
    bool areAlbumsInFooter =
        Service<ICollectionsService>()->GetFeatureAccessPointLocation() == FeatureAccessPointLocation::FOOTER;
    // If albums and rooms are both set to the footer, albums get it: LOBBY_TILES has a panel,
    // while LOBBY_GAME_ROOMS and LOBBY_SOCIAL have none. Rooms that are placed there but switched
    // off leave the place to friends.
    bool areRoomsInFooter = !areAlbumsInFooter && Service<IGameRoomsService>()->IsInFooter() &&
        Service<IGameRoomsService>()->IsConfigEnabled();
    switch (view) {
        case LOBBY_EVENTS: return Service<IEventsLobbyService>()->FeatureEnabled();
        case LOBBY_TILES: return areAlbumsInFooter;
        case LOBBY_GAME_ROOMS: return areRoomsInFooter;
        case LOBBY_SOCIAL: return !areAlbumsInFooter && !areRoomsInFooter;
        default: return true;
    }
}

void LobbyScene::CreatePanels() {
    for (auto& tab : _tabs) {
        // These two assets are chosen by services, so they are asked for on each call. A panel
        // that already exists keeps the asset it was made with.
        if (tab.view == LOBBY_EVENTS) tab.panel = Service<IEventsLobbyService>()->ViewAssetConfig();
        if (tab.view == LOBBY_TILES) tab.panel = Service<ICollectionsService>()->GetLobbyAssetConfig();
        // Without a usable asset the tab is passed over, and a panel that it already has is left
        // alone.
        if (!tab.panel.IsValid()) continue;
        auto panel = GetPanel(tab.view);
        bool isOffered = HasPanel(tab.view);
        // Only differences are applied, because this runs again with each update of the settings
        // and mustn't add a second panel for a view.
        if (isOffered && !panel) {
            _lobbyPanelData.Add(Make<LobbyPanelData>(tab.panel, tab.view, _footerPanelsOrder));
        }
        if (!isOffered && panel) _lobbyPanelData.Remove(panel);
    }
}

Ref<LobbyPanelData> LobbyScene::GetPanel(NavigationViews view) const {
    if (view == LOBBY_HOME) return _homePanel;
    // Leagues have no panel of their own. They are a part of the arena's.
    const NavigationViews type = view == LOBBY_LEAGUES ? LOBBY_ARENA : view;
    for (auto panel : _lobbyPanelData) {
        if (panel->PanelType == type) return panel;
    }
    // Some views, such as LOBBY_MATCH_HISTORY, may have no panel, so callers must expect null.
    return nullptr;
}

FooterTab LobbyScene::NavigationViewToFooterTab(NavigationViews view) {
    switch (view) {
        case LOBBY_STORE: return FooterTab::STORE;
        case LOBBY_HOME: return FooterTab::HOME;
        case LOBBY_TILES: return FooterTab::BOARDS;
        case LOBBY_SOCIAL: return FooterTab::SOCIAL;
        case LOBBY_ARENA:
        case LOBBY_LEAGUES: return FooterTab::FASTPLAY;
        case LOBBY_EVENTS: return FooterTab::EVENTS;
        case LOBBY_GAME_ROOMS: return FooterTab::GAME_ROOMS;
        // With NOTHING, a view without a tab leaves the footer with no tab selected.
        default: return FooterTab::NOTHING;
    }
}

// ---- Shown and hidden ----

void LobbyScene::Enter(Ref<GameDetailDto>, Answer<bool> callback, bool, bool) {
    // The node must be active before the caller hears that the lobby has been entered.
    SetSceneVisibility(true);
    callback(true);
    ChangeState(SceneStates::ENTER);
}

void LobbyScene::ChangeState(SceneStates state) {
    Log::Info("LobbyScene.ChangeState", {{"scene_state", state}});
    const SceneStates previousState = std::exchange(_state, state);
    // Listeners hear of real changes only. Entering twice in a row raises one event.
    if (previousState == state) return;
    SceneStateChangedEvent::Raise(NavigationRoute::LOBBY, state);
    if (state == SceneStates::UNLOAD || state == SceneStates::UNLOAD_QUICK) SetSceneVisibility(false);
}

void LobbyScene::SetSceneVisibility(bool visible) {
    Log::Info("LobbyScene.SetSceneVisibility", {{"is_visible", visible}});
    node->SetActive(visible);
}

// ---- From view to view ----

void LobbyScene::OnNavigationUpdated(const Ref<NavigationModel>& nav) {
    Log::Info("LobbyScene.OnNavigationUpdated",
        {{"navigation_model", nav->ToString()}, {"is_busy", _navigation->IsBusy()}});
    if (_navigation->IsBusy()) {  // the player is being taken to yet another place
        // Remembered although it isn't shown, so that the next navigation counts it as the
        // previous one.
        _lastNavigation = nav;
        return;
    }
    Service<IHomeLobbyService> home;
    auto view = nav->View;
    auto previousNavigation = std::exchange(_lastNavigation, nav);
    // Going from the store to the arena makes this LOBBY_STORE, and a second navigation to the
    // arena makes it LOBBY_HOME. It must be set before ShowPanel, which takes the direction of the
    // slide from it. The back button uses it as a destination.
    _lastView =
        previousNavigation && previousNavigation->View != view ? previousNavigation->View : LOBBY_HOME;

    _currentView.Set(view);
    SetBackground(view);
    ShowPanel(nav);
    _route.Set(nav->Route);
    _currentTab.Set(NavigationViewToFooterTab(view), true);
    if (auto footer = home->ButtonsController(HomeLobbyRow::Footer)) footer->OnNavigationUpdated(view);

    // True only when exactly one of the two views is the store. Home to store reports an entry,
    // store to arena an exit, and store to store nothing. The first navigation has no predecessor
    // and reports nothing either.
    if (previousNavigation && (previousNavigation->View == LOBBY_STORE) != (view == LOBBY_STORE)) {
        Service<IDataEventService>()->Publish(StoreLobbyEvent(view == LOBBY_STORE));
    }
    // Leaving home stops the errands' delayed check. What follows is for arriving at home only.
    if (view != LOBBY_HOME) return _errands.OnLeftHome();
    if (home->IsEnabled()) HomeLobbyAnalyticsCommands::OnLobbyLoaded();
    _errands.OnHomeShown();
    SceneLoadedEvent::Raise(SceneLoadedEvent::LOBBY);
}

void LobbyScene::ShowPanel(const Ref<NavigationModel>& nav) {
    using enum LobbyPanelState;
    auto target = GetPanel(nav->View);
    // Without a panel for the view, the present panel stays.
    if (!target) return Log::Warn("Trying to navigate to a null panel!");
    // Replaced only after a target was found, so that it still names the visible panel when a view
    // has none.
    auto previous = std::exchange(_prevPanel, target);
    auto changeState = [&](LobbyPanelData& panel, LobbyPanelState state) {
        // Both panels get the same pair of views, from which each works out its side. That way one
        // makes room in the direction from which the other comes.
        panel.ChangeState(state, nav, _lastView, _errands.IsFirstLoad());
    };
    // At the first navigation no panel has to leave, so the target appears without sliding.
    if (!previous) return changeState(*target, APPEAR);
    if (previous == target) return changeState(*target, IS_SAME_TAB);
    if (nav->Route == NavigationRoute::LOBBY) {
        changeState(*previous, SLIDE_OUT);
        changeState(*target, SLIDE_IN);
    } else if (nav->Route == NavigationRoute::GAME) {
        changeState(*previous, SLIDE_UP_FROM_SCREEN);
        changeState(*target, SLIDE_UP_FROM_OFFSCREEN);
    } else {
        changeState(*previous, DISAPPEAR);
        changeState(*target, APPEAR);
    }
}

void LobbyScene::OnPanelNavigation(const LobbyPanelNavigationEvent& evt) {
    if (evt.State != LobbyPanelNavigationEvent::NavigationState::NAVIGATION_COMPLETED) return;
    // A panel that leaves reports completion too. The comparison with the latest navigation drops
    // that report, and also that of a panel which the player left again before it had stopped.
    if (_lastNavigation && _lastNavigation->View == evt.View) _errands.OnArrived(evt.View);
}

void LobbyScene::OnBackButton(const Ref<NavigationModel>& nav) {
    const auto view = nav->View;
    const bool hasNoTab =
        view == LOBBY_MATCH_HISTORY || view == LOBBY_CHALLENGES || view == POPUP_BOARD_DETAILS;
    // While a popup is loading, the back button at home doesn't ask about quitting but falls
    // through to the last branch.
    if (view == LOBBY_HOME && !Service<IPopupsService>()->IsLoadingAnyPopup()) {
        _navigation->Navigate(POPUP_QUIT_APPLICATION);
    } else if (hasNoTab) {
        // These views have no tab to return to, so the player goes back to the view they came
        // from.
        _navigation->Navigate(_lastView);
        // Set after navigating, which still needs the old value. From then on home is the view to
        // return to.
        if (!nav->Id.Empty()) _lastView = LOBBY_HOME;
    } else {
        _navigation->Navigate(LOBBY_HOME);
    }
    LexaroAudioConfig::PlayButtonSound(LexaroButtonAudioType::ButtonClick);
}

// ---- The background ----

void LobbyScene::SetBackground(NavigationViews view) {
    auto tab = std::ranges::find(_tabs, view, &Tab::view);
    // Two tints at once would overwrite each other's colour in each frame.
    _tinting.Stop();
    // At home the carousel's colour takes precedence over the tab's. A view with neither keeps the
    // present colour.
    if (view == LOBBY_HOME && _carouselColor) {
        _tinting = Start(TintBackground(*_carouselColor));
    } else if (tab != _tabs.end()) {
        _tinting = Start(TintBackground(tab->color));
    }
    _backgroundColorChanged.Raise();
}

Routine LobbyScene::TintBackground(Color to) {
    // Starting from the colour now visible lets a tint that was cut short pass into the next
    // without a jump.
    const Color from = _backgroundColor.Value();
    if (from == to) co_return;
    constexpr float seconds = 0.3f;
    // At 60 frames per second t grows by about 0.056 per frame, so the change takes about 18
    // frames.
    for (float t = 0; t < 1; t += Time::Delta() / seconds) {
        _backgroundColor.Set(Lerp(from, to, t));
        co_await NextFrame();
    }
    // The loop ends before it draws t = 1, so the exact colour is set here. The comparison at the
    // top relies on that.
    _backgroundColor.Set(to);
}

void LobbyScene::OnBackgroundColor(const LobbyBackgroundColorChangeEvent& evt) {
    if (evt.Tab != FooterTab::FASTPLAY) {
        // Black stands for no colour. It clears the carousel's colour, and home returns to that of
        // its tab.
        bool isBlack = evt.Color.r <= 0 && evt.Color.g <= 0 && evt.Color.b <= 0;
        _carouselColor = isBlack ? std::nullopt : std::optional(evt.Color);
        return SetBackground(LOBBY_HOME);
    }
    if (auto arena = std::ranges::find(_tabs, LOBBY_ARENA, &Tab::view); arena != _tabs.end()) {
        // Stored in the tab, so that later visits to the arena use the new colour too.
        arena->color = evt.Color;
    }
    SetBackground(LOBBY_ARENA);
}

}

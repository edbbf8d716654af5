/*
 * Carries out navigation requests one at a time; one that arrives meanwhile is refused, not
 * queued. InternalNavigate sends popups and native actions to OpenPopupOrAction, and changes of
 * place to ChangePlace, which may first fetch a game or show its versus screen. Otherwise the new
 * place becomes current before its scene is shown, and a game that then fails to open leads back
 * to the lobby. EndRequest closes a request whatever its outcome, and raises the count by which
 * late answers recognise that they are outdated. Init has to run first, and again after a
 * teardown.
 */
#include "app/lobby/navigation_service.h"

#include "app/api/triggers.h"
#include "app/games/api/start_match.h"
#include "app/lobby/deep_links.h"
#include "app/lobby/native_actions.h"
#include "framework/mvvm/client_events.h"
#include "framework/shell/api/loading_screen_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/teardown_events.h"
#include "framework/shell/api/trigger_service.h"
#include "match/core/api/dictionary_service.h"
#include "match/core/api/game_service.h"
#include "match/core/api/turn_service.h"
#include "metagame/api/collections_service.h"
#include "metagame/api/records/dynamic_content.h"
#include "modes/api/events_lobby_service.h"
#include "modes/api/minigame_services.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/data_event_service.h"
#include "platform/games/api/game_data_service.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

using enum NavigationViews;

// Writes to the log which screen or popup the player sees, for error reports.
class NavigationReportTracker {
public:
    NavigationReportTracker() {
        _connections += DomainEvents::RegisterDomainEventHandler<NavigationEvent>([this](auto& e) {
            _lastMainScreen = EnumName(e.View);
            LogMainScreen(e.GameId);
        });
        _connections += DomainEvents::RegisterDomainEventHandler<PopupServiceChangedEvent>(
            [this](auto& e) { OnPopupsChanged(e); });
    }

private:
    static constexpr std::string_view LOG_TITLE = "Navigation tracking";

    void LogMainScreen(const Text& gameId) {
        auto entry = Log::WithDimension("main_screen", _lastMainScreen);
        if (!gameId.Empty()) entry.WithDimension("game_id", gameId);
        entry.Info(LOG_TITLE);
        _wasLastEventMainScreen = true;
    }
    void OnPopupsChanged(const PopupServiceChangedEvent& e) {
        if (e.Popups.empty()) {
            // When the last popup closes, the main screen is visible again and is logged once
            // more, without a game id. If a navigation has logged it since the popup opened, the
            // flag prevents a second entry.
            if (!_wasLastEventMainScreen) LogMainScreen(nullptr);
            return;
        }
        auto entry = Log::WithDimension("popup", Service<IPopupsService>()->CurrentPopupName());
        if (e.Opening) entry.WithDimension("bundle", e.AssetBundleName);
        entry.Info(LOG_TITLE);
        _wasLastEventMainScreen = false;
    }

    Text _lastMainScreen;
    bool _wasLastEventMainScreen = false;
    // Declared last and so destroyed first, before the fields that the handlers use.
    Connections _connections;
};

namespace {

struct NavigationAnalyticsEvent : AnalyticsEvent {
    Text ViewName, Source;

    NavigationAnalyticsEvent(const NavigationModel& view, const NavigationModel& source)
        : ViewName(NameOf(view)), Source(NameOf(source)) {}
    Text GetAnalyticsEventName() const override { return "navigation"; }
    Value::Map ToEventSpec() const override { return {{"view_name", ViewName}, {"source", Source}}; }
    bool TrackMarketing() const override { return true; }
    std::vector<Text> GetEventIndices() const override { return {GetAnalyticsEventName(), ViewName, Source}; }

    // With the collections feature on, LOBBY_TILES is reported as LOBBY_COLLECTIONS, both as
    // target and as source.
    static Text NameOf(const NavigationModel& nav) {
        return EnumName(nav.View == LOBBY_TILES && Service<ICollectionsService>()->FeatureEnabled()
                ? LOBBY_COLLECTIONS
                : nav.View);
    }
};

// AUTH has the route NONE, so OnBackButtonEvent ignores the back button until a place in the lobby
// is reached.
Ref<NavigationModel> InitialNavigation() {
    return Make<NavigationModel>(AUTH, "");
}

// Tells which routes change the place. Popups, toasts and native actions don't: they leave
// _current as it is, so the player remains at the same place beneath them.
bool IsTracked(NavigationRoute route) {
    return route != NavigationRoute::POPUP && route != NavigationRoute::TOASTS &&
        route != NavigationRoute::NATIVE;
}

void RaiseNavigationEvent(const NavigationModel& nav) {
    DomainEvents::Raise(NavigationEvent{nav.Route, nav.View, nav.GameId(), nav.IsNativeDeepLink});
}

}

LexaroNavigationService::LexaroNavigationService() : _current(InitialNavigation()) {
    _lasting += DomainEvents::RegisterDomainEventHandler<SceneStateChangedEvent>([this](auto& e) {
        // Reacts to entries alone, so a scene that unloads changes nothing. After LOBBY and then
        // GAME, _previousScene is LOBBY.
        if (e.State == SceneStates::ENTER) _previousScene = std::exchange(_currentScene, e.CurrentScene);
    });
    _lasting += DomainEvents::RegisterDomainEventHandler<DynamicLinkEvent>([this](auto& e) {
        if (!CheckReady()) return;
        DeepLinkRoute link(e.Path);
        if (!e.DeeplinkParams.Empty()) link.AddArgument(e.DeeplinkParams);
        if (auto nav = GetDeepLinkNavigation(link, true)) InternalNavigate(nav, nullptr);
    });
    _lasting += DomainEvents::RegisterDomainEventHandler<TeardownStartEvent>([this](auto&) { OnTeardown(); });
    // The lowest priority lets other handlers of the back button take it first.
    _lasting +=
        PriorityEvents<BackButtonEvent>::RegisterLowestPriority([this](auto& e) { OnBackButtonEvent(e); });
}

LexaroNavigationService::~LexaroNavigationService() = default;

void LexaroNavigationService::Init(Callback ready) {
    _initialized = true;
    _reportTracker = std::make_unique<NavigationReportTracker>();
    LogInfo().Message("LexaroNavigationService::PreloadDefaultAssets()");
    _scenes.Load(Scenes::Lobby, [self = Weak(this), ready = std::move(ready)](bool loaded) {
        // A load that finishes while the service is torn down is ignored. The board is loaded
        // after the lobby, and ready doesn't wait for it; SubscribeToLexaroSceneLoaded does.
        if (!self || !self->_initialized) return;
        self->_isReady = loaded;
        if (loaded) self->_scenes.Load(Scenes::Board, nullptr);
        ready(loaded);
    });
}

void LexaroNavigationService::OnTeardown() {
    // Ending the request first makes the answers to its fetch or preload outdated. _isReady keeps
    // its value, so a request that comes before the next Init passes CheckReady and is parked by
    // InternalNavigate.
    EndRequest();
    _current = InitialNavigation();
    _initialized = false;
    _gameEntry.Stop();
    _scenes.ForgetScenes();
    _reportTracker = nullptr;
}

void LexaroNavigationService::OnBackButtonEvent(BackButtonEvent& evt) {
    auto* lobby = _scenes.Get(Scenes::Lobby);
    if (!lobby || _current->Route != NavigationRoute::LOBBY) return;
    evt.stopPropagation = true;
    lobby->OnBackButton(Current());
}

void LexaroNavigationService::Preload(NavigationViews view, Callback loadFinished) {
    // Views other than minigames load nothing here and are answered at once, inside this call.
    // ChangePlace has to allow for that.
    if (auto minigame = Scenes::OfMinigame(view)) {
        _scenes.Load(*minigame, std::move(loadFinished));
    } else {
        loadFinished(true);
    }
}

// ---- The ways in ----

bool LexaroNavigationService::CheckReady() const {
    if (!_isReady) Log().Error("LexaroNavigationService::NotReady !");
    return _isReady;
}

void LexaroNavigationService::Request(Ref<NavigationModel> nav, Callback callback) {
    if (CheckReady()) InternalNavigate(std::move(nav), std::move(callback));
}

void LexaroNavigationService::NavigateToGame(
    const Ref<GameDetailDto>& game, bool isRejoined, Callback transition) {
    if (!CheckReady()) return;
    // The flag goes to the service that owns this type of game, before the request starts, so that
    // it is in place by the time the game opens.
    if (auto minigame = MinigameServiceOf(game->GameType)) {
        minigame->IsRejoined = isRejoined;
    } else {
        Service<ILexaroGameService>()->IsRejoined = isRejoined;
    }
    LogInfo().WithDimension("game_id", game->GameId).Message("LexaroNavigationService::NavigateToGame");
    InternalNavigate(Make<NavigationModel>(ViewOfGame(*game), game->GameId), std::move(transition));
}

// Returns true if the link leads to a place other than the present one. False means that the
// service isn't ready, that the link leads nowhere, or that the player is already there. With
// execute false nothing opens or closes. True doesn't promise that the request succeeds, since its
// answer isn't awaited.
bool LexaroNavigationService::NavigateDeepLink(DeepLinkRoute& link, bool execute) {
    if (!CheckReady()) return false;
    // Logs only the link's route, because the rest may be a secret, such as the one that recovers an account.
    Log().Info(Concat("LexaroNavigationService::NavigateDeepLink() ", EnumName(link.TopLevelRoute), " from ",
        _current->ToString()));
    auto nav = GetDeepLinkNavigation(link, true);
    if (!nav) {
        Log().Warn("LexaroNavigationService::NavigateDeepLink - navigation not found");
        return false;
    }
    if (nav->View == _current->View && nav->GameId() == _current->GameId()) {
        Log().Info("LexaroNavigationService::NavigateDeepLink - Navigation route and view are the same");
        // The player is already there. Only the pages that cover the place have to close.
        if (execute) _popups->DestroyPagesOfPlace();
        return false;
    }
    if (execute) {
        // Has to come before the request. If the link leads to a popup, InternalNavigate opens it
        // at once, and closing popups afterwards would remove it again.
        _popups->DestroyAllPopups();
        InternalNavigate(nav, nullptr);
    }
    return true;
}

bool LexaroNavigationService::CanNavigateToDeepLink(DeepLinkRoute& link) {
    return IsUnlocked(link.TopLevelRoute);
}

bool LexaroNavigationService::DeepLinkHasScene(DeepLinkRoute& link) {
    auto nav = GetDeepLinkNavigation(link, false);
    return nav && Scenes::OfRoute(nav->Route);
}

// ---- A request ----

void LexaroNavigationService::InternalNavigate(Ref<NavigationModel> nav, Callback callback) {
    if (!_initialized) {
        // There is room for one parked request, so a later one replaces it.
        _parkedRequest = {std::move(nav), std::move(callback)};
        return;
    }
    if (nav->View == NONE) return callback(false);
    // The events page can be switched off. Then its links lead home.
    if (nav->View == LOBBY_EVENTS && !Service<IEventsLobbyService>()->FeatureEnabled()) {
        nav = Make<NavigationModel>(LOBBY_HOME, "");
    }
    if (_pendingNavigation) {
        LogInfo()
            .WithDimension("evt_view", nav->View)
            .WithDimension("pending_view", _pendingNavigation->View)
            .Message("Attempted to navigate to evt_view while currently navigating pending_view");
        return callback(false);
    }
    auto entry = LogInfo().WithDimension("evt_view", nav->View);
    // The id of POPUP_ACCOUNT_RECOVERY is the key from the link, so it stays out of the log. For
    // example, ACCOUNT?s=key gives the id "key".
    if (!nav->Id.Empty() && nav->View != POPUP_ACCOUNT_RECOVERY) entry.WithDimension("evt_id", nav->Id);
    entry.Message("NavigationService::Navigate");

    // From here on IsBusy is true and further requests are refused until EndRequest runs, so each
    // path below has to reach it.
    _pendingNavigation = nav;
    _pendingCallback = std::move(callback);
    int request = _endedRequests;
    try {
        // Published before the place changes, while _current is still the source.
        Service<IDataEventService>()->Publish(NavigationAnalyticsEvent(*nav, *_current));
        if (IsTracked(nav->Route)) {
            ChangePlace(nav);
        } else {
            OpenPopupOrAction(nav);
        }
    } catch (...) {
        // The request may have ended before the exception, and a new one may have begun. If the
        // count was 4 at the start and is 5 now, EndRequest would end that other request, so it
        // isn't called.
        if (request == _endedRequests) EndRequest();
        throw;
    }
}

// For popups and native actions. The request ends before it is carried out, because a popup that opens at
// once may navigate at once.
void LexaroNavigationService::OpenPopupOrAction(const Ref<NavigationModel>& nav) {
    auto callback = EndRequest();
    if (nav->Route == NavigationRoute::POPUP) {
        _router->HandleNavigation(nav, std::move(callback));
    } else {
        // _current hasn't changed, so it is still the view that the player is on. A toast needs no
        // action here and succeeds at once.
        if (nav->Route == NavigationRoute::NATIVE) RunNativeAction(*nav, _current->View);
        callback(true);
    }
    _triggers->HintClose(/*force=*/true, /*raiseEvent=*/true);
    if (nav->ForceRaiseEventWhenIsNotTracked) RaiseNavigationEvent(*nav);
}

void LexaroNavigationService::ChangePlace(const Ref<NavigationModel>& nav) {
    _triggers->HintClose(/*force=*/true, /*raiseEvent=*/true);
    // A game has to be in the list before the place may change. The returns in this block come
    // before SetCurrent, so during a fetch, after a failure or behind the versus screen the old
    // place is still current.
    if (nav->Route == NavigationRoute::GAME) {
        auto game = _games->GetGameById(nav->Id);
        if (!game) {
            // Other kinds of game are not fetched. GAME_GAUNTLET with an unlisted id fails at
            // once.
            const bool canFetch = nav->View == GAME_LEXARO && !nav->Id.Empty();
            if (canFetch) return FetchGame(nav);
            return EndRequest()(false);
        }
        if (nav->View == GAME_LEXARO && Service<ILexaroTurnService>()->CanShowMatchTransition(game)) {
            return ShowVersusScreen(game);
        }
    }
    // Kept before SetCurrent replaces _current, because SwitchScenes compares the old route with
    // the new one.
    auto fromRoute = _current->Route;
    SetCurrent(nav);
    // A load can outlast its request, for instance after a teardown. The count taken at the start
    // shows this, and the outdated answer is dropped. Whether the load succeeded isn't looked at
    // here.
    Preload(nav->View, [self = Weak(this), nav, fromRoute, request = _endedRequests](bool) {
        if (self && self->_endedRequests == request) self->SwitchScenes(nav, fromRoute);
    });
    auto kind = Scenes::OfRoute(nav->Route);
    auto* scene = kind ? _scenes.Get(*kind) : nullptr;
    try {
        // Preload may have ended the request already, and its callback may have led the player elsewhere.
        if (scene && nav->Equals(*_current)) scene->OnNavigationUpdated(nav);
    } catch (...) {
        // Reported rather than passed on, because InternalNavigate would otherwise end the request
        // while its game is still opening.
        MainThread::Report("OnNavigationUpdated");
    }
}

// Waits for the server's answer, the timeout or the callback of the loading screen, whichever
// comes first. Each of them ends the request. EndRequest disposes the timeout and raises the
// count, so the others then have no effect.
void LexaroNavigationService::FetchGame(const Ref<NavigationModel>& nav) {
    Log().Warn("Trying to navigate to a game not currently loaded. Requesting game");
    _fetchTimeout = TickerTimeout(MaxFetchSeconds, [this] { OnGameFetched(false); });
    Service<ILoadingScreenService>()->StartLoading(this, [self = Weak(this), request = _endedRequests] {
        if (self && self->_endedRequests == request) self->EndRequest()(false);
    });
    _games->GetGameFromServer(nav->Id, [self = Weak(this), id = nav->Id, request = _endedRequests](auto&&) {
        if (self && self->_endedRequests == request) {
            // The answer itself isn't read. What counts is whether the game is in the list now,
            // since the repeated request looks it up there.
            self->OnGameFetched(self->_games->GetGameById(id) != nullptr);
        }
    });
}

void LexaroNavigationService::OnGameFetched(bool success) {
    // Copied first, because EndRequest clears _pendingNavigation. The request has to end before
    // InternalNavigate can start it over, or it would be refused as busy.
    auto nav = _pendingNavigation;
    NavigationRequest request{nav, EndRequest()};
    if (success) {
        if (_parkedRequest.nav) request = std::exchange(_parkedRequest, {});
        return InternalNavigate(request.nav, std::move(request.callback));
    }
    // An id of 42 is logged as ":42", and an empty one stays empty.
    auto idText = [](const NavigationModel& model) { return model.Id.Empty() ? Text("") : ":" + model.Id; };
    Log().WithDimension("game_id", nav->Id).Error("Failed to get game dto with game ID");
    Log()
        .WithDimension("evt_route", nav->Route)
        .WithDimension("evt_view", nav->View)
        .WithDimension("evt_id", idText(*nav))
        .WithDimension("current_route", _current->Route)
        .WithDimension("current_view", _current->View)
        .WithDimension("current_id", idText(*_current))
        .Error("Could not navigate to evt_values from current_values");
    SceneLoadedEvent::Raise(SceneLoadedEvent::ERROR);
    request.callback(false);
}

// Opens the versus screen instead of the match. The player stays at the present place, because the versus
// screen can be closed. If the player goes on from there, the game is requested again.
void LexaroNavigationService::ShowVersusScreen(const Ref<GameDetailDto>& game) {
    if (auto locale = game->GameLocale()) Service<IDictionaryService>()->PreloadDictionary(*locale);
    // The request has to end before either Navigate, which would otherwise be refused as busy. If
    // the present route has no scene, the lobby opens first, so that the popup has a screen behind
    // it. The callback hears true although the match isn't open yet.
    auto callback = EndRequest();
    if (!Scenes::OfRoute(_current->Route)) Navigate(LOBBY_HOME);
    callback(true);
    Navigate(ToVersusScreen(game->GameId));
}

void LexaroNavigationService::SetCurrent(const Ref<NavigationModel>& nav) {
    // Repeating the present place must not overwrite _previous, or Previous would name the place
    // where the player already is.
    if (_current->View == nav->View && _current->Id == nav->Id) return;
    _triggers->CheckTrigger(Triggers::EnterAnyNavigation);
    _previous = std::exchange(_current, nav);
}

void LexaroNavigationService::SwitchScenes(const Ref<NavigationModel>& nav, NavigationRoute fromRoute) {
    // Going from one game to another stays on the route GAME, so neither transition event is
    // raised, just the NavigationEvent.
    bool switchesScene = Scenes::OfRoute(fromRoute) && Scenes::OfRoute(nav->Route) && fromRoute != nav->Route;
    if (switchesScene) BeforeSceneTransitionEvent::Raise(nav->Route);
    auto raiseEvents = [&] {
        if (switchesScene) DomainEvents::Raise(SceneTransitionEvent{});
        RaiseNavigationEvent(*nav);
    };
    if (nav->Route != NavigationRoute::GAME) {
        if (nav->Route != NavigationRoute::NONE) EnterLobby(*nav);
        _popups->DestroyPagesOfPlace();
        // The request ends before the events are raised, so their handlers can navigate. For a
        // game it is the other way round: the events come first, and the request lasts until the
        // game has opened or failed.
        EndRequest()(true);
        return raiseEvents();
    }
    _popups->DestroyPagesOfPlace();
    raiseEvents();
    // Looked up again, because a preload may have taken a while since ChangePlace found the game.
    auto game = _games->GetGameById(nav->Id);
    if (!game) return OnGameEntered(false);
    _gameEntry.Begin(
        nav, game, fromRoute == NavigationRoute::GAME, [this](bool success) { OnGameEntered(success); });
}

void LexaroNavigationService::EnterLobby(const NavigationModel& nav) {
    auto* lobby = nav.Route == NavigationRoute::LOBBY ? _scenes.Get(Scenes::Lobby) : nullptr;
    bool popupOpen = _popups->IsPopupOpen();
    _scenes.HideAllExcept(lobby, popupOpen);
    // Other lobby views keep the minigame scenes loaded, and so does an open popup.
    if (nav.View == LOBBY_HOME && !popupOpen) _scenes.UnloadMinigames();
    if (lobby) {
        lobby->Enter(/*game=*/nullptr, /*callback=*/nullptr, /*quick=*/false, /*deeplink=*/false);
    }
}

// Ends the request first, because Navigate would be refused while it is pending. The callback
// comes last, so after a failure the way home has already been requested when the caller hears of
// it.
void LexaroNavigationService::OnGameEntered(bool success) {
    auto callback = EndRequest();
    // Otherwise _current would be a game that isn't on the screen.
    if (!success) Navigate(LOBBY_HOME);
    callback(success);
}

INavigationService::Callback LexaroNavigationService::EndRequest() {
    // Raised before the loading screen is stopped, so a callback that runs during StopLoading
    // already counts as outdated.
    ++_endedRequests;
    _pendingNavigation = nullptr;
    if (Service<ILoadingScreenService> loading; loading->IsLoading(this)) loading->StopLoading(this);
    _fetchTimeout.Dispose();
    return std::move(_pendingCallback);
}

}

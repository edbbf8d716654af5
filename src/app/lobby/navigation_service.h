// Implements INavigationService: keeps the scenes, and carries out one request at a time.
#pragma once
#include "app/lobby/api/global_popup_manager.h"
#include "app/lobby/game_entry.h"
#include "framework/mvvm/priority_events.h"
#include "framework/shell/api/navigation_service.h"
#include "platform/foundation/clock.h"

namespace Harbix {
class IPopupsService;
class ITriggerService;
}

namespace Lexaro {

class IGameDataService;
class NavigationReportTracker;

class LexaroNavigationService : public BaseService, public INavigationService, public Tracked {
public:
    // In seconds. A request for a game that isn't in the player's list fails if the server takes longer to
    // send the game.
    static constexpr float MaxFetchSeconds = 15;

    LexaroNavigationService();
    ~LexaroNavigationService() override;
    void Init(Callback ready) override;

    Ref<NavigationModel> Current() const override { return _current; }
    Ref<NavigationModel> Previous() const override { return _previous; }
    NavigationRoute CurrentScene() const override { return _currentScene; }
    NavigationRoute PreviousScene() const override { return _previousScene; }
    bool IsBusy() const override { return _pendingNavigation != nullptr; }

    void NavigateToGame(const Ref<GameDetailDto>& game, bool isRejoined, Callback transition) override;
    void BackNavigate(Text id, Callback callback) override {
        Navigate(_backNavigationView, std::move(id), std::move(callback));
    }
    void SaveBackNavigationView(NavigationViews view) override { _backNavigationView = view; }

    bool NavigateDeepLink(DeepLinkRoute& link, bool execute) override;
    bool CanNavigateToDeepLink(DeepLinkRoute& link) override;
    bool DeepLinkHasScene(DeepLinkRoute& link) override;

    void Preload(NavigationViews view, Callback loadFinished) override;
    void SubscribeToLexaroSceneLoaded(Callback callback) override {
        _scenes.WaitFor(Scenes::Board, std::move(callback));
    }

private:
    using BaseService::Init;
    // A request to go somewhere, and the callback that waits for its end.
    struct NavigationRequest {
        Ref<NavigationModel> nav;
        Callback callback;
    };

    // ---- A request, in the order of its steps ----
    void Request(Ref<NavigationModel> nav, Callback callback) override;
    bool CheckReady() const;
    void InternalNavigate(Ref<NavigationModel> nav, Callback callback);
    void ChangePlace(const Ref<NavigationModel>& nav);
    void OpenPopupOrAction(const Ref<NavigationModel>& nav);
    void FetchGame(const Ref<NavigationModel>& nav);
    void OnGameFetched(bool success);
    void ShowVersusScreen(const Ref<GameDetailDto>& game);
    void SetCurrent(const Ref<NavigationModel>& nav);
    void SwitchScenes(const Ref<NavigationModel>& nav, NavigationRoute fromRoute);
    void EnterLobby(const NavigationModel& nav);
    void OnGameEntered(bool success);
    // Ends the current request and returns its callback, which the caller must call.
    Callback EndRequest();

    void OnBackButtonEvent(BackButtonEvent& evt);
    void OnTeardown();

    Ref<NavigationModel> _current, _previous;
    NavigationRoute _currentScene = NavigationRoute::NONE, _previousScene = NavigationRoute::NONE;
    NavigationViews _backNavigationView = NavigationViews::LOBBY_HOME;

    Ref<NavigationModel> _pendingNavigation;
    Callback _pendingCallback;  // of _pendingNavigation
    // The number of requests that have ended. Callbacks compare it to ignore answers to an earlier request.
    int _endedRequests = 0;
    TickerTimeout _fetchTimeout;
    // Came between a teardown and the next start. It replaces the next request that has to fetch its game.
    NavigationRequest _parkedRequest;

    bool _initialized = false;
    bool _isReady = false;  // the lobby has been loaded at least once

    Scenes _scenes;
    GameEntry _gameEntry{_scenes};
    std::unique_ptr<NavigationReportTracker> _reportTracker;
    Service<GlobalPopupManager> _router;
    Service<IGameDataService> _games;
    Service<IPopupsService> _popups;
    Service<ITriggerService> _triggers;
    Connections _lasting;
};

}

// The lobby: shows the panel of the view that the player has gone to.
#pragma once
#include "app/lobby/api/game_scene.h"
#include "app/lobby/api/lobby_events.h"
#include "app/lobby/lobby_errands.h"
#include "app/lobby/lobby_panel.h"

namespace Lexaro {

class LobbyScene : public ObservableBehaviour, public IGameScene {
public:
    SceneStates State() const override { return _state; }
    void OnNavigationUpdated(const Ref<NavigationModel>& nav) override;
    void ChangeState(SceneStates state) override;
    void OnBackButton(const Ref<NavigationModel>& nav) override;
    void Enter(Ref<GameDetailDto> game, Answer<bool> callback, bool quick, bool deeplink) override;

    Ref<LobbyPanelData> GetPanel(NavigationViews view) const;  // null for a view that has none
    static FooterTab NavigationViewToFooterTab(NavigationViews view);

    static void Describe(PartFields& f);

protected:
    void Fields(ObservableBinder& binder) override;
    void OnLoaded() override;
    void OnEnabled() override { _errands.FetchNews(); }
    void OnDestroyed() override { _connections.Clear(); }

private:
    // A view of the lobby, as the scene's file describes it.
    struct Tab {
        NavigationViews view{};
        AssetConfig panel;
        Color color;
        static void Describe(PartFields& f);
    };

    void CreatePanels();
    void ShowPanel(const Ref<NavigationModel>& nav);
    void SetBackground(NavigationViews view);
    Routine TintBackground(Color to);
    void OnBackgroundColor(const LobbyBackgroundColorChangeEvent& evt);
    void OnPanelNavigation(const LobbyPanelNavigationEvent& evt);
    void SetSceneVisibility(bool visible);

    // Set by the scene's file
    Weak<LobbyPanelVM> _home;
    std::vector<Tab> _tabs;
    std::vector<NavigationViews> _footerPanelsOrder;

    ObservableList<Ref<LobbyPanelData>> _lobbyPanelData;  // all panels except home
    Observable<NavigationRoute> _route;
    Observable<NavigationViews> _currentView;
    Observable<FooterTab> _currentTab;
    Observable<Color> _backgroundColor;
    ObservableEvent _backgroundColorChanged;
    Observable<bool> _hasInternet{true};

    SceneStates _state = SceneStates::NONE;
    Ref<LobbyPanelData> _homePanel, _prevPanel;
    Ref<NavigationModel> _lastNavigation;
    // The previous view. The back key leads there from views without a tab, such as the match history.
    NavigationViews _lastView = NavigationViews::LOBBY_HOME;
    std::optional<Color> _carouselColor;  // of the front card in the home panel's carousel
    RoutineHandle _tinting;
    LobbyErrands _errands{*this};
    Service<INavigationService> _navigation;
    Connections _connections;
};

}

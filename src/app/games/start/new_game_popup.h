// The popup with all the ways to start a game, in sections.
#pragma once
#include "app/games/cards/game_selection_panel.h"
#include "app/lobby/api/home_lobby_analytics_commands.h"
#include "app/lobby/api/home_lobby_buttons.h"
#include "framework/shell/api/popup_content.h"

namespace Lexaro {

class HomeLobbyNewGamePopupContent final : public PopupContent {
public:
    struct Config : PopupConfig {
        Config();
    };

    void ProcessConfig() override;
    void Cancel() override;
    void Settle() override;

private:
    void Fields(ObservableBinder& binder) override;
    void RequestOpponents();
    void ShowCards(GameCards cards);
    void ShowGameMode();
    void OpenSearch();
    void OpenFriends();

    GameCards _gameCards;
    std::vector<Ref<FriendsModuleUser>> _opponents;  // recommended by the server
    HomeLobbySections _sections;
    ObservableList<HomeLobbyButton> _footerButtons;
    Observable<int> _numberOfButtons;
    Observable<GameLocale> _locale;
    Observable<GameMode> _defaultGameMode;
    Observable<bool> _expressFeatureActive;
    Observable<bool> _hasNewMode;  // there is an express event that the player hasn't seen yet
    Observable<Action<>> _onSelectMode{HomeLobbyAnalyticsCommands::OnModeButton};
    Observable<Action<>> _search{{this, &HomeLobbyNewGamePopupContent::OpenSearch}};
    Observable<Action<>> _onPlayWithFriendsClick{{this, &HomeLobbyNewGamePopupContent::OpenFriends}};
    Connections _connections;
};

}

// What is done when the player comes to the lobby: news are fetched, and whatever has waited for him gets its turn.
#pragma once
#include "engine/component.h"
#include "framework/shell/api/navigation_views.h"
#include "platform/network/throttled_action.h"

namespace Lexaro {

class LobbyErrands : public Tracked {
public:
    explicit LobbyErrands(Component& scene) : _scene(scene) {}
    void Listen();  // to the network, the popups and the window

    bool IsFirstLoad() const { return _firstLoad; }  // the home view has not been shown yet
    void Poll();  // unless that was done a short while ago
    void OnHomeShown();
    void OnLeftHome() { _delayedCheck.Stop(); }
    void OnArrived(NavigationViews view);  // its panel stands still

private:
    void RefreshGames();
    void RefreshEverythingElse();
    void OnSettingsRefreshed();
    void Receive();
    bool AwaitsLevels();
    bool CheckLobbyTriggers();
    void CheckFirstTimeSteps();
    void ShowQuest();
    bool ShowFirstTimeSteps();
    bool CanShowLobbyFtues() const;
    void Preload();
    void CheckAtRest(Function<void()> check);

    Component& _scene;
    bool _firstLoad = true;
    bool _hasArrived = false;  // at home, once
    bool _waitingOnLeagues = false;
    bool _owesReception = false;  // at home, as soon as the popup is gone that he has come with
    bool _linkLeadsOn = false;  // that has brought him
    int _secondsForLevels = 0;  // that were waited
    bool _isAskingForLevel = false;  // one arrival may be told twice
    ThrottledAction _gameListPoller{[this] { RefreshGames(); }, TimeSpan::FromSeconds(12)};
    ThrottledAction _lobbyPoller{[this] { RefreshEverythingElse(); }, TimeSpan::FromMinutes(2)};
    RoutineHandle _delayedCheck;
    Routines _quest;
    Connections _connections;
};

}

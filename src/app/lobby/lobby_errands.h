// Does what is due when the player comes to the lobby: fetches news from the server, and shows what has
// waited for the player, such as a new level, a tutorial, a refund or a quest.
#pragma once
#include "engine/component.h"
#include "framework/shell/api/navigation_views.h"
#include "platform/network/throttled_action.h"

namespace Lexaro {

class LobbyErrands : public Tracked {
public:
    explicit LobbyErrands(Component& scene) : _scene(scene) {}
    void Start();  // called once, when the lobby has been loaded

    bool IsFirstLoad() const { return _isFirstLoad; }  // the home view hasn't been shown yet
    // Fetches news from the server, unless that was done a short while ago.
    void FetchNews();
    void OnHomeShown();  // the home view's panel begins to move in
    void OnLeftHome() { _delayedCheck.Stop(); }
    void OnArrived(NavigationViews view);  // the view's panel has stopped moving

private:
    void RefreshGames();
    void RefreshEverythingElse();
    void OnSettingsRefreshed();
    void WelcomePlayer();
    bool CheckLobbyTriggers();
    void ShowStepsOrNews();
    void ShowQuest();
    bool ShowFirstTimeSteps();
    bool CanShowLobbyFtues() const;
    void PreloadOpponents();
    void RunWhenIdle(Function<void()> check);

    Component& _scene;
    bool _isFirstLoad = true;
    bool _hasBeenHome = false;          // the player has been in the home lobby since the program's start
    bool _isWaitingForLeagues = false;  // nothing was shown, because the league's results come first
    // The player has come home with a popup open. WelcomePlayer is called when the popup has closed.
    bool _isWelcomeDue = false;
    bool _isLinkPending = false;  // a link is about to take the player to another place
    int _levelTries = 0;  // how often WelcomePlayer has been put off because the player's levels were missing
    // ShowLevelup hasn't answered yet. Meanwhile OnArrived may be called again for the same arrival.
    bool _isShowingLevels = false;
    ThrottledAction _gameListPoller{[this] { RefreshGames(); }, TimeSpan::FromSeconds(12)};
    ThrottledAction _lobbyPoller{[this] { RefreshEverythingElse(); }, TimeSpan::FromMinutes(2)};
    RoutineHandle _delayedCheck;
    Routines _quest;
    Connections _connections;
};

}

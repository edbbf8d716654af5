// The player himself at the top of the lobby, and the way back from a panel that has no tab.
#pragma once
#include "framework/mvvm/observable_behaviour.h"
#include "framework/shell/api/navigation_views.h"
#include "metagame/api/player_model.h"

namespace Lexaro {

class LobbyHeaderVM final : public ObservableBehaviour {
    void Fields(ObservableBinder& binder) override;
    void OnStarted() override;
    void ShowPlayer();

    void OnNavigationUpdated(NavigationViews view);
    void OnNavigationArrow();
    void OnNavigateToProfile();  // the avatar opens it; this only reports

    Observable<Ref<LexaroPlayerModel>> _self;
    Observable<Text> _displayName, _level;
    Observable<bool> _avatarHasPicture{true}, _showNavigationArrow;
    Observable<Action<>> _onNavigationArrow{{this, &LobbyHeaderVM::OnNavigationArrow}};
    Observable<Action<>> _onNavigateToProfile{{this, &LobbyHeaderVM::OnNavigateToProfile}};
    Connections _connections;
};

}

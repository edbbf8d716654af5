// The lobby's header: the avatar, name and level of the player, and a back button on panels without a tab.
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
    void OnNavigateToProfile();  // the avatar itself opens the profile

    Observable<Ref<LexaroPlayerModel>> _self;
    Observable<Text> _displayName, _level;
    Observable<bool> _avatarHasPicture{true}, _showNavigationArrow;
    Observable<Action<>> _onNavigationArrow{{this, &LobbyHeaderVM::OnNavigationArrow}};
    Observable<Action<>> _onNavigateToProfile{{this, &LobbyHeaderVM::OnNavigateToProfile}};
    Connections _connections;
};

}

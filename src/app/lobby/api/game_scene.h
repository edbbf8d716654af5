// The component at the root of a scene that the navigation leads to: the lobby, the board, a minigame.
#pragma once
#include "base/answer.h"
#include "framework/shell/api/navigation_model.h"

namespace Lexaro {

struct GameDetailDto;

// A scene stays loaded while others are shown. It is hidden until the player enters it.
class IGameScene {
public:
    virtual ~IGameScene() = default;

    virtual SceneStates State() const = 0;
    virtual void OnNavigationUpdated(const Ref<NavigationModel>& nav) = 0;
    // Callers may pass any UNLOAD state at any time. Each change raises a SceneStateChangedEvent.
    virtual void ChangeState(SceneStates state) = 0;
    virtual void OnBackButton(const Ref<NavigationModel>& nav) = 0;
    // Changes to the state ENTER. Answers true when the scene is shown, before the scene itself navigates.
    // `quick`: it doesn't fade in. `deeplink`: the player has followed a link from outside the program.
    virtual void Enter(Ref<GameDetailDto> game, Answer<bool> callback, bool quick, bool deeplink) = 0;
};

}

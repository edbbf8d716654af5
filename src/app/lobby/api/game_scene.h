// The component at the root of a scene that the navigation leads to: the lobby, the board, a minigame.
#pragma once
#include "base/answer.h"
#include "framework/shell/api/navigation_model.h"

namespace Lexaro {

struct GameDetailDto;

// It stays loaded while others are shown, and is out of sight until it is entered.
class IGameScene {
public:
    virtual ~IGameScene() = default;

    virtual SceneStates State() const = 0;
    virtual void OnNavigationUpdated(const Ref<NavigationModel>& nav) = 0;
    // any UNLOAD at any time; each change raises SceneStateChangedEvent
    virtual void ChangeState(SceneStates state) = 0;
    virtual void OnBackButton(const Ref<NavigationModel>& nav) = 0;
    // Goes to ENTER and answers, before it asks for another navigation: true once it is shown.
    virtual void Enter(Ref<GameDetailDto> game, Answer<bool> callback, bool quick, bool deeplink) = 0;
};

}

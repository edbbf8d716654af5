// Loads the scenes of the lobby, the board and the minigames, and keeps them. The player is in one at a time.
#pragma once
#include "app/lobby/api/game_scene.h"
#include "framework/assets/api/asset_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

class Scenes : public Tracked {
public:
    enum Kind { Lobby, Board, Tumbler, WordFind, Count };
    static std::optional<Kind> OfRoute(NavigationRoute route);
    static std::optional<Kind> OfMinigame(NavigationViews view);

    IGameScene* Get(Kind kind) const { return _slots[kind].scene.Get(); }  // null until it is loaded

    // Both answer at once if the scene is loaded. Otherwise Load loads it, and WaitFor only waits until
    // another caller has loaded it.
    void Load(Kind kind, Answer<bool> loaded);
    void WaitFor(Kind kind, Answer<bool> loaded);

    void HideAllExcept(const IGameScene* visibleScene, bool popupOpen);  // hides the other scenes
    void UnloadMinigames();
    void ForgetScenes();  // called at a restart, which destroys all scenes

private:
    struct Slot {
        Weak<IGameScene> scene;
        bool loading = false;
        std::vector<Answer<bool>> callbacks;
    };
    static AssetConfig AssetOf(Kind kind);
    void OnLoaded(Kind kind, Scene* loaded);

    std::array<Slot, Count> _slots;
    int _restarts = 0;  // to unload a scene that was requested before a restart
    Service<IAssetService> _assets;
};

}

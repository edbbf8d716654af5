// The scenes that places live in: loaded once, kept side by side, and entered one at a time.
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

    IGameScene* Get(Kind kind) const { return _slots[kind].scene.Get(); }  // null unless it is loaded

    // Both answer at once for a loaded scene. Await begins no load: it hears of the next.
    void Load(Kind kind, Answer<bool> loaded);
    void Await(Kind kind, Answer<bool> loaded);

    void MoveOutAllBut(const IGameScene* kept, bool popupOpen);
    void DropMinigames();
    void Forget();  // they go with the restart

private:
    struct Slot {
        Weak<IGameScene> scene;
        bool loading = false;
        std::vector<Answer<bool>> waiting;
    };
    static AssetConfig ConfigOf(Kind kind);
    void OnLoaded(Kind kind, Scene* loaded);

    std::array<Slot, Count> _slots;
    int _restarts = 0;  // a scene that was asked for before the last one comes too late
    Service<IAssetService> _assets;
};

}

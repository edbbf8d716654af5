// The root component of the match screen. It stays loaded between
// matches. For each match, it creates a board and a board manager.
#pragma once
#include "app/lobby/api/game_scene.h"
#include "framework/assets/api/asset_config.h"
#include "framework/assets/api/asset_context.h"
#include "match/board/manager/base_board_manager.h"

namespace Engine {
class CanvasGroup;
class RawImage;
class Texture;
}

namespace Lexaro {

class BoardScene final : public Component, public IGameScene, public IAssetContextHolder {
public:
    BoardScene();
    ~BoardScene() override;
    static void Describe(PartFields& f);

    SceneStates State() const override { return _state; }
    void Enter(Ref<GameDetailDto> game, Answer<bool> callback, bool quick, bool deeplink) override;
    void ChangeState(SceneStates state) override;
    void OnNavigationUpdated(const Ref<NavigationModel>&) override {}
    void OnBackButton(const Ref<NavigationModel>&) override {}
    Text GetAssetContext() const override { return BaseBoardManager::AssetContext; }

    IBoardManager* BoardManager() const;  // null outside a match

private:
    struct Match;

    void OnStarted() override;
    void OnDestroyed() override { Unload(); }

    Routine EnterMatch(Ref<GameDetailDto> game, Answer<bool> callback, bool quick, bool followsMatch);
    Routine LoadHeader(AssetConfig header);
    bool LoadMatch(const Ref<GameDetailDto>& game);
    void ShowBackground(GameMode mode);
    // Called when the match can't be shown: leads the player to the lobby.
    void AbortEntry(const Answer<bool>& callback);
    Routine PlayOutro();
    void Unload();
    void Hide();
    void ShowPreviousMatch(const Ref<Texture>& picture);  // null hides it

    Routine Animate(float seconds, Function<void(float)> step);
    // Also shrinks and lowers the match a little while it is partly visible.
    void SetOpacity(float opacity);

    BoardViews _views;
    Weak<CanvasGroup> _screen;  // the whole match screen
    Weak<Node> _content;  // everything except the background
    Weak<Node> _rooms;  // the backgrounds: shows the child with the name of the game's mode, or the first
    Weak<RawImage> _last;  // a picture of a match that fades out, or over which the next one slides in

    SceneStates _state = SceneStates::NONE;
    std::unique_ptr<Match> _match;
    Weak<Node> _customHeader;  // for modes with a header of their own
    RoutineHandle _transition;
    Connection _keys;
};

}

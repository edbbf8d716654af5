// The root of the match screen. It stays loaded; for each game that is entered it makes a board and its manager.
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

    Routine Entry(Ref<GameDetailDto> game, Answer<bool> callback, bool quick, bool follows);
    Routine LoadHeader(AssetConfig header);
    bool Load(const Ref<GameDetailDto>& game);
    void ShowRoom(GameMode mode);
    void Refuse(const Answer<bool>& callback);
    Routine Outro();
    void Unload();
    void Hide();
    void ShowLast(const Ref<Texture>& picture);  // null: no more

    Routine Animate(float seconds, Function<void(float)> step);
    void Fade(float shown);

    BoardViews _views;
    Weak<CanvasGroup> _screen;  // all that is seen
    Weak<Node> _content;  // all but what lies behind it:
    Weak<Node> _rooms;  // one of these, called like its mode, or else the first
    Weak<RawImage> _last;  // the match before, as it was left, until the next one lies on it

    SceneStates _state = SceneStates::NONE;
    std::unique_ptr<Match> _match;
    Weak<Node> _customHeader;  // of a mode that has its own
    RoutineHandle _transition;
    Connection _keys;
};

}

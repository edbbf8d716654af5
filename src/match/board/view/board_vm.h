// The board and the player's rack on the screen: the root of the template "gamemodes/lexaro/board/Board".
//
//   board.Bind(Make<LexaroBoardModel>());
//   board.InitTiles(match);   // from now on, shows the match's tiles and squares
//   board.Clear();            // before the match is destroyed
//
// Points are in units of the whole board, from its middle.
#pragma once
#include "framework/mvvm/view_model.h"
#include "match/board/view/board_camera.h"
#include "match/board/view/long_tap_module.h"

namespace Engine {
class Template;
}

namespace Lexaro {

class BoardModel;
class GridLayout3D;
class SquareVM;
class TileVM;

class LexaroBoardVM final : public ViewModel<LexaroBoardModel> {
public:
    static void Describe(PartFields& f);

    void InitTiles(BoardModel& board);
    void Clear();
    bool IsReady() const { return bool(_board); }
    void RefreshSquares();  // after premiums have changed
    // Darkens everything except what is highlighted or was just played.
    void SetDarkenBoard(bool darken) { _darkenBoard.Set(darken); }

    // ---- Zooming. If the board is locked or the player has turned zooming off, it only zooms out. ----

    bool CanZoom() const;
    bool IsZoomedIn() const { return _zoomState == ZoomState::ZOOM_IN; }
    // `onComplete` is also called if the board doesn't zoom.
    void ChangeState(ZoomState zoom, Function<void()> onComplete = {}, Vec2 focus = {});
    void ZoomOut() { ChangeState(ZoomState::ZOOM_OUT); }
    void ZoomIn(Vec2 focus) { ChangeState(ZoomState::ZOOM_IN, {}, focus); }
    // Zooms in on a tile that a finger has laid, and on its words. For the mouse and the keyboard, the board
    // moves only if a tile was laid out of sight.
    void FollowPlacement(int square, std::vector<int> wordSquares);
    void StopFollowing();  // zooms out again, unless the player has zoomed in

    void SetLocked(bool locked) { _isLocked = locked; }
    void SetPermanentLock(bool locked) { _permanentLock = locked; }
    Function<bool()> AreBoostersPendingToFinish;  // if true, the board is locked, too

    void RegisterCallback(Function<void(ZoomState)> callback) { _onZoomStateChange = std::move(callback); }
    void RegisterTapCallback(Function<void(int square)> callback) { _onTapCallback = std::move(callback); }
    // Called when the player clicks a tile on the rack.
    void RegisterRackCallback(Function<void(TileModel&)> callback) { _onRackCallback = std::move(callback); }
    void RegisterLongTapCallback(Function<void(const std::vector<Text>& words)> callback) {
        _onLongTapCallback = std::move(callback);
    }

    // ---- The player's gestures. These points are in world coordinates. ----

    void ZoomAt(ZoomState zoom, Vec2 point);  // the point stays where it is on the screen
    void MoveFocus(Vec2 from, Vec2 to);
    void MoveTween(Vec2 from, Vec2 to);  // the player lets go of the board; this was the last movement
    bool IsOnWord(Vec2 point) const;
    void OnLongTapStart(Vec2 point);
    void OnLongTapTrigger();
    void OnLongTapCancel();
    void OnTapTrigger(Vec2 point);
    void OnRackClicked(TileModel& tile);

    bool IsInWindow(Vec2 point) const;

protected:
    void Fields(ObservableBinder& binder) override;
    void OnModelBind() override;
    void OnLateTick() override;

private:
    void UpdateTileViews();
    void MergePlayedTiles();
    void FitGround();
    void UpdateDarkness();

    bool IsLocked() const;
    bool CanLongTap() const;
    Vec2 ToBoard(Vec2 world) const;
    Engine::Rect AreaAround(const std::vector<int>& squares) const;
    void HighlightCollectedTiles(TileAnimationType animation);
    Routine FollowAfterDelay(int square, std::vector<int> wordSquares);
    Routine CallWhenCameraRests(Function<void()> onComplete);

    Weak<GridLayout3D> _boardGrid, _rackGrid;
    Weak<BoardCamera> _cameraToMove;
    Weak<RectTransform> _window, _ground;
    Weak<Node> _squaresLayer;
    Ref<Template> _squareTemplate;

    Observable<ZoomState> _zoomState;
    Observable<bool> _darkenBoard;
    float _darkness = 0;  // follows _darkenBoard gradually, from 0 to 1
    bool _isLocked = false, _permanentLock = false;
    bool _isFollowing = false;  // FollowPlacement() has zoomed in

    Weak<BoardModel> _board;
    std::vector<Weak<SquareVM>> _squares;
    std::map<const TileModel*, Weak<TileVM>> _tiles;
    std::vector<int> _mergedSquares;  // squares whose tiles are drawn as one shape
    LongTapModule _longTap;

    Function<void(ZoomState)> _onZoomStateChange;
    Function<void(int)> _onTapCallback;
    Function<void(TileModel&)> _onRackCallback;
    Function<void(const std::vector<Text>&)> _onLongTapCallback;
    Connection _tilesChanged;
    Routines _routines;
    RoutineHandle _following;
};

}

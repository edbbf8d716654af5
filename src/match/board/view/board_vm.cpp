/*
 * Shows one match on the screen: it keeps a view for each square and tile, moves the board's
 * camera, and turns gestures into callbacks. InitTiles() ties these views to a match and Clear()
 * unties them. In between, a listener follows the list of tiles, and OnLateTick() brings stamps,
 * ground and darkness up to date. Requests to zoom meet in ChangeState(), which checks the locks,
 * while panning moves the camera directly. Delayed work runs in _routines, so that Clear() can
 * stop it before _board becomes null.
 */
#include "match/board/view/board_vm.h"

#include "engine/parts.h"
#include "engine/template.h"
#include "match/board/tiles/tile_touch.h"
#include "match/board/tiles/tile_vm.h"
#include "match/board/view/drop_targets.h"
#include "match/board/view/match_place.h"
#include "match/board/view/square_vm.h"
#include "match/board/view/stamp.h"
#include "match/core/board_model.h"

namespace Lexaro {

using enum ZoomState;

void LexaroBoardVM::Describe(PartFields& f) {
    PART_FIELDS(f, LexaroBoardVM, _boardGrid, _rackGrid, _cameraToMove, _window, _ground, _squaresLayer,
        _squareTemplate);
}

void LexaroBoardVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _zoomState, _darkenBoard);
    ViewModel::Fields(binder);
}

// Sets the state directly instead of through ChangeState(), so the camera jumps rather than glides
// and the zoom callback isn't called.
void LexaroBoardVM::OnModelBind() {
    ViewModel::OnModelBind();
    _zoomState.Set(ZOOM_OUT);
    _cameraToMove->Jump(ZOOM_OUT, {});
    _darkenBoard.Set(false);
}

// ---- Squares and tiles ----

void LexaroBoardVM::InitTiles(BoardModel& board) {
    // Makes a second call possible: the listener and views of the previous match must go before
    // _board points to the new one.
    Clear();
    _board = &board;
    if (auto* place = _boardGrid->node->GetInParents<MatchPlace>()) place->SetSquares(board.Squares.Width);
    _boardGrid->Arrange(board.Squares.Width, board.Squares.Height, TileLayer::BOARD);
    _rackGrid->Arrange(BoardTiles::RackPositions, 1, TileLayer::RACK);
    RefreshSquares();
    // The listener handles later changes of the list. The call after it makes the views of the
    // tiles that are there already.
    _tilesChanged = board.Tiles.Tiles.AddListener([this](auto&) { UpdateTileViews(); }, false);
    UpdateTileViews();
    MergePlayedTiles();
}

void LexaroBoardVM::Clear() {
    // This also drops an `onComplete` that still waits for the camera; it is then not called.
    _routines.StopAll();
    _tilesChanged = {};
    _longTap.ClearCollectedWords();
    for (auto& [tile, view] : std::exchange(_tiles, {})) {
        if (view) view->Remove();
    }
    // Square views are only unbound, not destroyed, because RefreshSquares() uses them again for
    // the next match.
    for (auto& square : _squares) square->Unbind();
    _mergedSquares.clear();
    _board = nullptr;
}

void LexaroBoardVM::RefreshSquares() {
    auto& squares = _board->Squares;
    // The number of views only grows. After a board of 225 squares, one of 121 creates no views
    // and leaves 104 of them inactive.
    while (std::ssize(_squares) < squares.Count()) {
        _squares.push_back(_squareTemplate->Instantiate(_squaresLayer.Get()).Get<SquareVM>());
    }
    for (int index = 0; auto& view : _squares) {
        view->node->SetActive(squares.Contains(index));
        view->Show(squares.GetSquare(index), _board->Tiles);
        ++index;
    }
}

// Keeps one view for each tile of the match: makes new ones, and removes those whose tile has gone.
void LexaroBoardVM::UpdateTileViews() {
    auto oldViews = std::exchange(_tiles, {});
    for (auto tile : _board->Tiles.Tiles) {
        // Taking the entry out means that whatever is left in `oldViews` belongs to tiles that
        // have gone. If A and B had views and the list is now B and C, B keeps its view, C gets a
        // new one, and A's is removed below. The keys are raw pointers that other methods
        // dereference, so an entry mustn't outlive its tile.
        auto existingView = oldViews.extract(tile.Get());
        _tiles[tile.Get()] =
            existingView && existingView.mapped() ? existingView.mapped().Get() : &TileVM::Show(tile, *node);
    }
    for (auto& [tile, view] : oldViews) {
        if (view) view->Remove();
    }
}

void LexaroBoardVM::OnLateTick() {
    if (!_board) return;
    // A view may have been destroyed together with the panel that its tile was in.
    if (std::ranges::any_of(_tiles, [](auto& tile) { return !tile.second; })) UpdateTileViews();
    // From here on views are used without a test for null, which is why lost ones are replaced
    // first. UpdateDarkness() has to follow MergePlayedTiles(), as it asks which views are
    // stamped.
    for (auto& [tile, view] : _tiles) view->RetryPlacement();
    MergePlayedTiles();
    FitGround();
    UpdateDarkness();
}

// The ground is as large as the board's squares, but never larger than the frame around the window.
void LexaroBoardVM::FitGround() {
    auto& squares = _board->Squares;
    const Vec2 frame = _ground->node.Parent()->Rect()->Size();
    const Vec2 board = _cameraToMove->Rect()->Size();
    const float scale = _cameraToMove->Place()->scale->x / float(std::max(squares.Width, squares.Height));
    // The margin between frame and board stays the same while the board's part is scaled. With a
    // frame of 1100, a board of 1000, camera scale 1 and 15 × 10 squares, the height is 1100 -
    // 1000 + 1000 * 10 / 15, about 767. At scale 2 the result would exceed 1100 and is cut to
    // that.
    _ground->sizeDelta = Vec2{std::min(frame.x, frame.x - board.x + board.x * scale * float(squares.Width)),
        std::min(frame.y, frame.y - board.y + board.y * scale * float(squares.Height))};
}

void LexaroBoardVM::MergePlayedTiles() {
    std::vector<int> mergedSquares;
    bool isUpToDate = true;
    for (auto& [tile, view] : _tiles) {
        if (view->IsStampable()) mergedSquares.push_back(tile->Index);
        isUpToDate &= view->IsStampable() == view->IsStamped();
    }
    // Both tests are needed: the list shows that a tile has come, gone or moved, and the flag
    // finds a new view that has no stamp yet although the squares are the same. After any change
    // all stamps are calculated again, since each one depends on the whole set of squares.
    if (isUpToDate && mergedSquares == _mergedSquares) return;
    _mergedSquares = std::move(mergedSquares);
    for (auto& [tile, view] : _tiles) {
        view->SetStamp(view->IsStampable()
                ? std::optional(StampCalculateData::Calculate(tile->Index, _mergedSquares, _board->Squares))
                : std::nullopt);
    }
}

void LexaroBoardVM::UpdateDarkness() {
    constexpr float fadeSeconds = 0.25f, darkestLight = 0.74f;
    // The tick that brings _darkness back to 0 still passes through the loops, so full light is
    // restored before this return takes effect.
    if (_darkness == 0 && !_darkenBoard) return;
    // A frame of 0.05 s changes the value by 0.2, so a full fade takes five such frames. Halfway,
    // the light is 0.87.
    _darkness = std::clamp(_darkness + (_darkenBoard ? 1 : -1) * Frame::Delta() / fadeSeconds, 0.f, 1.f);
    const float light = Lerp(1.f, darkestLight, _darkness);
    const Color dark{light, light, light, 1};
    for (auto& square : _squares) {
        const bool isHighlighted = square->HasModel() && square->Model()->Layer == SquareLayer::HIGHLIGHT;
        square->SetLight(isHighlighted ? Color() : dark);
    }
    for (auto& [tile, view] : _tiles) {
        const bool isInBestWord = tile->AnimateState == TileAnimationType::BOARD_SCHOLAR_ONBOARD;
        const bool isDark = view->IsStamped() && tile->VisualState == TileVisualState::DEFAULT_BOARD &&
            !tile->IsHighlightLayer && !isInBestWord;
        view->SetLight(isDark ? dark : Color());
    }
}

// ---- Zooming ----

bool LexaroBoardVM::CanZoom() const {
    return HasModel() && LexaroBoardModel::GetCanZoom();
}

bool LexaroBoardVM::IsLocked() const {
    // Prevents zooming in, but not zooming out. Panning looks only at _isLocked, so the other two
    // conditions don't stop it.
    return _isLocked || _permanentLock || (AreBoostersPendingToFinish && AreBoostersPendingToFinish());
}

void LexaroBoardVM::ChangeState(ZoomState zoom, Function<void()> onComplete, Vec2 focus) {
    // A follow that still waits out its delay mustn't override this newer request.
    _following.Stop();
    if (zoom != _zoomState && (zoom == ZOOM_OUT || (CanZoom() && !IsLocked()))) {
        _isFollowing = false;
        _cameraToMove->Glide(zoom, zoom == ZOOM_IN ? Model()->ClampFocus(focus) : Vec2(), 0.2f);
        // The state is set before the callback runs, so IsZoomedIn() already gives the new answer
        // there.
        _zoomState.Set(zoom);
        if (_onZoomStateChange) _onZoomStateChange(zoom);
    }
    if (onComplete) _routines.Start(CallWhenCameraRests(std::move(onComplete)));
}

// Waits for the camera, not for one certain glide: if another glide starts in the meantime, the
// wait goes on until that ends too.
Routine LexaroBoardVM::CallWhenCameraRests(Function<void()> onComplete) {
    while (_cameraToMove->IsGliding()) co_await NextFrame();
    onComplete();
}

void LexaroBoardVM::FollowPlacement(int square, std::vector<int> wordSquares) {
    auto* target = _boardGrid->GetDropTarget(square);
    const bool isOutOfSight = IsZoomedIn() && target && !IsInWindow(target->Middle());
    // If the board is about to follow another tile of a typed word, it follows this one instead.
    const bool shouldFollow = TileTouch::WasLastDragByFinger() || isOutOfSight || _following.IsRunning();
    // Must come after `shouldFollow` is worked out, which asks whether the previous follow is
    // still running.
    _following.Stop();
    if (shouldFollow) _following = _routines.Start(FollowAfterDelay(square, std::move(wordSquares)));
}

Routine LexaroBoardVM::FollowAfterDelay(int square, std::vector<int> wordSquares) {
    co_await Seconds(0.2);
    // Lets go of the handle first, because ZoomIn() below leads to _following.Stop(), which would
    // otherwise hit this very routine.
    _following = {};
    // The player holds the next tile already, and the board mustn't move away under it.
    if (TileTouch::IsDragging()) co_return;
    auto tile = AreaAround({square});
    wordSquares.push_back(square);
    const Vec2 focus = Model()->CalculateSlidePosition(
        IsZoomedIn() ? _cameraToMove->Focus() : tile.Center(), tile, AreaAround(wordSquares));
    // ChangeState() ignores a state that is already set, so the camera is moved directly.
    // _isFollowing stays as it is: a board that the player zoomed in isn't zoomed out by
    // StopFollowing().
    if (IsZoomedIn()) {
        _cameraToMove->Glide(ZOOM_IN, focus, 0.3f);
        co_return;
    }
    ZoomIn(focus);
    // Read after the call, since ZoomIn() clears the flag and may refuse to zoom.
    _isFollowing = IsZoomedIn();
}

void LexaroBoardVM::StopFollowing() {
    _following.Stop();
    if (_isFollowing) ZoomOut();
}

// The area around these squares, with room for one more tile to each side.
Rect LexaroBoardVM::AreaAround(const std::vector<int>& squares) const {
    Vec2 low{1e9f, 1e9f};
    Vec2 high = -low;
    for (int index : squares) {
        auto* target = _boardGrid->GetDropTarget(index);
        if (!target) continue;
        Vec2 middle = target->Rect()->anchoredPosition;
        // Half a tile plus a whole one: at scale 0.5 a tile measures 50 units, and the reach is
        // 75.
        float reach = 1.5f * TileDropTarget::Size * target->Place()->scale->x;
        low = {std::min(low.x, middle.x - reach), std::min(low.y, middle.y - reach)};
        high = {std::max(high.x, middle.x + reach), std::max(high.y, middle.y + reach)};
    }
    // If no square has a cell, `low` is still above `high`, and the result is an empty area.
    return low.x < high.x ? Engine::Rect::Between(low, high) : Engine::Rect();
}

// ---- The player's gestures ----

Vec2 LexaroBoardVM::ToBoard(Vec2 world) const {
    return _cameraToMove->Place()->ToLocal(world).Flat();
}

bool LexaroBoardVM::IsInWindow(Vec2 point) const {
    return _window->WorldRect().Contains(point);
}

void LexaroBoardVM::ZoomAt(ZoomState zoom, Vec2 point) {
    ChangeState(zoom, {}, _window->ToLocal(point).Flat() * (1 - LexaroBoardModel::SCALE_PERCENTAGE));
}

void LexaroBoardVM::MoveFocus(Vec2 from, Vec2 to) {
    if (!IsZoomedIn() || _isLocked) return;
    // The difference is `from` minus `to`, so that the board goes along with the finger: a drag to
    // the right moves the focus to the left.
    _cameraToMove->Jump(
        ZOOM_IN, Model()->CalculatePosition(ToBoard(from) - ToBoard(to), _cameraToMove->Focus()));
}

void LexaroBoardVM::MoveTween(Vec2 from, Vec2 to) {
    if (!IsZoomedIn()) return;
    Vec2 focus = _cameraToMove->Focus();
    auto fling = _isLocked ? std::nullopt : Model()->CalculateAcceleration(ToBoard(from) - ToBoard(to));
    Vec2 end = Model()->ClampFocus(focus + fling.value_or(Vec2()));
    // Without a fling, or when locked, the camera still glides to the clamped focus, in 0.2 s.
    _cameraToMove->Glide(ZOOM_IN, end, std::max(0.2f, fling ? Model()->CalculateTime(end - focus) : 0));
}

bool LexaroBoardVM::CanLongTap() const {
    return _board && (!_board->Tiles.IsBusy || _board->IsGameOver());
}

bool LexaroBoardVM::IsOnWord(Vec2 point) const {
    // Uses a module of its own, so that merely asking doesn't replace the words collected in
    // _longTap.
    return CanLongTap() &&
        LongTapModule().CollectWordsNearBoardIndex(_board->Tiles, _boardGrid->GetIndexFromPosition(point));
}

void LexaroBoardVM::OnLongTapStart(Vec2 point) {
    if (!CanLongTap()) return;
    _longTap.CollectWordsNearBoardIndex(_board->Tiles, _boardGrid->GetIndexFromPosition(point));
    HighlightCollectedTiles(TileAnimationType::LONG_TAP_HIGHLIGHT_START);
}

void LexaroBoardVM::OnLongTapTrigger() {
    // Copied first, because OnLongTapCancel() clears the collected words. The highlight ends even
    // if the callback isn't called.
    auto words = _longTap.GetWordsCollected();
    OnLongTapCancel();
    if (CanLongTap() && !words.empty() && _onLongTapCallback) _onLongTapCallback(words);
}

void LexaroBoardVM::OnLongTapCancel() {
    HighlightCollectedTiles(TileAnimationType::LONG_TAP_HIGHLIGHT_END);
    _longTap.ClearCollectedWords();
}

void LexaroBoardVM::HighlightCollectedTiles(TileAnimationType animation) {
    for (auto& tile : _longTap.GetCollectedTiles()) tile->SetAnimationState(animation, true);
}

void LexaroBoardVM::OnTapTrigger(Vec2 point) {
    if (CanLongTap() && _onTapCallback) _onTapCallback(_boardGrid->GetIndexFromPosition(point));
}

void LexaroBoardVM::OnRackClicked(TileModel& tile) {
    if (_onRackCallback) _onRackCallback(tile);
}

}

#include "match/board/tiles/tile_touch.h"

#include "engine/painter.h"
#include "framework/assets/api/lexaro_audio_config.h"
#include "match/board/tiles/tile_animator.h"
#include "match/board/tiles/tile_vm.h"
#include "match/board/view/board_vm.h"
#include "match/board/view/drop_targets.h"

namespace Lexaro {

using enum TileLayer;

namespace {

constexpr float RackMargin = 28;  // a tile that is dropped this close to a rack still goes to it
// A tile has to be this far inside the rack before the other tiles make room for it. They shouldn't do so for
// a tile that leaves the rack at an angle.
constexpr float PushMargin = 14;
constexpr double MaxTapSeconds = 0.2, MaxClickSeconds = 0.5;

float CellSize(TileLayer layer) {
    auto* cell = TileDropManager::GetDropTarget(layer, 0);
    return cell ? cell->Rect()->WorldRect().width : TileDropTarget::Size;
}

}

TileModel& TileTouch::Model() const {
    return *node->Get<TileVM>()->Model();
}

bool TileTouch::IsDragging() {
    return _dragInstance && _dragInstance->IsInHand();
}

bool TileTouch::IsInHand() const {
    return _dragInstance == this && node->Get<TileVM>()->HasModel() && Model().DragState;
}

bool TileTouch::IsExchanged() const {
    return Model().VisualState == TileVisualState::TAPPY_TAP_SWAP;
}

bool TileTouch::CanPickUp() const {
    if (!node->Get<TileVM>()->HasModel()) return false;
    auto& tile = Model();
    return tile.IsPlayable && tile.IsMovable && !tile.IsBusy() && !tile.DragState &&
        tile.VisualState != TileVisualState::DISABLE;
}

// Offers the tile to the pointer, if the player can pick it up. All other tiles let the pointer through to
// the board.
void TileTouch::OnDraw(Painter& painter) {
    if (!painter.IsPicking() || !CanPickUp()) return;
    if (Rect()->LocalRect().Contains(painter.camera.ScreenToLocal(painter.TouchedPoint(), *Place()))) {
        painter.OfferHit(*this, *Place());
    }
}

// ---- Picking up ----

void TileTouch::OnPointerDown(PointerEvent& event) {
    using enum TileVisualState;
    if (Input::Touches().size() > 1 || !CanPickUp()) return;
    auto& tile = Model();
    _dragInstance = this;
    _pointer = event.pointer;
    _isFinger = event.pointer != Input::Mouse;
    _pointerDownTime = Frame::RealNow();
    _wasHeldUp = tile.AnimateState == TileAnimationType::EXCHANGE_TILE_ESCROW;
    _grip = (Place()->WorldPosition() - Camera::Of(*node).ScreenToWorld(event.position)).Flat();
    _size = Rect()->WorldRect().width;
    tile.SetVisualState(tile.VisualState == EXCHANGE_SALE || tile.VisualState == EXCHANGE_ESCROW
            ? TAPPY_TAP_SWAP
            : TAPPY_TAP_BOARD);
    tile.DragStart();
    LexaroAudioConfig::PlaySound(LexaroAudioType::TilePickup);
}

// ---- Carrying ----

void TileTouch::OnLateTick() {
    if (!IsInHand()) return;
    if (Model().IsBusy()) return Model().DragCancel(TileAnimationType::ANIMATE, /*recallToRack=*/false);
    auto touch = std::ranges::find(Input::Touches(), _pointer, &Touch::id);
    FollowPointer(
        touch == Input::Touches().end() ? Input::MousePosition() : touch->position, Frame::RealDelta());
}

void TileTouch::OnDisabled() {
    if (!node->ActiveInHierarchy() && IsInHand()) _dragInstance = nullptr;
}

Vec2 TileTouch::TilePosition(Vec2 screen) const {
    return Camera::Of(*node).ScreenToWorld(screen).Flat() + _grip;
}

// The tile follows the pointer at once. Only its size and its distance from the pointer change gradually.
void TileTouch::FollowPointer(Vec2 screen, float seconds) {
    const Spot spot = FindSpot(TilePosition(screen));
    const float ease = 1 - std::exp(-seconds * 18);
    _size = Lerp(_size, SizeOver(spot), ease);
    if (spot.layer == BOARD && Model().UndoLayer != BOARD) {
        _grip = Lerp(_grip, Vec2{0, _isFinger ? TILE_DRAG_OFFSET : 0}, ease);
    }
    node->Get<TileAnimator>()->DrawInHand(
        TilePosition(screen), _size, _isFinger && spot.layer == BOARD ? 0.75f : 1);

    Model().HighlightSquareAtIndex(spot.layer == BOARD ? spot.index : -1);
    if (spot.layer == BOARD || spot.layer == VOID) return Model().ReturnPushedTiles();
    if (TileDropManager::GetGrid(spot.layer)->Contains(TilePosition(screen), -PushMargin)) {
        Model().RackPush(spot.index, spot.layer);
    }
}

// The size at which a tile in the player's hand is drawn. Over the board, a tile that is moved with the mouse
// is hardly larger than a square, so that its neighbours can be read.
float TileTouch::SizeOver(Spot spot) const {
    const float inHand = CellSize(RACK) * 1.12f;
    if (spot.layer != BOARD) return inHand;
    return std::min(inHand, CellSize(BOARD) * (_isFinger ? 2 : 1.24f));
}

// The slot of a rack or the square at this point. On the board, it is the nearest free square.
TileTouch::Spot TileTouch::FindSpot(Vec2 point) const {
    point.y += TILE_RAYCAST_OFFSET;
    for (TileLayer rack : {TILE_CONVERT_RACK, TILE_SWAP_RACK, RACK}) {
        auto* grid = TileDropManager::GetGrid(rack);
        if (grid && (rack == RACK || IsExchanged()) && grid->Contains(point, RackMargin)) {
            return {rack, grid->GetIndexFromPosition(point)};
        }
    }
    auto* grid = TileDropManager::GetGrid(BOARD);
    if (IsExchanged() || !grid || !grid->node->GetInParents<LexaroBoardVM>()->IsInWindow(point)) return {};
    return {BOARD, grid->GetIndexFromPosition(point, [&](int square) { return Model().CanLieOn(square); })};
}

// ---- Putting down ----

void TileTouch::OnPointerUp(PointerEvent& event) {
    if (!IsInHand() || event.pointer != _pointer) return;
    auto& tile = Model();
    LexaroAudioConfig::PlaySound(LexaroAudioType::TileDrop);
    Spot spot = tile.IsBusy() ? Spot() : FindSpot(TilePosition(event.position));
    if (spot.layer == BOARD || spot.layer == VOID) tile.ReturnPushedTiles();
    const bool isTap = !event.dragging &&
        (IsExchanged() ||
            Frame::RealNow() - _pointerDownTime < (_isFinger ? MaxTapSeconds : MaxClickSeconds));
    const bool isRackClick = isTap && !_isFinger && !IsExchanged() && tile.UndoLayer == RACK && !_wasHeldUp;
    if (IsExchanged() && isTap) {
        ToggleExchanged(tile);
    } else if (isTap && tile.UndoLayer == BOARD) {
        tile.RecallToRack(TileAnimationType::RECALL);
    } else if (spot.layer != VOID) {
        if (spot.layer != BOARD) tile.RackPush(spot.index, spot.layer);
        tile.Move(spot.index, spot.layer, TileAnimationType::ANIMATE);
    }
    // If the tile hasn't been put down by now, it goes back to its place.
    tile.DragCancel(TileAnimationType::ANIMATE, /*recallToRack=*/false);
    if (isRackClick) {
        TileDropManager::GetGrid(BOARD)->node->GetInParents<LexaroBoardVM>()->OnRackClicked(tile);
    }
}

void TileTouch::ToggleExchanged(TileModel& tile) {
    auto isOpen = [](TileLayer rack) {
        auto* grid = TileDropManager::GetGrid(rack);
        return grid && grid->node->ActiveInHierarchy();
    };
    TileLayer to = RACK;
    if (tile.UndoLayer == RACK) to = isOpen(TILE_SWAP_RACK) ? TILE_SWAP_RACK : TILE_CONVERT_RACK;
    if (isOpen(to)) tile.TryMoveRack(to, TileAnimationType::ANIMATE);
}

}

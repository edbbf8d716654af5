#include "match/board/view/board_gestures.h"

#include "engine/camera.h"
#include "engine/parts.h"
#include "match/board/tiles/tile_touch.h"
#include "match/board/view/board_vm.h"

namespace Lexaro {

using enum ZoomState;

void BoardGestures::Describe(PartFields& f) {
    PART_FIELDS(f, BoardGestures, _board);
}

Vec2 BoardGestures::ToWorld(Vec2 screen) const {
    return Camera::Of(*node).ScreenToWorld(screen).Flat();
}

// ---- Taps ----

void BoardGestures::OnPointerDown(PointerEvent& event) {
    EndLongTap();
    _showingWords.Stop();
    if (Input::Touches().size() > 1) return;
    _board->OnLongTapStart(ToWorld(event.position));
    _longTap = After(LongTapSeconds, [this] { _board->OnLongTapTrigger(); });
}

void BoardGestures::OnPointerUp(PointerEvent& event) {
    const bool isTap = _longTap.IsRunning() && !event.dragging;
    EndLongTap();
    if (isTap) HandleTap(ToWorld(event.position), event.pointer != Input::Mouse);
}

void BoardGestures::EndLongTap() {
    _longTap.Stop();
    _board->OnLongTapCancel();
}

// A double tap of a finger zooms. The mouse has a wheel for that, and each of its clicks on a square turns
// the typed word.
void BoardGestures::HandleTap(Vec2 point, bool isFinger) {
    constexpr float maxDistance = 48;  // between the taps of a double tap
    const bool isSecond = isFinger && Frame::RealNow() - _lastTap.time < DoubleTapSeconds &&
        (point - _lastTap.point).Length() < maxDistance;
    _lastTap = isSecond ? Moment() : Moment{point, Frame::RealNow()};
    // Has to be asked before the tap is handled, which may lay a tile here.
    const bool asksForWords = !isSecond && _board->IsOnWord(point);
    if (isSecond) {
        _board->ZoomAt(_board->IsZoomedIn() ? ZOOM_OUT : ZOOM_IN, point);
    } else {
        _board->OnTapTrigger(point);
    }
    _showingWords.Stop();
    if (asksForWords) {
        _showingWords = After(DoubleTapSeconds, [this, point] {
            if (TileTouch::IsDragging()) return;
            _board->OnLongTapStart(point);
            _board->OnLongTapTrigger();
        });
    }
}

// ---- Drags ----

void BoardGestures::OnBeginDrag(PointerEvent& event) {
    EndLongTap();
    _frameStart = _lastMove = {ToWorld(event.pressPosition)};
}

void BoardGestures::OnDrag(PointerEvent& event) {
    if (_lastMove.time != Frame::RealNow()) _frameStart = _lastMove;
    const Vec2 from = std::exchange(_lastMove, {ToWorld(event.position), Frame::RealNow()}).point;
    if (Input::Touches().size() <= 1) _board->MoveFocus(from, _lastMove.point);
}

void BoardGestures::OnEndDrag(PointerEvent&) {
    constexpr double restSeconds = 0.08;  // after this time without a movement, the board isn't flung
    const bool wasMoving = Frame::RealNow() - _lastMove.time < restSeconds && Input::Touches().size() <= 1;
    _board->MoveTween(wasMoving ? _frameStart.point : _lastMove.point, _lastMove.point);
}

// ---- Zooming ----

void BoardGestures::OnWheel(PointerEvent& event) {
    if (event.wheel.y != 0) _board->ZoomAt(event.wheel.y > 0 ? ZOOM_IN : ZOOM_OUT, ToWorld(event.position));
}

void BoardGestures::OnTick() {
    constexpr float minSpread = 7.5f, lockSeconds = 0.5f;
    auto& touches = Input::Touches();
    // While a finger carries a tile, the palm may rest on the screen.
    if (touches.size() < 2 || TileTouch::IsDragging() || Frame::RealNow() < _pinchLock) return;
    auto& one = touches[0];
    auto& other = touches[1];
    const Vec2 apart = one.position - other.position;
    const Vec2 middle = ToWorld((one.position + other.position) / 2);
    const float spread = apart.Length() - (apart - one.delta + other.delta).Length();
    if (std::abs(spread) <= minSpread || !_board->IsInWindow(middle)) return;
    _board->ZoomAt(spread > 0 ? ZOOM_IN : ZOOM_OUT, middle);
    _pinchLock = Frame::RealNow() + lockSeconds;
}

}

/*
 * Works out where the board's focus may go, and moves the board's node there. LexaroBoardModel
 * holds the rules for drags, flings and bringing tiles into view, mostly one axis at a time.
 * BoardCamera turns a focus into a node position by negating it and multiplying it by the scale,
 * and Focus() reverses that.
 */
#include "match/board/view/board_camera.h"

#include "framework/mvvm/player_prefs_proxy.h"
#include "match/board/view/motion.h"

namespace Lexaro {

namespace {

constexpr const char* CAMERA_ZOOM_ENABLED = "lexaro_camera_zoom";
constexpr float ACCELERATION_MIN = 4, HARD_BOUNDS = 200;

float ScaleOf(ZoomState zoom) {
    return zoom == ZoomState::ZOOM_IN ? 1 / LexaroBoardModel::SCALE_PERCENTAGE : 1;
}

// Beyond the bound, only a small share of the step counts, down to none at 200 units beyond. From
// 150, a step of 20 would end 15 beyond 155, so its factor is 185 * 0.0005 = 0.0925 and the focus
// becomes 151.85.
float DragFocus(float current, float step) {
    float distanceBeyond = std::abs(current + step) - LexaroBoardModel::BOUND;
    return current + step * (distanceBeyond <= 0 ? 1 : std::max(0.f, HARD_BOUNDS - distanceBeyond) * 0.0005f);
}

// Works on one axis. Returns the nearest focus from which everything between low and high can be seen, or the
// middle between them if that doesn't fit.
float NearestFocusShowing(float focus, float low, float high) {
    // Half of what the window shows when zoomed in: 155 / 0.423 * 0.577, about 211. The size check
    // below also keeps the clamp valid, whose lower limit must not exceed its upper one.
    constexpr float reach = LexaroBoardModel::BOUND / (1 - LexaroBoardModel::SCALE_PERCENTAGE) *
        LexaroBoardModel::SCALE_PERCENTAGE;
    return high - low >= 2 * reach ? (low + high) / 2 : std::clamp(focus, high - reach, low + reach);
}

Vec2 NearestFocusShowing(Vec2 focus, const Rect& area) {
    return {NearestFocusShowing(focus.x, area.x, area.Max().x),
        NearestFocusShowing(focus.y, area.y, area.Max().y)};
}

}

bool LexaroBoardModel::GetCanZoom() {
    return PlayerPrefsProxy::GetBool(CAMERA_ZOOM_ENABLED, true);
}
void LexaroBoardModel::SetCanZoom(bool canZoom) {
    PlayerPrefsProxy::PutBool(CAMERA_ZOOM_ENABLED, canZoom);
}

Vec2 LexaroBoardModel::CalculatePosition(Vec2 step, Vec2 current) const {
    return {DragFocus(current.x, step.x), DragFocus(current.y, step.y)};
}

Vec2 LexaroBoardModel::ClampFocus(Vec2 focus) const {
    return {std::clamp(focus.x, -BOUND, BOUND), std::clamp(focus.y, -BOUND, BOUND)};
}

std::optional<Vec2> LexaroBoardModel::CalculateAcceleration(Vec2 lastStep) const {
    if (lastStep.Length() < ACCELERATION_MIN) return std::nullopt;
    return lastStep * AccelerationMultiplier;
}

float LexaroBoardModel::CalculateTime(Vec2 acceleration) const {
    return std::clamp(acceleration.Length() * AccelerationTime, 0.f, 1.f);
}

Vec2 LexaroBoardModel::CalculateSlidePosition(Vec2 current, const Rect& tile, const Rect& word) const {
    // The tile comes last so that it wins if the word doesn't fit as well.
    return ClampFocus(NearestFocusShowing(NearestFocusShowing(current, word), tile));
}

// ---- The camera ----

Vec2 BoardCamera::Focus() const {
    return -*Rect()->anchoredPosition / Place()->scale->x;
}

void BoardCamera::Jump(ZoomState zoom, Vec2 focus) {
    Glide(zoom, focus, 0);
}

void BoardCamera::Glide(ZoomState zoom, Vec2 focus, float seconds) {
    _glide.Stop();
    _glide = _routines.Start(Move(ScaleOf(zoom), focus, seconds));
}

// Position and scale change at the same rate, so that the point at which the player zooms in stays where it
// is.
Routine BoardCamera::Move(float scale, Vec2 focus, float seconds) {
    // The start is read from the node, so a glide that replaces another goes on from wherever the
    // board is.
    const Vec2 from = Rect()->anchoredPosition;
    const float fromScale = Place()->scale->x;
    co_await AnimateProgress(seconds, EquationEnum::CubicEaseOut, [&](float progress) {
        const float currentScale = Lerp(fromScale, scale, progress);
        Place()->scale = Vec3(currentScale, currentScale, 1);
        Rect()->anchoredPosition = Lerp(from, -focus * scale, progress);
    });
}

}

// Zooms and moves the board within its window. Points are in units of the whole board, from its middle.
#pragma once
#include "engine/component.h"
#include "framework/mvvm/model_base.h"

namespace Lexaro {

enum class ZoomState : int32_t { ZOOM_OUT = 0, ZOOM_IN = 1 };
ENUM_NAMES(ZoomState, ZOOM_OUT, ZOOM_IN)

// Where the camera may look, and how it gets there.
class LexaroBoardModel : public ModelBase {
public:
    // When zoomed in, the window shows this part of the board's width.
    static constexpr float SCALE_PERCENTAGE = 0.577f;
    static constexpr float BOUND = 155;  // how far from the middle the focus may be then

    static bool GetCanZoom();  // the player's choice in the menu of a match, saved on this device
    static void SetCanZoom(bool canZoom);

    float AccelerationMultiplier = 10;  // a fling goes this many times as far as the last movement
    float AccelerationTime = 0.01f;  // seconds for each unit of a fling

    // The new focus when the player drags the board by `step`. Beyond the bounds, the board follows less and
    // less.
    Vec2 CalculatePosition(Vec2 step, Vec2 current) const;
    Vec2 ClampFocus(Vec2 focus) const;
    std::optional<Vec2> CalculateAcceleration(Vec2 lastStep) const;  // none if that was too slow for a fling
    float CalculateTime(Vec2 acceleration) const;
    // The nearest focus from which the whole tile can be seen, and as much as possible of the word.
    Vec2 CalculateSlidePosition(Vec2 current, const Rect& tile, const Rect& word) const;
};

// Moves and scales its node, the board, behind the window.
class BoardCamera final : public Component {
public:
    Vec2 Focus() const;
    void Jump(ZoomState zoom, Vec2 focus);
    void Glide(ZoomState zoom, Vec2 focus, float seconds);
    bool IsGliding() const { return _glide.IsRunning(); }

private:
    Routine Move(float scale, Vec2 focus, float seconds);

    Routines _routines;
    RoutineHandle _glide;
};

}

// Turns pointer gestures in the board's window into calls of LexaroBoardVM. A drag moves the board, a tap or
// a long press shows what words mean, and the wheel, a double tap and two fingers zoom.
#pragma once
#include "engine/pointer.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

class LexaroBoardVM;

class BoardGestures final : public Component,
                            public IPointerDown,
                            public IPointerUp,
                            public IDrag,
                            public IWheel {
public:
    static constexpr float LongTapSeconds = 0.5f, DoubleTapSeconds = 0.4f;

    static void Describe(PartFields& f);
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnWheel(PointerEvent& event) override;

private:
    void OnTick() override;
    void EndLongTap();
    void HandleTap(Vec2 point, bool isFinger);
    Vec2 ToWorld(Vec2 screen) const;

    struct Moment {
        Vec2 point;
        double time = -1;
    };
    Weak<LexaroBoardVM> _board;
    RoutineHandle _longTap;
    RoutineHandle _showingWords;  // shows the tapped words, unless a second tap follows
    Moment _lastTap;
    Moment _frameStart, _lastMove;  // of a drag: where its last frame began, and where the pointer is now
    double _pinchLock = 0;  // until this time, two fingers don't zoom again
};

}

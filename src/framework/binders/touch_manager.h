// What a finger does to one element: presses, holds, moves, taps once or twice. The element gives way under it. Binders
// and code listen:
//
//   _connections += touch.TouchUp.Connect([this](TouchManager& touch) { … });   // a tap, as a rule
//
// Distances are in units of the interface.
#pragma once
#include "engine/camera.h"
#include "engine/pointer.h"
#include "framework/binders/tweener.h"

namespace Harbix {

class TouchManager : public Component,
                     public IPointerDown,
                     public IPointerUp,
                     public IPointerEnter,
                     public IPointerExit {
public:
    enum class States : int32_t { NotSet = 0, Down = 1, Moving = 2, Up = 3 };

    Signal<TouchManager&> TouchDown;
    // released, and neither dragged away nor taken over by another element
    Signal<TouchManager&> TouchUp;
    Signal<TouchManager&> TouchMove;  // each frame, once it has moved
    Signal<TouchManager&> TouchHold;
    Signal<TouchManager&> TouchHoldCanceled;  // released or moved too early for that: so does every tap
    Signal<TouchManager&> TouchEnter, TouchExit;

    // ---- The press under way, or the last one ----
    States state = States::NotSet;
    Vec2 initialLocalTouchPosition, initialWorldTouchPosition;
    Vec2 currentLocalTouchPosition, currentWorldTouchPosition;  // as of the last movement
    Vec2 deltaMovementPosition;  // that movement
    Vec2 travelVector;  // all of them
    float timeHolding = 0;
    bool isDoubleClick = false;  // the last tap was the second of two
    bool IsTouching() const { return _isTouching; }
    void InvalidateTouch();  // ends it; it counts as no tap

    // ---- Settings ----
    bool isDisabled = false;
    bool disableInteractionEffect = false, disableInteractionColorChange = false;
    bool disablePointerEnterHandler = false, disablePointerExitHandler = false;
    bool propagateTouchEvent = false;  // presses and releases also reach the next element above
    bool holdTouchOnPointerExit = false;  // a press goes on outside the element
    float triggerHoldEventAfterSeconds = 0.8f;
    Weak<Engine::Camera> cameraOverwrite;  // touches are where it sees them in its world
    void SetSensibility(float movingSensibility) { _movingSensibility = movingSensibility; }

    static void Describe(PartFields& f);
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override;

protected:
    virtual void TouchDownInteractionEffect();
    virtual void TouchUpInteractionEffect(bool valid);
    void OnTick() override;
    void OnDisabled() override;

private:
    Vec2 GetTouchPosition() const;
    Vec2 ToLocal(Vec2 touch) const { return Place()->ToLocal(touch).Flat(); }
    void Move(Vec2 to);
    void Release(bool valid);
    void CountTaps();
    template <class Handler>
    void Propagate(PointerEvent& event, void (Handler::*call)(PointerEvent&));

    float _movingSensibility = 0;  // one unit more, and the finger moves
    float _doubleTapDeltaTime = 0.5f;  // seconds
    double _lastTimeTouchUp = -1;  // of a tap that may become the first of two
    bool _isTouching = false, _pointerExited = false;
    // the first that is tapped makes the others let go
    static inline std::vector<Weak<TouchManager>> _pressedButtons;
};

}

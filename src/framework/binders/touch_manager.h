// Reports what a finger or the mouse does to an element: press, hold, move, tap once or twice. While the
// element is pressed, it looks smaller and darker. Binders and code listen to the signals:
//
//   _connections += touch.TouchUp.Connect([this](TouchManager& touch) { … });  // usually a tap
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
    // The player has released the element. Not raised after a drag, or if another element has taken over the
    // touch.
    Signal<TouchManager&> TouchUp;
    Signal<TouchManager&> TouchMove;  // raised in each frame after the first movement
    Signal<TouchManager&> TouchHold;
    Signal<TouchManager&> TouchHoldCanceled;  // released or moved before TouchHold; so every tap raises it
    Signal<TouchManager&> TouchEnter, TouchExit;

    // ---- The current press, or the last one ----
    States state = States::NotSet;
    Vec2 initialLocalTouchPosition, initialWorldTouchPosition;
    Vec2 currentLocalTouchPosition, currentWorldTouchPosition;  // after the last movement
    Vec2 deltaMovementPosition;  // the last movement
    Vec2 travelVector;  // the way from the initial position
    float timeHolding = 0;
    bool isDoubleClick = false;  // the last tap was the second of a double tap
    bool IsTouching() const { return _isTouching; }
    void InvalidateTouch();  // ends the press, which then doesn't count as a tap

    // ---- Settings ----
    bool isDisabled = false;
    bool disableInteractionEffect = false, disableInteractionColorChange = false;
    bool disablePointerEnterHandler = false, disablePointerExitHandler = false;
    bool propagateTouchEvent = false;  // also passes presses and releases to the next element above
    bool holdTouchOnPointerExit = false;  // the press goes on when the pointer leaves the element
    float triggerHoldEventAfterSeconds = 0.8f;
    Weak<Engine::Camera> cameraOverwrite;  // gives the world positions instead of the interface's camera
    void SetSensibility(float movingSensibility) { _movingSensibility = movingSensibility; }

    static void Describe(PartFields& f);
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override;

protected:
    virtual void TouchDownInteractionEffect();
    virtual void TouchUpInteractionEffect(bool isTap);
    void OnTick() override;
    void OnDisabled() override;

private:
    Vec2 GetTouchPosition() const;
    Vec2 ToLocal(Vec2 touch) const { return Place()->ToLocal(touch).Flat(); }
    void ReportMove(Vec2 to);
    void EndPress(bool isTap);
    void DetectDoubleTap();
    template <class Handler>
    void Propagate(PointerEvent& event, void (Handler::*call)(PointerEvent&));

    float _movingSensibility = 0;  // the finger must move more than one unit farther than this
    float _doubleTapDeltaTime = 0.5f;  // seconds
    double _lastTimeTouchUp = -1;  // when a tap ended that may be the first of a double tap; −1: none
    bool _isTouching = false, _pointerExited = false;
    // All pressed elements. When one of them is tapped, the presses of the others are invalidated.
    static inline std::vector<Weak<TouchManager>> _pressedButtons;
};

}

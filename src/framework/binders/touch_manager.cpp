#include "framework/binders/touch_manager.h"

#include "engine/parts.h"
#include "framework/binders/color_multiplier.h"

namespace Harbix {

Vec2 TouchManager::GetTouchPosition() const {
    auto& camera = cameraOverwrite ? *cameraOverwrite : Camera::Interface();
    return camera.ScreenToWorld(Vec3(Input::MousePosition(), -camera.Place()->position->z)).Flat();
}

// ---- Press ----

void TouchManager::OnPointerDown(PointerEvent& event) {
    if (isDisabled || _isTouching) return;
    timeHolding = 0;
    _pointerExited = false;
    _isTouching = true;
    state = States::Down;
    initialWorldTouchPosition = currentWorldTouchPosition = GetTouchPosition();
    initialLocalTouchPosition = currentLocalTouchPosition = ToLocal(currentWorldTouchPosition);
    travelVector = deltaMovementPosition = {};
    _pressedButtons.push_back(this);
    TouchDownInteractionEffect();
    TouchDown.Raise(*this);
    if (propagateTouchEvent) Propagate(event, &IPointerDown::OnPointerDown);
}

template <class Handler>
void TouchManager::Propagate(PointerEvent& event, void (Handler::*call)(PointerEvent&)) {
    for (Node* above = node->Parent(); above; above = above->Parent()) {
        for (auto* handler : above->GetAll<Handler>()) {
            if (!dynamic_cast<Component&>(*handler).IsActiveAndEnabled()) continue;
            return (handler->*call)(event);  // the handler may pass the event on in turn
        }
    }
}

// ---- Hold and move ----

void TouchManager::OnTick() {
    if (!_isTouching || isDisabled) return;
    timeHolding += Time::Delta();
    if (state == States::Down && timeHolding >= triggerHoldEventAfterSeconds) {
        state = States::NotSet;
        TouchHold.Raise(*this);
    }
    Vec2 position = GetTouchPosition();
    if (state != States::Moving) {
        if ((position - currentWorldTouchPosition).Length() <= _movingSensibility + 1) return;
        if (state == States::Down) TouchHoldCanceled.Raise(*this);
    }
    ReportMove(position);
    constexpr float maxDistance = 10;
    if (_pointerExited && !holdTouchOnPointerExit && travelVector.Length() > maxDistance) InvalidateTouch();
}

void TouchManager::ReportMove(Vec2 to) {
    state = States::Moving;
    deltaMovementPosition = to - currentWorldTouchPosition;
    currentWorldTouchPosition = to;
    currentLocalTouchPosition = ToLocal(to);
    travelVector = to - initialWorldTouchPosition;
    TouchMove.Raise(*this);
}

// ---- Release ----

void TouchManager::OnPointerUp(PointerEvent& event) {
    EndPress(!event.dragging);
    if (propagateTouchEvent) Propagate(event, &IPointerUp::OnPointerUp);
}

void TouchManager::InvalidateTouch() {
    EndPress(false);
}

void TouchManager::OnDisabled() {
    if (_isTouching) EndPress(false);
}

void TouchManager::EndPress(bool isTap) {
    // A disabled element also ignores the end of its press. The press then lasts until a later release.
    if (!_isTouching || isDisabled) {
        state = States::NotSet;
        return;
    }
    if (state == States::Down) TouchHoldCanceled.Raise(*this);
    state = States::Up;
    _isTouching = false;
    std::erase(_pressedButtons, this);
    TouchUpInteractionEffect(isTap);
    if (isTap) {
        DetectDoubleTap();
        TouchUp.Raise(*this);
        for (auto& other : std::exchange(_pressedButtons, {})) {
            if (other) other->InvalidateTouch();
        }
    }
    state = States::NotSet;
}

void TouchManager::DetectDoubleTap() {
    constexpr float maxDistance = 30;
    bool isNearStart = travelVector.Length() <= maxDistance;
    double now = Time::Unscaled();
    isDoubleClick = isNearStart && _lastTimeTouchUp >= 0 && now - _lastTimeTouchUp < _doubleTapDeltaTime;
    _lastTimeTouchUp = isNearStart && !isDoubleClick ? now : -1;
}

// ---- Under the pointer ----

void TouchManager::OnPointerEnter(PointerEvent&) {
    if (!isDisabled && !disablePointerEnterHandler && Input::IsPrimaryHeld()) TouchEnter.Raise(*this);
}

void TouchManager::OnPointerExit(PointerEvent&) {
    if (disablePointerExitHandler) return;
    _pointerExited = true;
    TouchExit.Raise(*this);
}

// ---- How the element reacts ----

static constexpr float PressedScale = 0.94f;

void TouchManager::TouchDownInteractionEffect() {
    if (disableInteractionEffect && disableInteractionColorChange) return;
    auto& tweener = node->GetOrAdd<Tweener>().Tween(0.2f).SetEquation(EquationEnum::SineEaseOut);
    if (!disableInteractionColorChange && !node->Get<ColorMultiplier>()) {
        node->Add<ColorMultiplier>().isTemporary = true;
    }
    if (!disableInteractionColorChange) tweener.ColorTo({0.85f, 0.85f, 0.85f, 1});
    if (!disableInteractionEffect) tweener.ScaleTo(PressedScale);
}

void TouchManager::TouchUpInteractionEffect(bool isTap) {
    if (disableInteractionEffect && disableInteractionColorChange) return;
    auto& tweener = node->GetOrAdd<Tweener>().Tween(0.25f).SetEquation(
        isTap ? EquationEnum::StrongBackEaseOut : EquationEnum::CubicEaseOut);
    if (!disableInteractionColorChange) tweener.ColorTo({});
    if (disableInteractionEffect) return;
    if (isTap) Place()->scale = Vec3(PressedScale, PressedScale, 1);
    tweener.ScaleTo(1);
}

void TouchManager::Describe(PartFields& f) {
    PART_FIELDS(f, TouchManager, isDisabled, disableInteractionEffect, disableInteractionColorChange,
        disablePointerEnterHandler, disablePointerExitHandler, propagateTouchEvent, holdTouchOnPointerExit,
        triggerHoldEventAfterSeconds, _movingSensibility, _doubleTapDeltaTime, cameraOverwrite);
}

}

/*
 * Shows a list item's view inside a container and animates this node in its stead. Init lends the
 * view's layout to the container, and Dispose gives it back. PlayIntro and PlayOutro only set
 * observable fields, which the template follows; its reply, or else a timeout, arrives in
 * OnIntroStateComplete. With or without a tween, an animation ends in FinishAnimation, which
 * answers the waiting caller.
 */
#include "framework/binders/view_skeleton.h"

namespace Harbix {

void ViewSkeleton::OnCreated() {
    _layoutManager = node->Parent() ? node->Parent()->GetInParents<RectLayoutManager>() : nullptr;
}

// ---- The view ----

static void SetPlace(
    RectTransform& rect, Vec2 anchorMin, Vec2 anchorMax, Vec2 offsetMin, Vec2 offsetMax, Vec2 pivot) {
    rect.pivot = pivot;
    rect.SetEdges(anchorMin, anchorMax, offsetMin, offsetMax);
}

void ViewSkeleton::Init(ViewModel<>& view) {
    if (!_container) _container = node;
    auto& rect = *view.Rect();
    _view = &view;
    // Saved for Dispose before FillParent overwrites them.
    _anchorMin = rect.anchorMin;
    _anchorMax = rect.anchorMax;
    _offsetMin = rect.offsetMin;
    _offsetMax = rect.offsetMax;
    _pivot = rect.pivot;
    SetPlace(*_container->Rect(), _anchorMin, _anchorMax, _offsetMin, _offsetMax, _pivot);
    view.node->SetParent(_container.Get(), false);
    rect.FillParent();
    rect.scale = Vec3(1, 1, 1);
    node->SetActive(true);
}

void ViewSkeleton::Dispose() {
    // The reference is weak, so the view may have been destroyed since Init.
    if (_view) {
        _view->node->SetParent(node->Parent(), false);
        SetPlace(*_view->Rect(), _anchorMin, _anchorMax, _offsetMin, _offsetMax, _pivot);
    }
    _view = nullptr;
    PlayOutro(/*tween=*/false, /*done=*/nullptr);
    node->SetActive(false);
}

// ---- Intro and outro ----

void ViewSkeleton::PlayIntro(bool tween, Answer<> done) {
    // This also answers the caller who waits for the previous animation.
    std::exchange(_onAnimationEnd, std::move(done))();
    // An item that is already shown, even halfway through its intro, goes straight to the end.
    if (!tween || !_enableIntroTweens || IsShown()) return FinishAnimation(IntroStates::INTRO_COMPLETE);
    const int introsBefore = _throttle.CountRequest(_tweenIntroDelay);
    // With 0.5 for all and 0.1 per item, the third intro in a frame waits 0.5 + 0.1 * 2 = 0.7
    // seconds. The delay is set before the state, so that it is ready when the template sees
    // INTRO.
    _introDelay.Set(_tweenIntroDelayAll + _tweenIntroDelay * float(introsBefore));
    _introState.Set(IntroStates::INTRO);
    StartTimeout(_introDelay);
}

void ViewSkeleton::PlayOutro(bool tween, Answer<> done) {
    std::exchange(_onAnimationEnd, std::move(done))();
    const bool isVisible = IsActiveAndEnabled() && IsShown();
    if (!tween || !_enableIntroTweens || !isVisible) return FinishAnimation(IntroStates::OUTRO_COMPLETE);
    _introState.Set(IntroStates::OUTRO);
    StartTimeout(0);
}

// Ends the animation if the template doesn't call _introStateComplete in time. Otherwise a removed item
// could stay on the screen.
void ViewSkeleton::StartTimeout(float delay) {
    // Empty if nobody waits, or if the template already completed the animation while the state
    // was being set.
    if (!_onAnimationEnd) return;
    constexpr float maxSeconds = 2;
    _timeout.Stop();
    _timeout = After(delay + maxSeconds, [this] { OnIntroStateComplete(); });
}

void ViewSkeleton::OnIntroStateComplete() {
    if (_introState == IntroStates::INTRO) {
        FinishAnimation(IntroStates::INTRO_COMPLETE);
    } else if (_introState == IntroStates::OUTRO) {
        FinishAnimation(IntroStates::OUTRO_COMPLETE);
    }
}

void ViewSkeleton::FinishAnimation(IntroStates state) {
    _timeout.Stop();
    _introState.Set(state);
    // Emptied before the call, so that the callback can start another animation without losing the
    // new answer.
    std::exchange(_onAnimationEnd, nullptr)();
}

// ---- Position ----

void ViewSkeleton::PlayMoveTo(int siblingIndex, bool tween) {
    node->SetSiblingIndex(siblingIndex);
    if (_layoutManager) {
        // While an intro or outro is running, the node jumps to its place.
        PlayMoveTo(_layoutManager->GetPosition(*node), tween && _introState == IntroStates::INTRO_COMPLETE);
    }
}

void ViewSkeleton::PlayMoveTo(Vec2 position, bool tween) {
    // Both coordinates are set before the event, so that the template finds the new pair.
    _positionX.Set(position.x);
    _positionY.Set(position.y);
    if (tween && _enablePositionTween) {
        _positionEvent.Raise();
    } else {
        node->Rect()->anchoredPosition = position;
    }
}

// ---- In files ----

void ViewSkeleton::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(
        binder, _introState, _introDelay, _introStateComplete, _positionEvent, _positionX, _positionY);
}

void ViewSkeleton::Describe(PartFields& f) {
    PART_FIELDS(f, ViewSkeleton, _tweenIntroDelay, _tweenIntroDelayAll, _container, _enablePositionTween,
        _enableIntroTweens);
}

}

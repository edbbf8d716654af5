// Wraps the views of a list, so that one template can animate items of all kinds. The template uses these
// fields:
//   _introState           INTRO: animate the item in, after _introDelay seconds. OUTRO: animate it out.
//   _introStateComplete   call this when either animation has ended
//   _positionEvent        move the node to the anchored position _positionX, _positionY
#pragma once
#include "framework/binders/rect_layout_manager.h"
#include "framework/mvvm/animated_view_model.h"

namespace Harbix {

class ViewSkeleton final : public ObservableBehaviour, public IAnimatedView {
public:
    enum class IntroStates : int32_t { OUTRO_COMPLETE = 0, OUTRO = 1, INTRO_COMPLETE = 2, INTRO = 3 };

    // Makes the view a child of the container, which takes over the view's place.
    void Init(ViewModel<>& view);
    // Makes the view a sibling of this node again, gives it back its own place, and hides this node.
    void Dispose();

    void PlayIntro(bool tween, Answer<> done) override;
    void PlayOutro(bool tween, Answer<> done) override;
    // Moves the node to the place that the RectLayoutManager above has for this index, if there is one.
    void PlayMoveTo(int siblingIndex, bool tween);
    void PlayMoveTo(Vec2 position, bool tween);

    static void Describe(PartFields& f);

protected:
    void Fields(ObservableBinder& binder) override;
    void OnCreated() override;
    // The caller who waits for the animation gets an answer in the next frame.
    void OnDisabled() override { _onAnimationEnd = nullptr; }

private:
    void OnIntroStateComplete();
    bool IsShown() const {
        return _introState == IntroStates::INTRO || _introState == IntroStates::INTRO_COMPLETE;
    }
    void FinishAnimation(IntroStates state);
    void StartTimeout(float delay);

    // Seconds before the intro: _tweenIntroDelayAll for every item, and _tweenIntroDelay for each item whose
    // intro was started before in the same frame.
    float _tweenIntroDelay = 0, _tweenIntroDelayAll = 0;
    bool _enablePositionTween = true, _enableIntroTweens = true;
    Weak<Node> _container;  // holds the view; if the file names none, this node does

    Observable<IntroStates> _introState;
    Observable<float> _introDelay, _positionX, _positionY;
    Observable<Action<>> _introStateComplete{{this, &ViewSkeleton::OnIntroStateComplete}};
    ObservableEvent _positionEvent;

    Weak<RectLayoutManager> _layoutManager;
    Answer<> _onAnimationEnd;
    RoutineHandle _timeout;

    Weak<ViewModel<>> _view;
    Vec2 _anchorMin, _anchorMax, _offsetMin, _offsetMax, _pivot;  // the view's own, restored by Dispose

    static inline IntroAnimation::Throttle _throttle;  // shared by all lists
};
ENUM_NAMES(ViewSkeleton::IntroStates, OUTRO_COMPLETE, OUTRO, INTRO_COMPLETE, INTRO)

}

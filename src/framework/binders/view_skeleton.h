// Goes around each view of a list, so that one template with animations serves the items of all kinds. The template
// follows these fields:
//   _introState           INTRO: bring the item in, after _introDelay seconds. OUTRO: take it out.
//   _introStateComplete   call this when either is done
//   _positionEvent        move the node to _positionX, _positionY (anchored)
#pragma once
#include "framework/binders/rect_layout_manager.h"
#include "framework/mvvm/animated_view_model.h"

namespace Harbix {

class ViewSkeleton final : public ObservableBehaviour, public IAnimatedView {
public:
    enum class IntroStates : int32_t { OUTRO_COMPLETE = 0, OUTRO = 1, INTRO_COMPLETE = 2, INTRO = 3 };

    void Init(ViewModel<>& view);  // takes the view in, and its place
    void Dispose();  // puts the view back beside itself

    void PlayIntro(bool tween, Answer<> done) override;
    void PlayOutro(bool tween, Answer<> done) override;
    // to its place in the RectLayoutManager above, if there is one
    void PlayMoveTo(int siblingIndex, bool tween);
    void PlayMoveTo(Vec2 position, bool tween);

    static void Describe(PartFields& f);

protected:
    void Fields(ObservableBinder& binder) override;
    void OnCreated() override;
    void OnDisabled() override { _callBack = nullptr; }  // whoever waits is told in the next frame

private:
    void OnIntroStateComplete();
    void End(IntroStates state);
    void Limit(float delay);

    // for each more that begins in the same frame; for all
    float _tweenIntroDelay = 0, _tweenIntroDelayAll = 0;
    bool _enablePositionTween = true, _enableIntroTweens = true;
    Weak<Node> _container;  // holds the view; none: the node itself

    Observable<IntroStates> _introState;
    Observable<float> _introDelay, _positionX, _positionY;
    Observable<Action<>> _introStateComplete{{this, &ViewSkeleton::OnIntroStateComplete}};
    ObservableEvent _positionEvent;

    Weak<RectLayoutManager> _manager;
    Answer<> _callBack;
    RoutineHandle _limit;

    Weak<ViewModel<>> _view;
    Vec2 _anchorMin, _anchorMax, _offsetMin, _offsetMax, _pivot;  // the view's own

    static inline IntroAnimation::Throttle _throttle;  // of all lists
};
ENUM_NAMES(ViewSkeleton::IntroStates, OUTRO_COMPLETE, OUTRO, INTRO_COMPLETE, INTRO)

}

// Views that appear and disappear with an animation.
#pragma once
#include "base/answer.h"
#include "engine/parts.h"
#include "framework/mvvm/view_model.h"

namespace Harbix {

class IAnimatedView {
public:
    virtual ~IAnimatedView() = default;
    // `done` is called when the animation has ended. Without `tween`, the view appears or disappears at once.
    virtual void PlayIntro(bool tween, Answer<> done) = 0;
    virtual void PlayOutro(bool tween, Answer<> done) = 0;
};

enum class IntroStates : int32_t {
    DEFAULT = 0,
    INTRO = 1,
    INTRO_COMPLETE = 2,
    OUTRO = 3,
    OUTRO_COMPLETE = 4
};
ENUM_NAMES(IntroStates, DEFAULT, INTRO, INTRO_COMPLETE, OUTRO, OUTRO_COMPLETE)

// Connects a view with the animations in its screen file. The file follows IntroState, and calls
// IntroStateComplete when an animation has ended.
class IntroAnimation : public Tracked {
public:
    // Lets intros start one after the other if they are requested in the same frame.
    struct Throttle {
        double time = -1;
        int counter = 0;
        // Returns how many intros were requested earlier in this frame, or 0 without a `delay` between them.
        int CountRequest(float delay);
    };

    Observable<IntroStates> IntroState;
    Observable<Action<>> IntroStateComplete{{this, &IntroAnimation::OnAnimationComplete}};

    bool IsIntroAnimating() const {
        return IntroState == IntroStates::INTRO || IntroState == IntroStates::OUTRO;
    }
    void PlayIntro(bool tween, Answer<> done, float delay, Throttle& throttle);
    void PlayOutro(bool tween, Answer<> done);

private:
    void OnAnimationComplete();
    void FinishPendingAnimation();
    Routine StartIntro(double delay);

    Answer<> _onAnimationEnd;
    Routines _delayedIntros;
};

template <class M = Object>
class AnimatedViewModel : public ViewModel<M>, public IAnimatedView {
public:
    void PlayIntro(bool tween, Answer<> done) override {
        _intro.PlayIntro(tween && _tweenIntro, std::move(done), _tweenIntroDelay, _throttle);
    }
    void PlayOutro(bool tween, Answer<> done) override {
        _intro.PlayOutro(tween && _tweenOutro, std::move(done));
    }
    bool IsIntroAnimating() const { return _intro.IsIntroAnimating(); }

    static void Describe(PartFields& f) {
        PART_FIELDS(f, AnimatedViewModel, _tweenIntroDelay, _tweenIntro, _tweenOutro);
    }

protected:
    void Fields(ObservableBinder& binder) override {
        binder.Field("IntroState", _intro.IntroState);
        binder.Field("IntroStateComplete", _intro.IntroStateComplete);
        ViewModel<M>::Fields(binder);
    }

private:
    IntroAnimation _intro;
    float _tweenIntroDelay = 0;  // seconds
    bool _tweenIntro = false;
    bool _tweenOutro = false;
    static inline IntroAnimation::Throttle _throttle;  // shared by all view models with this type of model
};

}

/*
 * Drives a view's intro and outro through IntroState and answers the caller once the view reports
 * the end. A new request first settles the pending one, so at most one answer is stored at a time.
 */
#include "framework/mvvm/animated_view_model.h"

namespace Harbix {

// Three requests in one frame with a delay of 0.2 return 0, 1 and 2, so the third intro starts
// after 0.4 seconds. The first request in a later frame returns 0 again.
int IntroAnimation::Throttle::CountRequest(float delay) {
    const bool isNextInFrame = time == Frame::Now() && delay > 0;
    counter = isNextInFrame ? counter + 1 : 0;
    time = Frame::Now();
    return counter;
}

void IntroAnimation::FinishPendingAnimation() {
    // Otherwise an intro that is still waiting could show the view after its outro.
    _delayedIntros.StopAll();
    std::exchange(_onAnimationEnd, nullptr)();
}

void IntroAnimation::PlayIntro(bool tween, Answer<> done, float delay, Throttle& throttle) {
    FinishPendingAnimation();
    if (IntroState == IntroStates::INTRO_COMPLETE) return done();
    if (!tween) {
        // The answer isn't stored here, so a view that completes during INTRO can't trigger it
        // early.
        IntroState.Set(IntroStates::INTRO);
        IntroState.Set(IntroStates::INTRO_COMPLETE);
        return done();
    }
    _onAnimationEnd = std::move(done);
    const int introsBefore = throttle.CountRequest(delay);
    if (introsBefore > 0) {
        _delayedIntros.Start(StartIntro(double(delay) * introsBefore));
    } else {
        IntroState.Set(IntroStates::INTRO);
    }
}

Routine IntroAnimation::StartIntro(double delay) {
    co_await Seconds(delay);
    IntroState.Set(IntroStates::INTRO);
}

void IntroAnimation::PlayOutro(bool tween, Answer<> done) {
    FinishPendingAnimation();
    if (IntroState == IntroStates::OUTRO_COMPLETE) return done();
    _onAnimationEnd = std::move(done);
    // A view without an animation calls Complete before Set returns.
    if (tween) return IntroState.Set(IntroStates::OUTRO);
    IntroState.Set(IntroStates::OUTRO_COMPLETE);
    std::exchange(_onAnimationEnd, nullptr)();
}

void IntroAnimation::OnAnimationComplete() {
    // Ignores a report that comes when no animation is running, such as a second one.
    if (!IsIntroAnimating()) return;
    IntroState.Set(
        IntroState == IntroStates::INTRO ? IntroStates::INTRO_COMPLETE : IntroStates::OUTRO_COMPLETE);
    std::exchange(_onAnimationEnd, nullptr)();
}

}

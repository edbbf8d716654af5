// Plays the animations of the versus screen. The popup starts them, and events in the animation clips call
// the other methods.
#pragma once
#include "engine/animator.h"
#include "platform/foundation/api/layers.h"
#include "platform/foundation/clock.h"

namespace Lexaro {

class MatchStartPopupAnimator final : public Component {
public:
    static void Describe(PartFields& f);

    void PlayIntro(int numPlayers, Function<void()> introComplete);
    void PlayOutro(Function<void()> outroComplete);

private:
    void PlayVSIntro() { _animatorController->SetTrigger("PlayIntroVS"); }
    void PlayUIIntro() { _animatorController->SetTrigger("PlayIntroUI"); }
    void IntroComplete();
    void OutroStart();

    Weak<Animator> _animatorController;
    Function<void()> _introCompleteCallback, _outroCompleteCallback;
    TickerTimeout _outro;
};

}

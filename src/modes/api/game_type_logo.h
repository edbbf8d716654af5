// The moving logo of a type of game: the screen that has it starts it, and hears of its end.
#pragma once
#include "framework/mvvm/observable_behaviour.h"

namespace Lexaro {

class GameTypeLogoAnimation : public ObservableBehaviour {
public:
    Action<> OnAnimationFinished;
    virtual void StartAnimation() { _startAnimation.Raise(); }

protected:
    void Fields(ObservableBinder& binder) override;

private:
    ObservableEvent _startAnimation;
    Observable<Action<>> _animationFinished{[this] {
        if (OnAnimationFinished) OnAnimationFinished();
    }};
};

}

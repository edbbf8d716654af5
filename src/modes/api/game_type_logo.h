// The animated logo of a type of game. A screen starts the animation, and is told when it has finished.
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

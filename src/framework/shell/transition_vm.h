// The states of an element that has an intro and an outro.
// After the outro, the element's node is deactivated.
#pragma once
#include "framework/mvvm/observable_behaviour.h"

namespace Harbix {

class TransitionVM final : public ObservableBehaviour {
public:
    enum class State : int32_t { NOTSET = 0, INTRO = 1, IDLE = 2, OUTRO = 3 };
    static void Describe(PartFields& f);

    void PlayIntro() { state.Set(State::INTRO); }
    void PlayIdle() { state.Set(State::IDLE); }
    void PlayOutro() { state.Set(State::OUTRO); }

protected:
    void Fields(ObservableBinder& binder) override;
    void OnCreated() override;

private:
    void OnIntroEnd() { PlayIdle(); }
    void OnOutroEnd();

    Observable<State> state;
    // Called by the views that play the intro and the outro.
    Observable<Action<>> _onIntroEnd, _onOutroEnd;
};

}

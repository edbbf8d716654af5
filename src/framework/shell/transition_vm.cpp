/*
 * Moves a bound state from intro to idle, and from outro to NOTSET, when the views call the end
 * actions.
 */
#include "framework/shell/transition_vm.h"

#include "engine/parts.h"

namespace Harbix {

void TransitionVM::Describe(PartFields& f) {
    f.Method("PlayIntro", &TransitionVM::PlayIntro);
    f.Method("PlayIdle", &TransitionVM::PlayIdle);
    f.Method("PlayOutro", &TransitionVM::PlayOutro);
}

void TransitionVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, state, _onIntroEnd, _onOutroEnd);
}

void TransitionVM::OnCreated() {
    _onIntroEnd.Set({this, &TransitionVM::OnIntroEnd});
    _onOutroEnd.Set({this, &TransitionVM::OnOutroEnd});
}

void TransitionVM::OnOutroEnd() {
    // The state is reset while the node is still active.
    state.Set(State::NOTSET);
    node->SetActive(false);
}

}

// A state that tells from which to which it changes.
#pragma once
#include "base/signal.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

template <class T>
class SimpleStateMachine {
public:
    Signal<T, T> StateChanged;  // previous, new

    explicit SimpleStateMachine(T state) : _state(state) {}
    T State() const { return _state; }
    void ChangeState(T state) {
        if (state != _state) StateChanged.Raise(std::exchange(_state, state), state);
    }

private:
    T _state;
};

}

// Holds a state and reports its changes.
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
        if (state == _state) return;
        Call(_onExit, _state);
        const T before = std::exchange(_state, state);
        Call(_onEnter, state);
        StateChanged.Raise(before, state);
    }

    // A state has at most one callback of each kind. The exit callback runs before the state changes, and the
    // enter callback runs after that.
    void AddExitStateCallback(T state, Function<void()> callback) {
        _onExit.insert_or_assign(state, std::move(callback));
    }
    void AddEnterStateCallback(T state, Function<void()> callback) {
        _onEnter.insert_or_assign(state, std::move(callback));
    }

private:
    using Callbacks = std::map<T, Function<void()>>;
    static void Call(Callbacks& callbacks, T state) {
        if (auto found = callbacks.find(state); found != callbacks.end()) found->second();
    }

    T _state;
    Callbacks _onExit, _onEnter;
};

}

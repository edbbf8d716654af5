// A state machine whose states share one context. Each transition has a condition, which looks at the
// context. The owner must call ContextUpdate whenever the context may have changed.
//
//   StateMachine<Flow> machine(flow);
//   auto& asking = machine.AddState<Asking>();
//   auto& done = machine.AddState<Done>();
//   machine.AddTransition(asking, done, [](const Flow& flow) { return flow.answered; });
//   machine.SetInitialState(asking);
#pragma once
#include "base/function.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

template <class T>
class StateMachine {
public:
    class State {
    public:
        virtual ~State() = default;
        virtual void OnInit() {}  // Context() can be used from here on
        virtual void OnEnter() {}
        virtual void OnUpdate() {}
        virtual void OnExit() {}

    protected:
        T& Context() const { return *_context; }

    private:
        friend StateMachine;
        T* _context = nullptr;
    };
    using Condition = Function<bool(const T&)>;

    explicit StateMachine(T& context) : _context(context) {}

    template <std::derived_from<State> S, class... Args>
    S& AddState(Args&&... args) {
        State& state = *_states.emplace_back(std::make_unique<S>(std::forward<Args>(args)...));
        state._context = &_context;
        state.OnInit();
        return static_cast<S&>(state);
    }
    // The first transition whose condition is true is taken. Global transitions start from any state and
    // are checked before all others.
    void AddTransition(State& source, State& target, Condition canPerform) {
        _transitions.push_back({&source, &target, std::move(canPerform)});
    }
    void AddGlobalTransition(State& target, Condition canPerform) {
        _globalTransitions.push_back({nullptr, &target, std::move(canPerform)});
    }

    State* CurrentState() const { return _current; }
    // Enters the state without leaving the current one.
    void SetInitialState(State& state) {
        _current = &state;
        _current->OnEnter();
    }
    void ChangeState(State& state) {
        if (&state == _current) return;
        if (_current) _current->OnExit();
        SetInitialState(state);
    }

    // Updates the current state, then takes one transition at most.
    void ContextUpdate() {
        if (!_current) throw InvalidOperation("The state machine has no initial state");
        _current->OnUpdate();
        for (auto* transitions : {&_globalTransitions, &_transitions}) {
            for (auto& [source, target, canPerform] : *transitions) {
                if ((!source || source == _current) && canPerform(_context)) return ChangeState(*target);
            }
        }
    }

private:
    struct Transition {
        State* source;  // null: any state
        State* target;
        Condition canPerform;
    };

    T& _context;
    std::vector<std::unique_ptr<State>> _states;
    std::vector<Transition> _transitions, _globalTransitions;
    State* _current = nullptr;
};

}

// Binders that set the parameters of animators, and report when the animation that follows has ended.
#include "engine/animator.h"
#include "framework/binders/binder_tables.h"
#include "framework/binders/register.h"

namespace Harbix {

namespace {

// Copies a value of any type to one parameter of the animator. When the clip that this starts has ended, it
// calls _callback.
class AnimatorBinder final : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, AnimatorBinder, _dataSource, _callback, _parameterStateName, _sampleEnd);
    }

private:
    void OnEnabled() override {
        _animator = node->GetFirstInChildren<Animator>(true);
        _dataSource.Bind<int>([this](int value) { SetParameter(&Animator::SetInt, value); });
        _dataSource.Bind<bool>([this](bool value) { SetParameter(&Animator::SetBool, value); });
        _dataSource.BindEnum([this](int value) { SetParameter(&Animator::SetInt, value); });
        _dataSource.Bind([this] { SetParameter(&Animator::SetTrigger); });
    }
    void OnDisabled() override { _dataSource.UnBind(); }

    template <class... A>
    void SetParameter(void (Animator::*setter)(Animator::Id, A...), std::type_identity_t<A>... value) {
        if (!_animator || !_animator->IsActiveAndEnabled()) return;
        (*_animator.*setter)(_parameterStateName, value...);
        // Only the clip of the latest value leads to a callback.
        _clipWait.Stop();
        _clipWait = Start(WaitForClip());
    }
    Routine WaitForClip() {
        // Gives the animator time to enter its new state.
        co_await NextFrame();
        co_await NextFrame();
        co_await EndOfFrame();
        auto clips = _animator ? _animator->PlayingClips() : std::vector<Ref<Clip>>();
        if (!clips.empty()) {
            float length = clips[0]->length;
            if (_sampleEnd) _animator->Advance(length);
            co_await RealSeconds(length);
        }
        _callback.InvokeAction();
    }
    ObserverOf<int, bool, AnyEnum, ObservableEvent> _dataSource;
    ActionObserver _callback;
    Text _parameterStateName = "state";
    bool _sampleEnd = false;  // jumps to the end of the clip, but still waits for the clip's length
    Weak<Animator> _animator;
    RoutineHandle _clipWait;
};

class AnimatorBoolStateBinder final : public WithTarget<StateBinderBase, Animator> {
public:
    static void Describe(PartFields& f) {
        WithTarget::Describe(f, "_animator");
        PART_FIELDS(f, AnimatorBoolStateBinder, _boolName);
    }

private:
    void OnBind(bool state) override {
        _lastState = state;
        if (_target) _target->SetBool(_boolName, state);
    }
    // Unless its keepState is set, an animator loses its parameters when it is disabled.
    void OnEnabled() override {
        if (_lastState) OnBind(*_lastState);
    }
    Text _boolName;
    std::optional<bool> _lastState;
};

class AnimatorTriggerStateBinder final : public WithTarget<StateBinderBase, Animator> {
public:
    static void Describe(PartFields& f) {
        WithTarget::Describe(f, "_animator");
        PART_FIELDS(f, AnimatorTriggerStateBinder, _triggerName);
    }

private:
    void OnBind(bool state) override {
        if (state && _target) _target->SetTrigger(_triggerName);
    }
    Text _triggerName;
};

// Sets a parameter of the animator to a number. When the animator has reached _callbackState, the binder
// resets the parameter to 0 and calls _callback.
class AnimatorStateBinder final : public WithTarget<StateBinderBase, Animator> {
public:
    static void Describe(PartFields& f) {
        WithTarget::Describe(f, "_animator");
        PART_FIELDS(f, AnimatorStateBinder, _callback, _stateToChange, _allStates, _parameterStateName,
            _callbackState);
    }

private:
    void OnBind(bool state) override {
        if (!state || !_target || !node->ActiveInHierarchy()) return;
        _target->SetInt(_parameterStateName, _stateToChange);
        _stateWait.Stop();
        _stateWait = Start(WaitForCallbackState());
    }
    Routine WaitForCallbackState() {
        auto isDone = [this] { return !_target || _target->StateHash() == Animator::Hash(_callbackState); };
        do {
            co_await Until(isDone);
            if (!_target) co_return;
            _target->SetInt(_parameterStateName, 0);
            _callback.InvokeAction();
            if (_allStates) co_await Until([isDone] { return !isDone(); });
        } while (_allStates);
    }
    ActionObserver _callback;
    int _stateToChange = 0;
    // Goes on watching the animator, and calls _callback each time it reaches _callbackState.
    bool _allStates = false;
    Text _parameterStateName = "state", _callbackState = "COMPLETE";
    RoutineHandle _stateWait;
};

}

void RegisterAnimators() {
    REGISTER_PARTS(AnimatorBinder, AnimatorBoolStateBinder, AnimatorTriggerStateBinder, AnimatorStateBinder);
}

}

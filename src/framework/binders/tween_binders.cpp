// Binders that start tweens, and one that switches a node on and off after a delay.
#include "engine/label.h"
#include "engine/slider.h"
#include "framework/binders/register.h"
#include "framework/binders/state_binder_base.h"
#include "framework/binders/tweener.h"
#include "platform/foundation/log.h"

namespace Harbix {

namespace {

// ---- Sequences of a tweener ----

// Plays sequences each time the value becomes _state. Another value doesn't stop them.
class TweenerStateBinder final : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, TweenerStateBinder, _isEnabled, _state, _inverse, _control, _sequenceId,
            _sequenceLength, _repeat);
    }

private:
    void OnCreated() override {
        if (!_control) _control = node->Get<Tweener>();
        _isEnabled.BindState([this](int state) {
            if ((state == _state) != _inverse) PlayTween();
        });
        _isEnabled.Bind([this] {
            if (!_inverse) PlayTween();
        });
    }
    void PlayTween() {
        if (!_control) return;
        _control->enabled = true;
        _control->StartTweeningSequence(_sequenceId, _sequenceLength, _repeat);
    }
    ObserverOf<bool, int, AnyEnum, ObservableEvent> _isEnabled;
    int _state = 1;
    bool _inverse = false;
    Weak<Tweener> _control;  // by default the one on this node
    int _sequenceId = -1;
    unsigned _sequenceLength = 1;
    int _repeat = 0;
};

struct SequenceProperties {
    int SequenceId = -1;
    unsigned SequenceLength = 1;
    int Repeat = 0;
    static void Describe(PartFields& f) {
        PART_FIELDS(f, SequenceProperties, SequenceId, SequenceLength, Repeat);
    }
};

// Plays the sequences that belong to the value.
class MultipleTweenSequenceBinder final : public MultipleStatesBinderBase<SequenceProperties> {
public:
    static void Describe(PartFields& f) {
        MultipleStatesBinderBase::Describe(f);
        PART_FIELDS(f, MultipleTweenSequenceBinder, _control);
    }

private:
    void Bind(int i) override {
        if (!_control) _control = node->Get<Tweener>();
        if (!_control) return;
        auto& option = _properties[size_t(i)];
        _control->enabled = true;
        _control->StartTweeningSequence(option.SequenceId, option.SequenceLength, option.Repeat);
    }
    Weak<Tweener> _control;
};

// ---- After a delay ----

// Switches a node on and off after a delay. If the state changes back in the meantime, nothing happens.
class TweenActiveBinder final : public StateBinderBase {
public:
    static void Describe(PartFields& f) {
        StateBinderBase::Describe(f);
        PART_FIELDS(f, TweenActiveBinder, _target, _activeDelay, _inactiveDelay);
    }

private:
    void OnCreated() override {
        if (!_target) _target = node;
    }
    void OnEnabled() override {
        if (!HasSource()) OnBind(true);
    }
    void OnBind(bool state) override {
        _state = state;
        float delay = state ? _activeDelay : _inactiveDelay;
        auto change = [this, state] {
            if (state == _state && _target) _target->SetActive(state);
        };
        if (delay > 0 && IsActiveAndEnabled()) {
            After(delay, change);
        } else {
            change();
        }
    }
    Weak<Node> _target;
    float _activeDelay = 0.3f, _inactiveDelay = 0;
    bool _state = false;
};

}

void RegisterTweenBinders() {
    REGISTER_PARTS(Tweener);
    Assets::RegisterData<TweenerSO>("TweenerSO");
    REGISTER_PARTS(TweenerStateBinder, MultipleTweenSequenceBinder, TweenActiveBinder);
}

}

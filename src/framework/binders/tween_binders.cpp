// Binders that start tweens, or change something a while after a state.
#include "engine/label.h"
#include "engine/slider.h"
#include "framework/binders/register.h"
#include "framework/binders/state_binder_base.h"
#include "framework/binders/tweener.h"
#include "framework/mvvm/countdown.h"
#include "platform/foundation/log.h"

namespace Harbix {

namespace {

// ---- Sequences of a tweener ----

// Plays them each time the value is its state. Another value stops nothing.
class TweenerStateBinder final : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, TweenerStateBinder, _isEnabled, _state, _inverse, _control, _sequenceId, _sequenceLength,
            _repeat);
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
    Weak<Tweener> _control;  // none: the node's own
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

// Plays those that belong to the value.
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

enum class PlayOptions : int32_t { PLAY = 0, SAMPLE_END = 1, SAMPLE_START = 2 };
ENUM_NAMES(PlayOptions, PLAY, SAMPLE_END, SAMPLE_START)

struct PlayProperties {
    PlayOptions Option = PlayOptions::PLAY;
    float Delay = 0;  // seconds
    static void Describe(PartFields& f) {
        PART_FIELDS(f, PlayProperties, Option, Delay);
    }
};

// Plays all of them, or shows at once how they end or began.
class MultipleTweenStatesBinder final : public MultipleStatesBinderBase<PlayProperties> {
public:
    static void Describe(PartFields& f) {
        MultipleStatesBinderBase::Describe(f);
        PART_FIELDS(f, MultipleTweenStatesBinder, _target);
    }

private:
    void Bind(int i) override {
        if (!_target) _target = node->Get<Tweener>();
        if (!_target) return Log::Warn("Null Binder", {{"game_object", node->Path()}});
        _delayed.Stop();
        auto& option = _properties[size_t(i)];
        if (Exposes("Option") && option.Option == PlayOptions::SAMPLE_START) {
            _target->AffectTweenWithPercentage(0);
            return _target->StopTween(true);
        }
        if (Exposes("Option") && option.Option == PlayOptions::SAMPLE_END) return _target->CompleteTweeningSequence();
        if (option.Delay > 0 && IsActiveAndEnabled()) _delayed = After(option.Delay, [this] { Play(); });
        else Play();
    }
    void Play() {
        if (_target) _target->StartTweeningSequence(-1);
    }
    Weak<Tweener> _target;
    RoutineHandle _delayed;
};

// ---- After a while ----

// Switches a node on and off later. A change that is taken back meanwhile never happens.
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
        if (delay > 0 && IsActiveAndEnabled()) After(delay, change);
        else change();
    }
    Weak<Node> _target;
    float _activeDelay = 0.3f, _inactiveDelay = 0;
    bool _state = false;
};

// Slides from one value to another.
class TweenSliderStateBinder final : public StateBinderBase {
public:
    static void Describe(PartFields& f) {
        StateBinderBase::Describe(f);
        PART_FIELDS(f, TweenSliderStateBinder, _percentStart, _percentEnd, _target, _equation, _tweenDelay, _tweenTime);
    }

private:
    void OnStart() override {
        if (!_target) _target = &node->GetOrAdd<Slider>();
        _target->value = 0;
    }
    void OnBind(bool state) override {
        if (!state || !_target) return;
        float start = _percentStart.GetValue<float>(), end = _percentEnd.GetValue<float>();
        _target->value = _tweenTime > 0 ? start : end;
        if (_tweenTime <= 0) return;
        _tweener = &node->GetOrAdd<Tweener>();
        _tweener->SetEquation(_equation).SetUpdateDelegate({this, &TweenSliderStateBinder::OnUpdate}).StartToEnd(start, end).Tween(_tweenTime, _tweenDelay);
    }
    void OnUpdate() {
        if (_target) _target->value = _tweener->Value();
    }
    ObserverOf<float> _percentStart, _percentEnd;
    Weak<Slider> _target;
    EquationEnum _equation = EquationEnum::Linear;
    float _tweenDelay = 0, _tweenTime = 0.3f;
    Weak<Tweener> _tweener;
};

// Shows a text later, as it then is.
class TweenTextBinder final : public StateBinderBase {
public:
    static void Describe(PartFields& f) {
        StateBinderBase::Describe(f);
        PART_FIELDS(f, TweenTextBinder, _textSource, _target, _delayTime);
    }

private:
    void OnStart() override {
        if (!_target) _target = &node->GetOrAdd<Label>();
        _target->text = "";
    }
    void OnBind(bool state) override {
        if (!state) return;
        if (_delayTime > 0) After(_delayTime, [this] { Show(); });
        else Show();
    }
    void Show() {
        if (_target) _target->text = _textSource.IsValue<int>() ? Text(Concat(_textSource.GetValue<int>())) : _textSource.GetValue<Text>();
    }
    ObserverOf<int, Text> _textSource;
    Weak<Label> _target;
    float _delayTime = 0.3f;
};

// Raises its event when a date has come.
class TimerActivatorBinder final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, TimerActivatorBinder, _endDateTime); }

private:
    void Fields(ObservableBinder& binder) override { FIELDS(binder, _onTimeExpired); }
    void OnEnabled() override {
        _endDateTime.Bind<DateTime>([this](DateTime endsOn) { Wait(endsOn); });
        _endDateTime.Bind<std::optional<DateTime>>([this](const std::optional<DateTime>& endsOn) { Wait(endsOn.value_or(DateTime())); });
    }
    void OnDisabled() override {
        _endDateTime.UnBind();
        _timeout.Stop();
    }
    void Wait(DateTime endsOn) {
        if (endsOn != DateTime()) _timeout.Begin(endsOn, nullptr, [this] { _onTimeExpired.Raise(); });
    }
    ObserverOf<DateTime, std::optional<DateTime>> _endDateTime;
    ObservableEvent _onTimeExpired;
    Countdown _timeout;
};

}

void RegisterTweenBinders() {
    REGISTER_PARTS(Tweener);
    Assets::RegisterData<TweenerSO>("TweenerSO");
    REGISTER_PARTS(TweenerStateBinder, MultipleTweenSequenceBinder, MultipleTweenStatesBinder, TweenActiveBinder,
        TweenSliderStateBinder, TweenTextBinder, TimerActivatorBinder);
}

}

// Tweens in two parts: timers that offer a percentage from 0 to 1, and binders that change something
// according to a percentage.
#include "engine/graphic.h"
#include "engine/parts.h"
#include "engine/renderer.h"
#include "framework/binders/register.h"
#include "framework/binders/tweener.h"
#include "platform/foundation/log.h"

namespace Harbix {

namespace {

// ---- Timers ----

struct PercentPhase {
    float duration = 1, delay = 0;  // seconds

    float PercentAt(float elapsed) const {
        return duration > 0 ? std::clamp((elapsed - delay) / duration, 0.f, 1.f) : elapsed >= delay;
    }
    bool IsOver(float elapsed) const { return elapsed >= duration + delay; }
};

// The time by which timers advance in this frame. As in a Tweener, a frame that took too long counts as 0.
float TimerDelta() {
    return Time::SmoothDelta() < Tweener::MaxFrameSeconds ? Time::SmoothDelta() : 0;
}

// Runs from 0 to 1 whenever its trigger gets the value _state.
// Any other value stops it and puts it back to 0.
class TimeTweenPercent final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, TimeTweenPercent, _trigger, _state, _inverseState, _startSequenceOnEnable,
            _startOnEnableOnce, _duration, _delay, _repeat, _onCompleteObserver);
    }

private:
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _percent); }
    void OnCreated() override {
        _trigger.BindState([this](int state) { StartTimer((state == _state) != _inverseState); });
        _trigger.Bind([this] { StartTimer(!_inverseState); });
    }
    void OnEnabled() override {
        if (!_startSequenceOnEnable || _disableStartOnEnable) return;
        StartTimer(true);
        _disableStartOnEnable = _startOnEnableOnce;
    }
    void StartTimer(bool isTweening) {
        _isTweening = isTweening;
        _percent.Set(0);
        _timeElapsed = 0;
        _remainingRepeats = _repeat;
    }
    void OnTick() override {
        if (!_isTweening) return;
        _timeElapsed += TimerDelta();
        PercentPhase phase{_duration, _delay};
        if (!phase.IsOver(_timeElapsed)) return _percent.Set(phase.PercentAt(_timeElapsed));
        _timeElapsed = 0;
        _isTweening = _remainingRepeats != 0;
        if (_remainingRepeats > 0) --_remainingRepeats;
        _percent.Set(1);
        _onCompleteObserver.InvokeAction();
    }
    ObserverOf<bool, int, AnyEnum, ObservableEvent> _trigger;
    int _state = 0;
    bool _inverseState = false;
    bool _startSequenceOnEnable = false, _startOnEnableOnce = false;
    float _duration = 1, _delay = 0;
    int _repeat = 0;  // how many times it runs again; −1: without end
    ActionObserver _onCompleteObserver;
    bool _isTweening = false, _disableStartOnEnable = false;
    float _timeElapsed = 0;
    int _remainingRepeats = 0;
    Observable<float> _percent;
};

// Runs from 0 to 1 when its trigger becomes _stateIn, and back from 1 to 0 when it becomes _stateOut.
class TimeTweenPercentInOut final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, TimeTweenPercentInOut, _trigger, _durationIn, _delayIn, _stateIn,
            _onCompleteInObserver, _durationOut, _delayOut, _stateOut, _onCompleteOutObserver);
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _percent, _percentIn, _percentOut);
    }
    void OnStarted() override {
        _trigger.BindState([this](int state) { StartTimer(state == _stateIn, state == _stateOut); });
    }
    void StartTimer(bool isTweeningIn, bool isTweeningOut) {
        if (isTweeningIn && isTweeningOut) {
            return Log::Warn(" Paradox, Booth tween states cannot be true!", {{"this", node->Path()}});
        }
        _tweeningIn = isTweeningIn;
        _tweeningOut = isTweeningOut;
        _timeElapsed = 0;
    }
    void OnTick() override {
        if (!_tweeningIn && !_tweeningOut) return;
        PercentPhase phase =
            _tweeningIn ? PercentPhase{_durationIn, _delayIn} : PercentPhase{_durationOut, _delayOut};
        _timeElapsed += TimerDelta();
        const bool isOver = phase.IsOver(_timeElapsed);
        const bool isIn = _tweeningIn;
        float percent = isOver ? 1 : phase.PercentAt(_timeElapsed);
        if (isOver) _tweeningIn = _tweeningOut = false;
        _percent.Set(isIn ? percent : 1 - percent);
        auto& directionPercent = isIn ? _percentIn : _percentOut;
        directionPercent.Set(percent);
        if (!isOver) return;
        auto& onComplete = isIn ? _onCompleteInObserver : _onCompleteOutObserver;
        onComplete.InvokeAction();
    }
    StateObserver _trigger;
    float _durationIn = 1, _delayIn = 0, _durationOut = 1, _delayOut = 0;
    int _stateIn = 0, _stateOut = 0;
    ActionObserver _onCompleteInObserver, _onCompleteOutObserver;
    bool _tweeningIn = false, _tweeningOut = false;
    float _timeElapsed = 0;
    Observable<float> _percent, _percentIn, _percentOut;
};

// ---- Binders that follow a percentage ----

// A tween that follows an observed percentage instead of the time.
class TweenPercentBinder final : public Tweener {
public:
    TweenPercentBinder() { SetEquation(EquationEnum::Linear); }
    static void Describe(PartFields& f) {
        Tweener::Describe(f);
        PART_FIELDS(f, TweenPercentBinder, _percent, _invert);
        f.Field("_equation", &TweenPercentBinder::_tweenEquation);
        PART_FIELDS(f, TweenPercentBinder, _curve, _tweenTypeValues);
    }

private:
    void OnStarted() override {
        if (_tweenTypeValues.empty()) return;
        _stepsByEntry.resize(_tweenTypeValues.size());
        for (size_t i = 0; i < _stepsByEntry.size(); ++i) {
            auto& entry = _tweenTypeValues[i];
            // When the target value changes, the property moves there from its current value.
            if (entry.useObserver) {
                entry.numberObserver.BindModel(
                    [this, i](auto&) { _stepsByEntry[i] = CreateSteps(_tweenTypeValues[i]); });
            } else {
                _stepsByEntry[i] = CreateSteps(entry);
            }
        }
        _percent.Bind<float>([this](float value) {
            SetPercentage(TweenEquation::Evaluate(_tweenEquation, _invert ? 1 - value : value));
            for (auto& steps : _stepsByEntry) {
                for (auto& step : steps) step(Percentage());
            }
        });
    }
    ObserverOf<float> _percent;
    bool _invert = false;
    std::vector<TweenTypeValue> _tweenTypeValues;
    std::vector<Steps> _stepsByEntry;  // one for each of _tweenTypeValues
};

// Moves a number in the node's material between two values, according to a percentage.
class MaterialPropertyPercentBinder final : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, MaterialPropertyPercentBinder, _percent, _invert, _curve, _propertyName,
            _propertyStartValue, _propertyEndValue, _generateNewMaterial);
    }

private:
    void OnStarted() override {
        if (auto* graphic = node->Get<Graphic>()) {
            _material = PrepareMaterial(graphic->material);
        } else if (auto* renderer = node->Get<Renderer>()) {
            _material = PrepareMaterial(renderer->material);
        }
        if (_material) _percent.Bind<float>([this](float value) { OnPercentChange(value); });
    }
    // Returns the node's material: a new one if there is none, and a copy if _generateNewMaterial is set.
    Ref<Material> PrepareMaterial(Property<Ref<Material>>& owner) {
        if (!*owner) {
            owner = Make<Material>();
        } else if (_generateNewMaterial) {
            owner = (*owner)->Copy();
        }
        return owner;
    }
    void OnPercentChange(float value) {
        float t = _invert ? 1 - value : value;
        if (_curve.KeyCount() > 0) t = _curve.Evaluate(t);
        _material->Set(_propertyName, Lerp(_propertyStartValue, _propertyEndValue, t));
    }
    ObserverOf<float> _percent;
    bool _invert = false;
    Curve _curve;
    Text _propertyName;
    float _propertyStartValue = 0, _propertyEndValue = 1;
    bool _generateNewMaterial = true;  // false: changes the material itself, and so all nodes that use it
    Ref<Material> _material;
};

}

void RegisterPercentTweens() {
    REGISTER_PARTS(
        TimeTweenPercent, TimeTweenPercentInOut, TweenPercentBinder, MaterialPropertyPercentBinder);
}

}

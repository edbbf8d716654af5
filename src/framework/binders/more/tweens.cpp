// Binders that play tweens, move a slider or show a text when the observed value reaches a state.
#include "engine/label.h"
#include "engine/slider.h"
#include "framework/binders/register.h"
#include "framework/binders/state_binder_base.h"
#include "framework/binders/tweener.h"
#include "framework/mvvm/countdown.h"
#include "platform/foundation/log.h"

namespace Harbix {

namespace {

// Starts animations, or sets their end result, when an observed state arrives. One binder is told
// the index of the state and picks its play settings by it. The two others prepare their target in
// OnStart and act in OnBind when the state turns on, while an off state changes nothing. Targets
// are held weakly and tested again when a delayed step runs, since they may be gone by then.
enum class PlayOptions : int32_t { PLAY = 0, SAMPLE_END = 1, SAMPLE_START = 2 };
ENUM_NAMES(PlayOptions, PLAY, SAMPLE_END, SAMPLE_START)

struct PlayProperties {
    PlayOptions Option = PlayOptions::PLAY;
    // Used only when the sequences are played; sampling the start or the end happens at once.
    float Delay = 0;  // seconds
    static void Describe(PartFields& f) { PART_FIELDS(f, PlayProperties, Option, Delay); }
};

// Plays all sequences of a tweener, or shows its first or last state at once.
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
        // A play that still waits from an earlier state must not start after the new state has
        // been shown.
        _delayedPlay.Stop();
        auto& option = _properties[size_t(i)];
        // An Option that isn't exposed counts as PLAY, whatever its value is.
        if (Exposes("Option") && option.Option == PlayOptions::SAMPLE_START) {
            _target->AffectTweenWithPercentage(0);
            return _target->StopTween(true);
        }
        if (Exposes("Option") && option.Option == PlayOptions::SAMPLE_END) {
            return _target->CompleteTweeningSequence();
        }
        // An inactive or disabled binder skips the delay and plays at once.
        if (option.Delay > 0 && IsActiveAndEnabled()) {
            _delayedPlay = After(option.Delay, [this] { PlaySequences(); });
        } else {
            PlaySequences();
        }
    }
    void PlaySequences() {
        if (_target) _target->StartTweeningSequence(Tweener::AllSequences);
    }
    Weak<Tweener> _target;
    RoutineHandle _delayedPlay;
};

// Moves a slider from one value to another each time the state turns on.
class TweenSliderStateBinder final : public StateBinderBase {
public:
    static void Describe(PartFields& f) {
        StateBinderBase::Describe(f);
        PART_FIELDS(f, TweenSliderStateBinder, _percentStart, _percentEnd, _target, _equation, _tweenDelay,
            _tweenTime);
    }

private:
    void OnStart() override {
        if (!_target) _target = &node->GetOrAdd<Slider>();
        _target->value = 0;
    }
    void OnBind(bool state) override {
        if (!state || !_target) return;
        // Both ends are read now; later changes count only when the state turns on again.
        const float start = _percentStart.GetValue<float>();
        const float end = _percentEnd.GetValue<float>();
        // Shows the start value already during the delay. From 0.2 to 0.8 with a delay of 1 and a
        // time of 0.3, the slider stays at 0.2 for a second and reaches 0.8 after 1.3 seconds.
        _target->value = _tweenTime > 0 ? start : end;
        if (_tweenTime <= 0) return;
        _tweener = &node->GetOrAdd<Tweener>();
        _tweener->SetEquation(_equation)
            .SetUpdateDelegate({this, &TweenSliderStateBinder::OnUpdate})
            .StartToEnd(start, end)
            .Tween(_tweenTime, _tweenDelay);
    }
    void OnUpdate() {
        if (_target) _target->value = _tweener->Value();
    }
    ObserverOf<float> _percentStart, _percentEnd;
    Weak<Slider> _target;
    EquationEnum _equation = EquationEnum::Linear;
    // A _tweenTime of 0 or less sets the end value at once, and the delay is then ignored, too.
    float _tweenDelay = 0, _tweenTime = 0.3f;  // seconds
    Weak<Tweener> _tweener;
};

// Shows a text some time after the state has turned on. The text is read only then.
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
        if (_delayTime > 0) {
            After(_delayTime, [this] { ShowText(); });
        } else {
            ShowText();
        }
    }
    void ShowText() {
        if (_target) {
            // The source holds either an int, which is written out as text, or a Text, which is
            // used as it is.
            _target->text = _textSource.IsValue<int>() ? Text(Concat(_textSource.GetValue<int>()))
                                                       : _textSource.GetValue<Text>();
        }
    }
    ObserverOf<int, Text> _textSource;
    Weak<Label> _target;
    float _delayTime = 0.3f;  // seconds
};

}

void RegisterTweens() {
    REGISTER_PARTS(MultipleTweenStatesBinder, TweenSliderStateBinder, TweenTextBinder);
}

}

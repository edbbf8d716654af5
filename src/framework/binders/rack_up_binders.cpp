// Binders for numbers that count up to their new value, and for countdowns.
#include "base/culture.h"
#include "base/numbers.h"
#include "engine/label.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/assets/time_format.h"
#include "framework/binders/binder_tables.h"
#include "framework/binders/number_source.h"
#include "framework/binders/register.h"
#include "framework/binders/tweener.h"
#include "framework/mvvm/countdown.h"
#include "framework/mvvm/time_texts.h"

namespace Harbix {

namespace {

constexpr Color FlashYellow{1, 235 / 255.f, 4 / 255.f, 1};

// Animates a number in a label: the label flashes, counts from the old number to the new one, and looks as
// before again. Without _tweenOnDecrease, a lower number is shown at once. If another number comes during the
// animation, that one is shown at once, and the label flashes again.
class TextMeshUGUIRackUpBinder final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, TextMeshUGUIRackUpBinder, _text, _textString, _animationActivator);
        f.Field("_activeByDefault", &TextMeshUGUIRackUpBinder::_animationActive);
        PART_FIELDS(f, TextMeshUGUIRackUpBinder, _onComplete, _tweenTimeForRack, _tweenDelayForRack,
            _tweenEquation, _tweenTimeForScale, _tweenScale, _tweenColor, _tweenColorObserver,
            _tweenCompleteColor, _tweenCompleteColorObserver, _ignoreColorWhenDecreasing, _tweenOnDecrease,
            _allowPreset, _timer, _toCommaFormat, _toPercent, _showZero);
        f.Check(&TextMeshUGUIRackUpBinder::Check);
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _complete, _startSoundTrigger, _finishSoundTrigger, _rackUpInProgress,
            _textUpdatedSoundTrigger);
    }

    void OnCreated() override {
        _originalScale = Place()->scale->x;
        WriteNumber(0);
        _tweener = &node->Add<Tweener>();
        _tweener->SetEquation(_tweenEquation);
        _complete.Set({this, &TextMeshUGUIRackUpBinder::Complete});
        for (auto& [source, color] : {std::pair{&_tweenColorObserver, &_tweenColor},
                 {&_tweenCompleteColorObserver, &_tweenCompleteColor}}) {
            source->Bind<Color>([color](Color value) { *color = value; });
            source->Bind<std::optional<Color>>(
                [color](const std::optional<Color>& value) { *color = value.value_or(*color); });
        }
        _animationActivator.Bind<bool>([this](bool on) { _animationActive = on; });
        _animationActivator.Bind<std::optional<bool>>(
            [this](std::optional<bool> on) { _animationActive = on.value_or(_animationActive); });
        _text.Bind<float>([this](float number) { ShowNumber(SaturatedInt<int64_t>(number)); });
        _text.Bind<std::optional<float>>([this](std::optional<float> number) {
            _isInHundredths = _toPercent;
            if (number) ShowNumber(SaturatedInt<int64_t>(RoundEven(*number * (_isInHundredths ? 100 : 1))));
        });
        BindNumber(_text, [this](double number) { ShowNumber(int64_t(number)); });
        if (_toCommaFormat) {
            _localizationsUpdated = DomainEvents::RegisterDomainEventHandler<LocalizationsUpdatedEvent>(
                [this](auto&) { WriteNumber(_shownNumber); });
        }
        _textString.Bind<Text>([this](const Text& text) {
            _shownNumber = _targetNumber = ParseNumber<int>(text).value_or(0);
            WriteText(text);
        });
    }

    void ShowNumber(int64_t number) {
        if (!_animationActive) {
            _shownNumber = number;
            return WriteNumber(number);
        }
        bool isLower = number < _shownNumber;
        const bool isPreset = _allowPreset && (!_hasPreset || !IsActiveAndEnabled());
        if (!_tweenOnDecrease && (isLower || isPreset)) {
            _hasPreset = _hasPreset || number != _shownNumber;
            _tweener->StopTween(/*callOnComplete=*/false);  // it may still count up to an earlier number
            _rackUpInProgress.Set(false);
            _targetNumber = number;
            ShowTarget(isLower && _ignoreColorWhenDecreasing);
            return _onComplete.InvokeAction();
        }
        _targetNumber = number;
        const bool isShown = number == _shownNumber;
        Complete();
        if (isShown) return;
        _startSoundTrigger.Raise();
        _rackUpInProgress.Set(true);
        if (_tweenTimeForScale <= 0) return StartCounting();
        _tweener->Tween(_tweenTimeForScale)
            .ColorTo(_tweenColor)
            .ScaleTo(_tweenScale)
            .SetCompleteDelegate({this, &TextMeshUGUIRackUpBinder::StartCounting});
    }
    void StartCounting() {
        _tweener->Tween(_tweenTimeForRack, _tweenDelayForRack)
            .StartToEnd(float(_shownNumber), float(_targetNumber))
            .SetUpdateDelegate({this, &TextMeshUGUIRackUpBinder::ShowStep})
            .SetCompleteDelegate({this, &TextMeshUGUIRackUpBinder::FinishCounting});
    }
    void ShowStep() { WriteNumber(SaturatedInt<int64_t>(RoundEven(_tweener->Value()))); }
    void FinishCounting() {
        ShowTarget(false);
        _onComplete.InvokeAction();
        _finishSoundTrigger.Raise();
        _rackUpInProgress.Set(false);
    }
    void ShowTarget(bool ignoreColor) {
        _shownNumber = _targetNumber;
        WriteNumber(_shownNumber);
        if (!ignoreColor && _tweenTimeForScale > 0) {
            _tweener->Tween(_tweenTimeForScale).ColorTo(_tweenCompleteColor).ScaleTo(_originalScale);
        }
    }
    void Complete() { _tweener->StopTween(true); }

    void WriteNumber(int64_t number) {
        if (number == 0 && !_showZero) return;
        if (_timer) {
            WriteText(LongToMinutes(number));
        } else if (_toCommaFormat) {
            WriteText(Culture::Current().FormatNumber(number, "N0"));
        } else if (_toPercent) {
            WriteText(FormatPercentage(SaturatedInt(double(number) / (_isInHundredths ? 100 : 1))));
        } else {
            WriteText(Text(Concat(number)));
        }
    }
    void WriteText(const Text& text) {
        auto& label = *node->Get<Label>();
        if (label.text == text) return;
        label.text = text;
        _textUpdatedSoundTrigger.Raise();
    }
    void Check() const {
        if (!node->Get<Label>()) throw FormatError("its node has no Label");
    }

    NumberObserver _text;
    ObserverOf<Text> _textString;  // instead of _text: a text, which is shown at once
    ObserverOf<bool, std::optional<bool>> _animationActivator;
    ActionObserver _onComplete;
    ObserverOf<Color, std::optional<Color>> _tweenColorObserver, _tweenCompleteColorObserver;

    float _tweenTimeForScale = 0.2f;  // seconds for the flash, and again for the way back; 0: no flash
    float _tweenScale = 1.4f;
    Color _tweenColor = FlashYellow, _tweenCompleteColor;
    float _tweenTimeForRack = 1, _tweenDelayForRack = 0;  // seconds
    EquationEnum _tweenEquation = EquationEnum::CubicEaseOut;

    bool _animationActive = true;
    // Shows the first number that changes the label at once, and those that come while the label is hidden.
    // Has no effect with _tweenOnDecrease.
    bool _allowPreset = false;
    bool _tweenOnDecrease = false;  // also counts down to lower numbers
    bool _ignoreColorWhenDecreasing = false;

    bool _timer = false;  // the number is a time in milliseconds, shown as "02:05"
    bool _toCommaFormat = false, _toPercent = false;
    bool _showZero = true;  // false: the label doesn't change when the number is 0

    Connection _localizationsUpdated;
    Observable<Action<>> _complete;  // ends the animation at once
    ObservableEvent _startSoundTrigger, _finishSoundTrigger, _textUpdatedSoundTrigger;
    Observable<bool> _rackUpInProgress;

    Weak<Tweener> _tweener;
    int64_t _shownNumber = 0, _targetNumber = 0;
    bool _isInHundredths = false;  // both numbers are hundredths of a percent
    bool _hasPreset = false;  // a first number has changed the label
    float _originalScale = 1;
};

// Provides the time left until a date as text.
class TimerBinder final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, TimerBinder, _endDateTime, _onEnd, _rangeDisplay, _lexicalDisplay);
    }

private:
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _timeLabel); }
    void OnEnabled() override {
        _endDateTime.Bind<std::optional<DateTime>>([this](const std::optional<DateTime>& end) {
            if (end) return CountDown(*end);
            _countdown.Stop();
            _timeLabel.Set("");
        });
        _endDateTime.Bind<DateTime>([this](DateTime end) { CountDown(end); });
    }
    void OnDisabled() override {
        _endDateTime.UnBind();
        _countdown.Stop();
    }
    void CountDown(DateTime end) {
        _countdown.Begin(
            end, [this](TimeSpan left) { _timeLabel.Set(FormatTime(left, _rangeDisplay, _lexicalDisplay)); },
            [this] { _onEnd.InvokeAction(); });
    }
    ObserverOf<std::optional<DateTime>, DateTime> _endDateTime;  // UTC
    ActionObserver _onEnd;
    TimeRangeDisplay _rangeDisplay = TimeRangeDisplay::SHORT;
    bool _lexicalDisplay = false;
    Observable<Text> _timeLabel;
    Countdown _countdown;
};

}

void RegisterRackUpBinders() {
    REGISTER_PARTS(TextMeshUGUIRackUpBinder, TimerBinder);
}

}

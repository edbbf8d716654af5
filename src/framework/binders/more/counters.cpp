// Binders that move a number to a new value: with a label for each digit, on reels, or by filling an image.
#include "base/culture.h"
#include "base/numbers.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/parts.h"
#include "engine/slider.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/binders/binder_tables.h"
#include "framework/binders/moving_progress.h"
#include "framework/binders/number_source.h"
#include "framework/binders/reel_rackup.h"
#include "framework/binders/register.h"
#include "framework/binders/tweener.h"
#include "framework/mvvm/countdown.h"
#include "platform/foundation/log.h"

namespace Harbix {

namespace {

// Counts up to a number with a label for each digit. `_controlled` lists the labels, the last digit first.
class TextMeshUGUIMultiDigitRackUpBinder final : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, TextMeshUGUIMultiDigitRackUpBinder, _totalInt, _onComplete, _controlled,
            _tweenTimeForRack, _tweenDelayForRack, _tweenEquation, _tweenTimeForScale, _tweenScale,
            _tweenColor, _allowPreset, _showZero);
    }

private:
    struct Digit {
        Weak<Label> label;
        Weak<Tweener> tweener;
        Text emptyText;       // the label's original text, shown where the number has no digit
        float originalScale;
        int target = -1;  // −1: no digit
    };

    using Self = TextMeshUGUIMultiDigitRackUpBinder;
    // A handler for a Tweener. It does nothing when this binder has been destroyed.
    template <class F>
    auto WhileAlive(F call) {
        return [self = Weak<Self>(this), call] {
            if (self) call(*self);
        };
    }

    void OnCreated() override {
        for (auto& label : _controlled) {
            if (!label) continue;
            auto& tweener = label->node->Add<Tweener>().SetEquation(_tweenEquation);
            _digits.push_back({label, &tweener, label->text, label->Place()->scale->x});
        }
        BindNumber(_totalInt, [this](double number) { CountTo(int64_t(number)); });
    }
    void CountTo(int64_t number) {
        bool isShownAtOnce = number < _shownNumber || (_allowPreset && !_hasShownNumber);
        _hasShownNumber = _hasShownNumber || number != _shownNumber;
        if (number == _shownNumber && !isShownAtOnce) return;
        for (auto& digit : _digits) digit.tweener->StopTween(true);
        const int64_t previousNumber = std::exchange(_shownNumber, number);
        int64_t remainingNumber = std::max<int64_t>(number, 0);
        for (size_t i = 0; i < _digits.size(); ++i) {
            auto& digit = _digits[i];
            const bool hasDigit = remainingNumber > 0 || (i == 0 && _showZero);
            digit.target = hasDigit ? int(remainingNumber % 10) : -1;
            if (isShownAtOnce || digit.target < 0) {
                ShowFinalDigit(i);
            } else if (_tweenTimeForScale <= 0) {
                RollDigit(i, previousNumber);
            } else {
                digit.tweener->Tween(_tweenTimeForScale)
                    .ColorTo(_tweenColor)
                    .ScaleTo(_tweenScale)
                    .SetCompleteDelegate(
                        WhileAlive([i, previousNumber](Self& self) { self.RollDigit(i, previousNumber); }));
            }
            remainingNumber /= 10;
        }
        if (isShownAtOnce) _onComplete.InvokeAction();
    }
    void RollDigit(size_t i, int64_t previousNumber) {
        auto& digit = _digits[i];
        digit.tweener->Tween(_tweenTimeForRack, _tweenDelayForRack)
            .StartToEnd(float(previousNumber), float(digit.target))
            .SetUpdateDelegate(WhileAlive([i](Self& self) {
                auto& spinning = self._digits[i];
                if (spinning.label) {
                    const auto number = SaturatedInt<int64_t>(RoundEven(spinning.tweener->Value()));
                    spinning.label->text = Text(Concat(number % 10));
                }
            }))
            .SetCompleteDelegate(WhileAlive([i](Self& self) {
                self.ShowFinalDigit(i);
                if (i == 0) self._onComplete.InvokeAction();
            }));
    }
    void ShowFinalDigit(size_t i) {
        auto& digit = _digits[i];
        if (!digit.label) return;
        digit.label->text = digit.target < 0 ? digit.emptyText : Text(Concat(digit.target));
        if (_tweenTimeForScale > 0) {
            digit.tweener->Tween(_tweenTimeForScale).ColorTo({}).ScaleTo(digit.originalScale);
        }
    }
    NumberObserver _totalInt;
    ActionObserver _onComplete;
    std::vector<Weak<Label>> _controlled;
    float _tweenTimeForScale = 0.2f;  // seconds
    float _tweenScale = 1.4f;
    Color _tweenColor{1, 235 / 255.f, 4 / 255.f, 1};
    float _tweenTimeForRack = 1, _tweenDelayForRack = 0;  // seconds
    EquationEnum _tweenEquation = EquationEnum::QuadEaseOut;
    bool _allowPreset = false;  // show the first number at once
    bool _showZero = true;

    std::vector<Digit> _digits;
    int64_t _shownNumber = 0;
    bool _hasShownNumber = false;
};

// A counter that moves by whole steps. When its target has changed and lies behind it, it turns round after
// the current step. Unlike in the base class, a higher _reelTimeMultiplier makes it slower.
class ReelRackupMaster final : public ReelPreciseRackupMaster {
    void Advance(double seconds) override {
        double nextStop = _direction > 0 ? std::floor(_current) + 1 : std::ceil(_current) - 1;
        _current += seconds * _direction / (_reelTime * _reelTimeMultiplier);
        if ((_current - nextStop) * _direction < 0) return;
        _current = nextStop;
        if (int64_t(nextStop) == _target) {
            FinishCount();
        } else {
            _direction = _target > int64_t(nextStop) ? 1 : -1;
        }
    }
};

// Shows each number at once, without counting. A Text that isn't a number is ignored.
class ReelRackupSetValueBinder final : public WithTarget<Component, ReelPreciseRackupMaster> {
public:
    static void Describe(PartFields& f) {
        WithTarget::Describe(f, "_component");
        PART_FIELDS(f, ReelRackupSetValueBinder, _initialValue, _inputType);
    }

private:
    void OnCreated() override {
        WithTarget::OnStarted();
        BindNumber(_initialValue, [this](double number) {
            _target->SetInitialValue(_inputType, SaturatedInt<int64_t>(RoundEven(number)));
        });
        _initialValue.Bind<Text>([this](const Text& text) {
            if (auto number = ParseNumber<int64_t>(text)) _target->SetInitialValue(_inputType, *number);
        });
    }
    ObserverOf<Text, int, int64_t, float, std::optional<int>, AnyEnum> _initialValue;
    TimeType _inputType = TimeType::CUSTOM;
};

// Fills an Image or moves a Slider according to a progress between _minProgress and _maxProgress.
class ProgressFillImageBinder final : public MovingProgress {
public:
    static void Describe(PartFields& f) {
        MovingProgress::Describe(f);
        PART_FIELDS(f, ProgressFillImageBinder, _minProgress, _tweenTime, _onFilling, _onStoppedFilling,
            _onFillComplete, _onFillEmptied, _image, _slider, twoWay);
        f.Check(&ProgressFillImageBinder::CheckTargets);
    }

private:
    void OnStarted() override {
        if (!_image) _image = node->Get<Image>();
        if (!_slider) _slider = node->Get<Slider>();
        if (_slider && twoWay) {
            _sliderConnection = _slider->changed.Connect([this](float value) {
                if (!_isShowingProgress) _progress.InvokeAction(value);
            });
        }
        BindNumber(_minProgress, [this](double minimum) { SetLimit(_minValue, minimum); });
        _tweenTime.Bind<float>([this](float seconds) { _tweenDuration = seconds; });
        BindProgress();
    }
    void Show(float value) override {
        float fraction = _maxValue != _minValue ? (value - _minValue) / (_maxValue - _minValue) : 0;
        _isShowingProgress = true;
        if (_slider) _slider->value = fraction;
        if (_image) _image->fillAmount = fraction;
        _isShowingProgress = false;
    }
    void OnJumped(float value) override {
        if (value >= _maxValue) {
            _onFillComplete.InvokeAction();
        } else if (value > 0) {
            _onStoppedFilling.InvokeAction();
        } else {
            _onFillEmptied.InvokeAction();
        }
    }
    void OnMoving() override { _onFilling.InvokeAction(); }
    void OnArrived(float value) override {
        _onStoppedFilling.InvokeAction();
        if (value >= _maxValue) _onFillComplete.InvokeAction();
    }
    void CheckTargets() const {
        if (!_image && !_slider && !node->Get<Image>() && !node->Get<Slider>()) {
            throw FormatError("it needs an Image or a Slider");
        }
    }
    NumberObserver _minProgress;
    ObserverOf<float> _tweenTime;
    ActionObserver _onFilling, _onStoppedFilling, _onFillComplete, _onFillEmptied;
    Weak<Image> _image;
    Weak<Slider> _slider;
    // When the player moves the slider, its value is passed to the action that _progress is linked to. This
    // has no effect as long as a NumberObserver can't be linked to an action.
    bool twoWay = false;
    float _minValue = 0;
    bool _isShowingProgress = false;  // the binder itself is moving the slider
    Connection _sliderConnection;
};

}

void RegisterCounters() {
    REGISTER_PARTS(TextMeshUGUIMultiDigitRackUpBinder, ReelRackupMaster, ReelRackupSetValueBinder,
        ProgressFillImageBinder);
}

}

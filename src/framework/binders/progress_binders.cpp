// Binders that show progress, as a bar or as a text such as "3/10".
#include "base/culture.h"
#include "base/numbers.h"
#include "engine/label.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/binders/binder_tables.h"
#include "framework/binders/moving_progress.h"
#include "framework/binders/number_source.h"
#include "framework/binders/register.h"
#include "framework/binders/tweener.h"
#include "framework/mvvm/geometry.h"

namespace Harbix {

namespace {

// A bar that covers a part of its parent's width or height.
class ProgressBarBinder final : public Component {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, ProgressBarBinder, _percentage, _isVertical); }

private:
    void OnStarted() override {
        // Moves only the far anchor: if the near one is at 0, a value of 0.25 makes the bar cover
        // a quarter of the parent. The value is passed on without a clamp here.
        _percentage.Bind<float>(
            [this](float part) { SetAxis(Rect()->anchorMax, _isVertical ? &Vec2::y : &Vec2::x, part); });
    }
    ObserverOf<float> _percentage;  // 0 to 1
    bool _isVertical = false;
};

// Combines two independent inputs: progress sets the length along the main axis through Show, and
// the state sets the thickness along the other axis.
class ProgressBarTweenBinder final : public WithTarget<MovingProgress, RectTransform> {
public:
    static void Describe(PartFields& f) {
        WithTarget::Describe(f, "_control");
        PART_FIELDS(f, ProgressBarTweenBinder, _isVertical, _state, _states, _size);
    }

private:
    void OnStarted() override {
        WithTarget::OnStarted();
        _state.BindState([this](int state) {
            // For a missing state, find returns the end, so the index equals _states.size() and
            // the thickness stays as it is. With _states {2, 5} and _size {0.3, 0.6}, state 5
            // gives 0.6. The second check covers a _size that is shorter than _states.
            auto index = size_t(std::ranges::find(_states, state) - _states.begin());
            if (index < _states.size() && index < _size.size()) {
                SetAxis(_target->anchorMax, _isVertical ? &Vec2::x : &Vec2::y, _size[index]);
            }
        });
        BindProgress();
    }
    void Show(float value) override {
        if (!_target) return;
        // A maximum of 0 or less counts as 1, which avoids a division by zero and takes the value
        // itself as the fraction. Otherwise 30 of 120 gives 0.25.
        const float maxValue = _maxValue > 0 ? _maxValue : 1;
        SetAxis(_target->anchorMax, _isVertical ? &Vec2::y : &Vec2::x, value / maxValue);
    }
    bool _isVertical = false;
    // The thickness of the bar: if the value of _state is in _states, the entry of _size at the same index
    // counts, as a fraction of the parent's size.
    StateObserver _state;
    std::vector<int> _states;
    std::vector<float> _size;
};

// ---- As text ----

enum class TextDisplayStyle : int32_t { NONE = 0, PERCENT = 1, NUMBER = 2 };
ENUM_NAMES(TextDisplayStyle, NONE, PERCENT, NUMBER)

class ProgressFillTextBinder final : public WithTarget<Component, Label> {
public:
    static void Describe(PartFields& f) {
        WithTarget::Describe(f, "_control");
        PART_FIELDS(f, ProgressFillTextBinder, _progress, _maximumProgress, _displayStyle);
    }

private:
    // Holds both forms of a value, since PERCENT calculates with the number and NUMBER joins the
    // texts.
    struct ShownNumber {
        double number = 0;
        Text text;
    };
    void OnStarted() override {
        WithTarget::OnStarted();
        // The maximum is bound first, so that a progress value already there at the start finds
        // its maximum.
        BindNumberOrText(_maximumProgress, _maxNumber);
        BindNumberOrText(_progress, _currentNumber);
    }
    void BindNumberOrText(Observer& source, ShownNumber& shownNumber) {
        // The lambdas keep a reference to shownNumber beyond this call, so it must be a member and
        // not a local variable.
        BindNumber(source, [this, &shownNumber](double number) {
            // Only the text is formatted. The number keeps its fraction for the percentage.
            shownNumber = {number, Culture::Current().FormatNumber(number, "N0")};
            UpdateText();
        });
        source.Bind<Text>([this, &shownNumber](const Text& text) {
            // Text that is no number is still shown unchanged by NUMBER, but counts as 0 for
            // PERCENT.
            shownNumber = {ParseNumber<double>(text).value_or(0), text};
            UpdateText();
        });
    }
    void UpdateText() {
        // The values are stored before this check, so they stay current even without a label.
        if (!_target) return;
        if (_displayStyle == TextDisplayStyle::NUMBER) {
            _target->text = Text(Concat(_currentNumber.text, '/', _maxNumber.text));
        }
        if (_displayStyle == TextDisplayStyle::PERCENT) {
            // 3 of 10 gives 30. A maximum of 0, which also holds before one has arrived, gives 0
            // instead of a division by zero.
            _target->text = FormatPercentage(
                _maxNumber.number != 0 ? SaturatedInt(_currentNumber.number * 100 / _maxNumber.number) : 0);
        }
    }
    // Numbers, or texts, which are shown as they are.
    ObserverOf<Text, int, int64_t, float, std::optional<int>, AnyEnum> _progress, _maximumProgress;
    // With NONE, the default, UpdateText leaves the label as it is.
    TextDisplayStyle _displayStyle{};
    ShownNumber _currentNumber, _maxNumber;
};

}

void RegisterProgressBinders() {
    REGISTER_PARTS(ProgressBarBinder, ProgressBarTweenBinder, ProgressFillTextBinder);
}

}

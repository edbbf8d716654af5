// Binders that show how far something is: bars, filled pictures, "3/10".
#include "base/culture.h"
#include "base/numbers.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/slider.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/binders/binder_tables.h"
#include "framework/binders/number_source.h"
#include "framework/binders/register.h"
#include "framework/binders/tweener.h"
#include "framework/mvvm/geometry.h"
#include "platform/foundation/log.h"

namespace Harbix {

namespace {

// A bar that reaches so far across its parent.
class ProgressBarBinder final : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, ProgressBarBinder, _percentage, _isVertical);
    }

private:
    void OnStarted() override {
        _percentage.Bind<float>([this](float part) { SetAxis(Rect()->anchorMax, _isVertical ? &Vec2::y : &Vec2::x, part); });
    }
    ObserverOf<float> _percentage;  // 0 to 1
    bool _isVertical = false;
};

// ---- Progress that moves on ----

// A higher value is reached by and by; the first one and any lower one are shown at once. One that comes on the way ends
// the way: it is shown at once, too.
class MovingProgress : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, MovingProgress, _progress, _maxProgress, _tweenEquation, _tweenDuration);
    }

protected:
    virtual void Show(float value) = 0;
    virtual void Jumped(float value) { (void)value; }
    virtual void Moving() {}
    virtual void Arrived(float value) { (void)value; }

    void Follow() {
        _tweener = &node->Add<Tweener>();
        _tweener->SetEquation(_tweenEquation);
        BindNumber(_maxProgress, [this](double most) { Limit(_most, most); });
        BindNumber(_progress, [this](double value) { Take(float(value)); });
    }
    void Limit(float& limit, double value) {
        limit = float(value);
        if (_start) Show(*_start);
    }
    NumberObserver _progress, _maxProgress;
    float _most = 1;
    float _tweenDuration = 1;  // seconds

private:
    void Take(float value) {
        _end = value;
        if (!_start || value < *_start) {
            _tweener->StopTween(false);
            _start = value;
            Show(value);
            return Jumped(value);
        }
        _tweener->StopTween(true);
        if (*_start == value) return;
        _tweener->Tween(_tweenDuration).StartToEnd(*_start, value)
            .SetUpdateDelegate({this, &MovingProgress::Step}).SetCompleteDelegate({this, &MovingProgress::End});
    }
    void Step() {
        Moving();
        Show(_tweener->Value());
    }
    void End() {
        _start = _end;
        Show(_end);
        Arrived(_end);
    }
    EquationEnum _tweenEquation = EquationEnum::CubicEaseOut;
    Weak<Tweener> _tweener;
    std::optional<float> _start;  // where it rests
    float _end = 0;
};

class ProgressBarTweenBinder final : public Aimed<MovingProgress, RectTransform> {
public:
    static void Describe(PartFields& f) {
        Aimed::Describe(f, "_control");
        PART_FIELDS(f, ProgressBarTweenBinder, _isVertical, _state, _states, _size);
    }

private:
    void OnStarted() override {
        Aimed::OnStarted();
        _state.BindState([this](int state) {
            auto found = size_t(std::ranges::find(_states, state) - _states.begin());
            if (found < _states.size() && found < _size.size()) SetAxis(_target->anchorMax, _isVertical ? &Vec2::x : &Vec2::y, _size[found]);
        });
        Follow();
    }
    void Show(float value) override {
        if (_target) SetAxis(_target->anchorMax, _isVertical ? &Vec2::y : &Vec2::x, value / (_most > 0 ? _most : 1));
    }
    bool _isVertical = false;
    StateObserver _state;      // how thick the bar is:
    std::vector<int> _states;  // for these
    std::vector<float> _size;  // so much of its parent
};

class ProgressFillImageBinder final : public MovingProgress {
public:
    static void Describe(PartFields& f) {
        MovingProgress::Describe(f);
        PART_FIELDS(f, ProgressFillImageBinder, _minProgress, _tweenTime, _onFilling, _onStoppedFilling,
            _onFillComplete, _onFillEmptied, _image, _slider, twoWay);
        f.Check(&ProgressFillImageBinder::Check);
    }

private:
    void OnStarted() override {
        if (!_image) _image = node->Get<Image>();
        if (!_slider) _slider = node->Get<Slider>();
        if (_slider && twoWay) {
            _slid = _slider->changed.Connect([this](float value) {
                if (!_showing) _progress.InvokeAction(value);
            });
        }
        BindNumber(_minProgress, [this](double least) { Limit(_least, least); });
        _tweenTime.Bind<float>([this](float seconds) { _tweenDuration = seconds; });
        Follow();
    }
    void Show(float value) override {
        float part = _most != _least ? (value - _least) / (_most - _least) : 0;
        _showing = true;
        if (_slider) _slider->value = part;
        if (_image) _image->fillAmount = part;
        _showing = false;
    }
    void Jumped(float value) override { (value >= _most ? _onFillComplete : value > 0 ? _onStoppedFilling : _onFillEmptied).InvokeAction(); }
    void Moving() override { _onFilling.InvokeAction(); }
    void Arrived(float value) override {
        _onStoppedFilling.InvokeAction();
        if (value >= _most) _onFillComplete.InvokeAction();
    }
    void Check() const {
        if (!_image && !_slider && !node->Get<Image>() && !node->Get<Slider>()) throw FormatError("it needs an Image or a Slider");
    }
    NumberObserver _minProgress;
    ObserverOf<float> _tweenTime;
    ActionObserver _onFilling, _onStoppedFilling, _onFillComplete, _onFillEmptied;
    Weak<Image> _image;
    Weak<Slider> _slider;
    bool twoWay = false;  // the player's hand on the slider calls _progress
    float _least = 0;
    bool _showing = false;
    Connection _slid;
};

// ---- As text ----

enum class TextDisplayStyle : int32_t { NONE = 0, PERCENT = 1, NUMBER = 2 };
ENUM_NAMES(TextDisplayStyle, NONE, PERCENT, NUMBER)

class ProgressFillTextBinder final : public Aimed<Component, Label> {
public:
    static void Describe(PartFields& f) {
        Aimed::Describe(f, "_control");
        PART_FIELDS(f, ProgressFillTextBinder, _progress, _maximumProgress, _displayStyle);
    }

private:
    struct Side {
        double number = 0;
        Text text;
    };
    void OnStarted() override {
        Aimed::OnStarted();
        Follow(_maximumProgress, _most);
        Follow(_progress, _now);
    }
    void Follow(Observer& source, Side& side) {
        BindNumber(source, [this, &side](double number) {
            side = {number, Culture::Current().Number(number, "N0")};
            Print();
        });
        source.Bind<Text>([this, &side](const Text& text) {
            side = {ParseNumber<double>(text).value_or(0), text};
            Print();
        });
    }
    void Print() {
        if (!_target) return;
        if (_displayStyle == TextDisplayStyle::NUMBER) _target->text = Text(Concat(_now.text, '/', _most.text));
        if (_displayStyle == TextDisplayStyle::PERCENT) _target->text = FormatPercentage(_most.number != 0 ? SaturatedInt(_now.number * 100 / _most.number) : 0);
    }
    ObserverOf<Text, int, int64_t, float, std::optional<int>, AnyEnum> _progress, _maximumProgress;  // numbers, or texts that are shown as they are
    TextDisplayStyle _displayStyle{};
    Side _now, _most;
};

}

void RegisterProgressBinders() {
    REGISTER_PARTS(ProgressBarBinder, ProgressBarTweenBinder, ProgressFillImageBinder, ProgressFillTextBinder);
}

}

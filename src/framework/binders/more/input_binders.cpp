// Binders for sliders and text fields.
#include "engine/image.h"
#include "engine/input_field.h"
#include "engine/label.h"
#include "engine/slider.h"
#include "framework/binders/color_multiplier.h"
#include "framework/binders/register.h"
#include "framework/binders/touch_manager.h"

namespace Harbix {

namespace {

// A text field that starts with the view model's text. Later it only passes the player's edits to the view
// model, and doesn't show the view model's changes.
class AdvancedInputFieldBinder final : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, AdvancedInputFieldBinder, _text, _emojisEnable, _copyPasteEnable, _characterLimit,
            _submitAction, _changeTextAction);
    }

private:
    // The text is set before the handlers are connected, so this first assignment can't come back
    // through StoreEdit as if the player had typed it. Without a text in the view model, the field
    // starts empty.
    void OnStarted() override {
        auto& field = node->GetOrAdd<InputField>();
        field.text = _text.GetValue<Text>().Or("");
        _edits += field.ended.Connect([this](const Text& text, auto) { StoreEdit(text, _submitAction); });
        _edits += field.changed.Connect([this](const Text& text) { StoreEdit(text, _changeTextAction); });
        _emojisEnable.Bind<bool>([&field](bool enable) { field.emojis = enable; });
        _copyPasteEnable.Bind<bool>([&field](bool enable) { field.actionBar = enable; });
        _characterLimit.Bind<int>([&field](int limit) { field.characterLimit = limit; });
    }
    // Both handlers end here. The text is stored before the action is invoked, so an action that
    // reads the view model finds the new text there.
    void StoreEdit(const Text& text, Observer& action) {
        _text.Set(text);
        action.InvokeAction();
    }
    ObserverOf<Text> _text;
    ObserverOf<bool> _emojisEnable, _copyPasteEnable;
    ObserverOf<int> _characterLimit;
    ActionObserver _submitAction, _changeTextAction;
    Connections _edits;
};

// Works in one direction: a new number moves the slider, but a slider moved by the player doesn't
// change _percent.
class SliderBinder final : public Component {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, SliderBinder, _percent, _target); }

private:
    void OnStarted() override {
        if (!_target) _target = &node->GetOrAdd<Slider>();
        _percent.Bind<float>([this](float percent) {
            // The limits are read for each number, so changed limits count from the next number
            // on. With limits 0 and 1, a number of 1.3 puts the slider at 1. The lower limit must
            // not exceed the upper one, as std::clamp requires.
            if (_target) _target->value = std::clamp(percent, *_target->minValue, *_target->maxValue);
        });
    }
    ObserverOf<float> _percent;
    Weak<Slider> _target;
};

// Offers the number `percent`, which animation clips change, as an observable field.
class SliderPercentBinder final : public ObservableBehaviour {
public:
    float percent = 0;

    static void Describe(PartFields& f) { PART_FIELDS(f, SliderPercentBinder, percent); }

private:
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _percent); }
    // Clips write to the plain field, which tells nobody of a change, so it is copied to the
    // observable at each tick.
    void OnTick() override { _percent.Set(percent); }
    Observable<float> _percent;
};

}

void RegisterInputBinders() {
    REGISTER_PARTS(AdvancedInputFieldBinder, SliderBinder, SliderPercentBinder);
}

}

// Binders for text fields, links and tabs.
#include "engine/device.h"
#include "engine/image.h"
#include "engine/input_field.h"
#include "engine/label.h"
#include "framework/binders/binder_tables.h"
#include "framework/binders/color_multiplier.h"
#include "framework/binders/key_tap.h"
#include "framework/binders/register.h"
#include "framework/binders/touch_manager.h"
#include "framework/mvvm/keystroke_event.h"

namespace Harbix {

namespace {

// ---- Text fields ----

// Connects a text field with a text of a view model. If the player cancels an edit, no action is called.
class InputFieldBinder final : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, InputFieldBinder, _text, _twoWay, _submitAction, _endEditAction, _changeTextAction);
    }

private:
    void OnStarted() override {
        auto& field = node->GetOrAdd<InputField>();
        _edits += field.submitted.Connect([this](const Text& text) { ApplyEdit(text, _submitAction); });
        _edits += field.ended.Connect([this](const Text& text, auto) { ApplyEdit(text, _endEditAction); });
        _edits += field.changed.Connect([this](const Text& text) { ApplyEdit(text, _changeTextAction); });
        _text.Bind<Text>([&field](const Text& text) { field.text = text.Or(""); });
    }
    void ApplyEdit(const Text& text, Observer& action) {
        if (_twoWay && _text.GetValue<Text>() != text) _text.Set(text);
        if (!node->Get<InputField>()->cancelled) action.InvokeAction();
    }
    ObserverOf<Text> _text;
    bool _twoWay = true;  // what the player writes is passed to the view model
    ActionObserver _submitAction, _endEditAction, _changeTextAction;
    Connections _edits;
};

enum class FocusType : int32_t { START = 0, ON_ENABLE = 1 };
ENUM_NAMES(FocusType, START, ON_ENABLE)

// Gives the keyboard focus to the node's text field.
class InputFieldFocus final : public Component {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, InputFieldFocus, _focus); }

private:
    void OnEnabled() override {
        if (_focus == FocusType::ON_ENABLE) node->GetOrAdd<InputField>().Focus();
    }
    void OnStarted() override {
        if (_focus == FocusType::START) node->GetOrAdd<InputField>().Focus();
    }
    FocusType _focus = FocusType::START;
};

enum class AdvanceInputFieldFocusType : int32_t { ON_START = 0, ON_ENABLE = 1, DISABLED = 2 };
ENUM_NAMES(AdvanceInputFieldFocusType, ON_START, ON_ENABLE, DISABLED)

// Like InputFieldFocus, but a view model can ask for the focus, too. And if the player types while no text
// field has the focus, this one takes it.
class AdvanceInputFieldFocus final : public Component {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, AdvanceInputFieldFocus, _focusEvent, _focusType); }

private:
    void OnCreated() override {
        _focusEvent.Bind([this] { Focus(); });
    }
    void OnEnabled() override {
        if (_focusType == AdvanceInputFieldFocusType::ON_ENABLE) Focus();
        _keys = PriorityEvents<KeystrokeEvent>::RegisterHighestPriority([this](KeystrokeEvent& e) {
            if (e.Keystroke.text.Empty() || !KeyReaches(e.Keystroke, *node, *node)) return;
            Focus();
            node->Get<InputField>()->OnKeystroke(e.Keystroke);
            e.stopPropagation = true;
        });
    }
    void OnDisabled() override { _keys = {}; }
    void OnStarted() override {
        if (_focusType == AdvanceInputFieldFocusType::ON_START) Focus();
    }
    void Focus() { node->GetOrAdd<InputField>().Focus(); }
    ObserverOf<ObservableEvent> _focusEvent;
    AdvanceInputFieldFocusType _focusType = AdvanceInputFieldFocusType::ON_START;
    Connection _keys;
};

// Opens a link in the node's label when the player taps it.
class HyperLinkBinder final : public Component, public IPointerClick {
public:
    static void Describe(PartFields&) {}
    void OnPointerClick(PointerEvent& event) override {
        auto* label = node->Get<Label>();
        auto* link = label && event.camera ? label->LinkAt(event.position, *event.camera) : nullptr;
        if (link) System::OpenUrl(link->id);
    }
};

// ---- Tabs ----

// One of several tabs. It shows whether it is selected, and can't be tapped while it is.
class TabBinder final : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, TabBinder, _isEnabled, _state, _inverse, _image, _text, _text2, _activeSprite,
            _inactiveSprite, _activeImageColor, _inactiveImageColor, _activeColor, _inactiveColor);
        f.Check(&TabBinder::CheckState);
    }

private:
    void CheckState() const { _isEnabled.StateOf(_state); }
    void OnCreated() override {
        _isEnabled.BindState([this](int state) { OnValueChange(state); });
    }
    void OnValueChange(int state) {
        auto* touch = node->Get<TouchManager>();
        if (!touch) return;
        bool selected = (state == _isEnabled.StateOf(_state)) != _inverse;
        touch->enabled = !selected;
        if (_image) {
            _image->sprite = selected ? _activeSprite : _inactiveSprite;
            ColorMultiplier::SetColor(*_image, selected ? _activeImageColor : _inactiveImageColor);
        }
        for (auto& text : {_text, _text2}) {
            if (text) ColorMultiplier::SetColor(*text, selected ? _activeColor : _inactiveColor);
        }
    }
    Observer _isEnabled;  // the value of the selected tab
    Value _state = 0;     // the value of this tab
    bool _inverse = false;
    Weak<Image> _image;
    Weak<Label> _text, _text2;
    Ref<Sprite> _activeSprite, _inactiveSprite;
    Color _activeImageColor, _inactiveImageColor;  // of the image
    Color _activeColor, _inactiveColor;            // of the texts
};

}

void RegisterControlBinders() {
    REGISTER_PARTS(InputFieldBinder, InputFieldFocus, AdvanceInputFieldFocus, HyperLinkBinder, TabBinder);
    Switches("RevealStateBinder", "_target",
        [](InputField& field, bool isRevealed) { field.revealed = isRevealed; });
}

}

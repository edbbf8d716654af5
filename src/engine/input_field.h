// A line of text that a person writes. What it looks like is up to the nodes: a label, a placeholder, a background.
#pragma once
#include "engine/parts.h"
#include "engine/pointer.h"

namespace Engine {

class Label;

class InputField : public Component, public IPointerDown, public IDrag, public IKeyboard {
public:
    enum class EndReason : uint8_t { Submitted, Cancelled, FocusLost };

    Property<Text> text{this, ""};
    Property<int> characterLimit{this, 0};  // in UTF-16 units, as the server counts; 0: none
    Weak<Label> label;  // shows the text; make it one line, without rich text
    Weak<Node> placeholder;  // seen while there is no text
    bool emojis = true;  // may be written
    bool actionBar = true;  // text may be copied and pasted
    bool secret = false;  // a dot for each character; what is written can't be copied
    Color selectionColor{0.3f, 0.6f, 0.9f, 0.4f};

    bool cancelled = false;  // the last edit was, and the text is what it was before
    void Focus();  // with the cursor at the end
    void Blur() { End(EndReason::FocusLost); }
    bool Focused() const { return _focused; }
    Text Selection() const;

    ScreenEvent<Text> selected, changed, submitted;
    Signal<Text, EndReason> ended;

    static void Describe(PartFields& f);
    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnSelected(bool selected) override;
    void OnKeystroke(const Keystroke& keystroke) override;
    void OnPropertyChanged(const void* property) override;

protected:
    void OnLoaded() override { Show(); }
    void OnDisabled() override { Blur(); }
    void OnTick() override;

private:
    class Cursor;
    void End(EndReason reason);
    void Insert(std::string_view more);  // in place of what is selected
    void MoveTo(size_t place, bool select);
    size_t Next(bool word) const;
    size_t Before(bool word) const;
    size_t PlaceAt(Vec2 screen) const;
    Text Shown(std::string_view part) const;
    Engine::Rect Edge(size_t place) const;  // in the label: a line before the character there
    void Show();
    void KeepInView();

    bool _focused = false;
    Text _before;  // as it was when the edit began
    size_t _at = 0, _from = 0;  // bytes: the cursor, and where the selection began
    double _since = 0;  // of the cursor's last movement: it blinks from there
    float _shift = 0;  // how far a long text has moved aside
    Weak<Cursor> _cursor;
};
ENUM_NAMES(InputField::EndReason, Submitted, Cancelled, FocusLost)

}

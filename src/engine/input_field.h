// A line of text that the player can edit. Other nodes give it its look: a label, a placeholder, a
// background.
#pragma once
#include "engine/parts.h"
#include "engine/pointer.h"

namespace Engine {

class Label;

class InputField : public Component, public IPointerDown, public IDrag, public IKeyboard {
public:
    enum class EndReason : uint8_t { Submitted, Cancelled, FocusLost };

    Property<Text> text{this, ""};
    Property<int> characterLimit{this, 0};  // in UTF-16 units, as the server counts; 0: no limit
    Weak<Label> label;  // shows the text; should have one line and no rich text
    Weak<Node> placeholder;  // shown while there is no text
    bool emojis = true;  // whether they may be typed
    bool actionBar = true;  // whether text may be copied and pasted
    bool secret = false;  // shows a dot for each character, and the text can't be copied
    Property<bool> revealed{this, false};  // shows a secret text as it is
    Color selectionColor{0.3f, 0.6f, 0.9f, 0.4f};

    // True from the end of a cancelled edit, which restores the text, until the next edit begins.
    bool cancelled = false;
    void Focus();  // also puts the cursor at the end
    void Blur() { EndEdit(EndReason::FocusLost); }
    bool IsFocused() const { return _isFocused; }
    Text SelectedText() const;

    ScreenEvent<Text> selected, changed, submitted;
    Signal<Text, EndReason> ended;

    static void Describe(PartFields& f);
    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnSelected(bool selected) override;
    void OnKeystroke(const Keystroke& keystroke) override;
    void OnPropertyChanged(const void* property) override;

protected:
    void OnLoaded() override { ShowText(); }
    void OnDisabled() override { Blur(); }
    void OnTick() override;

private:
    class Cursor;
    void EndEdit(EndReason reason);
    void InsertText(std::string_view more);  // replaces the selection
    void MoveTo(size_t place, bool select);
    // The place one character or word after the cursor, or before it.
    size_t NextPlace(bool word) const;
    size_t PreviousPlace(bool word) const;
    size_t PlaceAt(Vec2 screen) const;
    bool ShowsDots() const { return secret && !revealed; }
    Text ShownText(std::string_view part) const;
    // The rectangle of a cursor in front of the character at `place`, in the label's coordinates.
    Engine::Rect CursorRect(size_t place) const;
    void ShowText();
    void KeepCursorInView();

    bool _isFocused = false;
    Text _textBefore;  // the text when the edit began
    size_t _cursorPlace = 0, _anchorPlace = 0;  // the cursor, and the other end of the selection, in bytes
    double _blinkStart = 0;  // when the cursor last moved; it blinks from then on
    float _labelShift = 0;  // how far the label has moved to keep the cursor in view
    Weak<Cursor> _cursor;
};
ENUM_NAMES(InputField::EndReason, Submitted, Cancelled, FocusLost)

}

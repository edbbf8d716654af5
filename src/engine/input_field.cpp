/*
 * Edits a text through two places in it, the cursor and the anchor; what lies between them is
 * selected. Keystrokes and the pointer move these places or call InsertText, which replaces the
 * selection. A changed text passes through OnPropertyChanged, which trims it, keeps both places
 * inside it and updates the label. Places are byte offsets into the real text, while the label may
 * show dots instead, so CursorRect and PlaceAt translate between the two. OnSelected begins an
 * edit and EndEdit finishes it.
 */
#include "engine/input_field.h"

#include "base/unicode.h"
#include "engine/app.h"
#include "engine/camera.h"
#include "engine/canvas.h"
#include "engine/device.h"
#include "engine/display.h"
#include "engine/label.h"

namespace Engine {

// ---- The cursor and the selection, drawn over the label ----

class InputField::Cursor : public Graphic {
public:
    InputField* field = nullptr;
    bool isLit = true;

protected:
    void BuildMesh(VertexBuffer& mesh) override {
        const Engine::Rect at = field->CursorRect(field->_cursorPlace);
        const Engine::Rect from = field->CursorRect(field->_anchorPlace);
        // A selection ignores the blinking. The cursor may be at either end of it, hence min and
        // max.
        if (field->_cursorPlace != field->_anchorPlace) {
            const float left = std::min(at.x, from.x);
            const float right = std::max(at.x, from.x);
            mesh.AddQuad({left, at.y, right - left, at.height}, {0, 0, 1, 1}, field->selectionColor);
        } else if (isLit) {
            mesh.AddQuad(at, {0, 0, 1, 1}, *field->label->color);
        }
    }
};

static constexpr std::string_view SecretDot = "•";

Text InputField::ShownText(std::string_view part) const {
    if (!ShowsDots()) return part;
    std::string dots;
    // One dot for each character, however many bytes that has. The dot itself takes three bytes in
    // UTF-8.
    for (; !part.empty(); part.remove_prefix(FirstCharacter(part).size())) dots += SecretDot;
    return dots;
}

Rect InputField::CursorRect(size_t place) const {
    constexpr float width = 2;
    // From here on, the place counts in the shown text. In "añb", place 3 follows two characters,
    // so with dots it becomes 6.
    place = ShownText(text->View().substr(0, place)).Size();
    auto& letters = label->Characters();
    for (auto& letter : letters) {
        if (letter.source >= place) {
            return {letter.bottomLeft.x - width / 2, letter.bottomLeft.y, width,
                letter.topRight.y - letter.bottomLeft.y};
        }
    }
    // The place is behind the last letter, so its right edge counts.
    if (!letters.empty()) {
        auto& last = letters.back();
        return {last.topRight.x - width / 2, last.bottomLeft.y, width, last.topRight.y - last.bottomLeft.y};
    }
    // An empty label has no letters to measure, so the alignment and font size tell where the
    // first one would be. Row 0 is at the top, 2 at the bottom.
    auto& area = label->Rect()->LocalRect();
    float height = label->fontSize * 1.2f;
    const float x = area.x + (area.width - width) * float(Column(label->alignment)) / 2;
    const float y = area.Max().y - height - (area.height - height) * float(Row(label->alignment)) / 2;
    return {x, y, width, height};
}

size_t InputField::PlaceAt(Vec2 screen) const {
    auto& letters = label->Characters();
    auto index = size_t(label->CursorIndexAt(Camera::Of(*node).ScreenToLocal(screen, *label->Place())));
    if (index >= letters.size()) return text->Size();
    if (!ShowsDots()) return letters[index].source;
    size_t place = 0;
    // The reverse of ShownText: an offset of 6 means two dots, so two characters of the real text
    // are skipped. In "añb", that leads to place 3.
    for (size_t dots = letters[index].source / SecretDot.size(); dots > 0; --dots) {
        place += FirstCharacter(text->View().substr(place)).size();
    }
    return place;
}

void InputField::OnTick() {
    if (!_cursor) return;
    // Lit for the first 0.55 of each second. KeepCursorInView restarts the count, so the cursor
    // stays visible while it is being moved.
    const bool isLit = std::fmod(Frame::RealNow() - _blinkStart, 1) < 0.55;
    const bool wasLit = std::exchange(_cursor->isLit, isLit);
    if (wasLit != isLit) _cursor->MarkDirty();
}

// ---- The text ----

void InputField::OnPropertyChanged(const void* property) {
    Component::OnPropertyChanged(property);
    if (!node || property == &enabled) return;
    // Silently, because this already runs in answer to a change.
    if (*characterLimit > 0) text.SetSilently(Truncate(*text, size_t(*characterLimit)));
    // The new text may be shorter, and substr throws if it starts beyond the end.
    _cursorPlace = std::min(_cursorPlace, text->Size());
    _anchorPlace = std::min(_anchorPlace, text->Size());
    ShowText();
    if (property == &text) changed.Raise(*text);
}

void InputField::ShowText() {
    if (placeholder) placeholder->SetActive(text->Empty());
    if (!label) return;
    label->text = ShownText(*text);
    KeepCursorInView();
}

// Moves a text that is longer than its label, so that the cursor stays visible.
void InputField::KeepCursorInView() {
    if (_cursor) {
        _blinkStart = Frame::RealNow();
        _cursor->isLit = true;
        _cursor->MarkDirty();
    }
    auto& area = label->Rect()->LocalRect();
    float shift = 0;
    if (_isFocused && label->PreferredSize().x > area.width) {
        auto edge = CursorRect(_cursorPlace);
        // Moves the label no further than needed. With an area from 0 to 100 and a cursor 2 wide
        // at 130, the shift becomes −32. If the cursor then goes back to 50, −32 still lies within
        // −50 to 48 and nothing moves.
        shift = std::clamp(_labelShift, area.x - edge.x, area.Max().x - edge.x - edge.width);
    }
    // Only the difference is added, so the label's own position is kept, and a shift of 0 restores
    // it.
    float by = shift - std::exchange(_labelShift, shift);
    if (by != 0) label->Rect()->anchoredPosition += Vec2{by, 0};
    if (!_isFocused) return;
    // Comes after the shift, because ToWorld depends on where the label is now.
    const Engine::Rect cursor = CursorRect(_cursorPlace);
    auto onScreen = [&](Vec2 corner) {
        return Camera::Of(*node).WorldToScreen(label->Place()->ToWorld(corner)).Flat();
    };
    Display::SetCursorArea(Engine::Rect::Between(onScreen(cursor.Min()), onScreen(cursor.Max())));
}

static bool IsEmoji(char32_t c) {
    // The last three are invisible or combining parts of emojis, which would otherwise be left
    // behind alone.
    return c >= 0x1F000 || (c >= 0x2600 && c < 0x2800) || c == 0xFE0F || c == 0x20E3 || c == 0x200D;
}

// Also deletes: with an empty text, only the selection goes. Needs a label, which OnKeystroke
// checks first.
void InputField::InsertText(std::string_view more) {
    std::string clean;
    for (char32_t c : CodePoints(more)) {
        if (c == '\n' && secret) continue;  // a password may be copied with the end of its line
        if (c == '\n' || c == '\t') c = ' ';
        // Drops control characters. A line end of "\r\n" thus becomes a single blank.
        if (c >= ' ' && c != 0x7F && (emojis || !IsEmoji(c))) AppendCodePoint(clean, c);
    }
    // These are references to the two members, not copies. They change as soon as the places are
    // set, so the replacement must come before that.
    auto [low, high] = std::minmax(_cursorPlace, _anchorPlace);
    std::string now = text->Str();
    if (*characterLimit > 0) {  // cuts the new text rather than the old one
        size_t rest = Utf16Length(now) - Utf16Length(std::string_view(now).substr(low, high - low));
        // With a limit of 10 and 8 units of text, 3 of them selected, 5 remain and 5 new ones fit.
        // The max keeps a negative rest from turning into a huge size_t.
        clean = Truncate(clean, size_t(std::max<int64_t>(0, *characterLimit - int64_t(rest))));
    }
    now.replace(low, high - low, clean);
    // Set before the text, because assigning that already redraws the cursor and tells listeners.
    _cursorPlace = _anchorPlace = low + clean.size();
    text = now;
    KeepCursorInView();
}

Text InputField::SelectedText() const {
    auto [low, high] = std::minmax(_cursorPlace, _anchorPlace);
    return text->View().substr(low, high - low);
}

// ---- Moving the cursor ----

void InputField::MoveTo(size_t place, bool select) {
    // Leaving the anchor where it is makes or extends a selection.
    _cursorPlace = place;
    if (!select) _anchorPlace = place;
    KeepCursorInView();
}

size_t InputField::NextPlace(bool word) const {
    auto rest = text->View().substr(_cursorPlace);
    if (!word) return _cursorPlace + FirstCharacter(rest).size();
    size_t end = std::min(rest.find(' '), rest.size());
    // Goes to the start of the next word: in "one  two", from 0 to 5. Without another word, it
    // goes to the end.
    return _cursorPlace + std::min(rest.find_first_not_of(' ', end), rest.size());
}

size_t InputField::PreviousPlace(bool word) const {
    auto all = text->View().substr(0, _cursorPlace);
    if (word) {
        // Skips blanks before the cursor first. From the end of "one  two  ", this leads to 5, the
        // start of "two".
        size_t end = all.find_last_not_of(' ');
        size_t blank = end == all.npos ? all.npos : all.rfind(' ', end);
        return blank == all.npos ? 0 : blank + 1;
    }
    // Characters differ in length and are read from the front, so this adds up all but the last
    // one.
    size_t place = 0;
    for (auto rest = all; !rest.empty();) {
        auto letter = FirstCharacter(rest);
        rest.remove_prefix(letter.size());
        if (!rest.empty()) place += letter.size();
    }
    return place;
}

// ---- Focus, pointer and keyboard ----

void InputField::Focus() {
    EventSystem::Select(this);
    // Select leads to OnSelected, which sets this flag.
    if (_isFocused) MoveTo(text->Size(), false);
}

void InputField::OnPointerDown(PointerEvent& event) {
    if (!CanvasGroup::IsInteractable(*node)) return;
    // Must come first: KeepCursorInView shifts the label only while the field is focused. MoveTo
    // then sets the anchor from which OnDrag selects.
    EventSystem::Select(this);
    if (label) MoveTo(PlaceAt(event.position), false);
}
void InputField::OnDrag(PointerEvent& event) {
    if (_isFocused && label) MoveTo(PlaceAt(event.position), true);
}

void InputField::OnSelected(bool now) {
    if (!now) return EndEdit(EndReason::FocusLost);
    _isFocused = true;
    _textBefore = *text;
    cancelled = false;
    if (label && !_cursor) {
        // Below the label's node, so that it moves along when a long text is shifted.
        auto& over = Node::New("Cursor", label->node);
        over.Rect()->FillParent();
        auto& cursor = over.Add<Cursor>();
        cursor.field = this;
        // Otherwise the cursor's node, which covers the label, could catch the pointer.
        cursor.raycastTarget = false;
        _cursor = &cursor;
    }
    selected.Raise(*text);
}

void InputField::EndEdit(EndReason reason) {
    // Makes sure that an edit ends once. Deselecting the field below calls this again with
    // FocusLost, which then returns here.
    if (!std::exchange(_isFocused, false)) return;
    if (_cursor) _cursor->node->Destroy();
    _cursor = nullptr;
    if (reason == EndReason::Cancelled) {
        // Set before the text is restored, so that listeners of `changed` can see it.
        cancelled = true;
        text = _textBefore;
    }
    // Without focus, this shifts the label back to the start of the text.
    if (label) KeepCursorInView();
    if (EventSystem::Selected() == this) EventSystem::Select(nullptr);
    if (reason == EndReason::Submitted) submitted.Raise(*text);
    ended.Raise(*text, reason);
}

// Focuses the next or previous field of the same form, and goes from the last one to the first. The form is
// the nearest node around this field that also contains another one.
static void FocusNeighbour(InputField& field, bool before) {
    for (Node* form = field.node->Parent(); form; form = form->Parent()) {
        const auto fields = form->GetInChildren<InputField>();
        if (fields.size() < 2) continue;
        const size_t at = size_t(std::ranges::find(fields, &field) - fields.begin());
        const size_t count = fields.size();
        // Adding count − 1 steps back without going below zero: with three fields, 0 leads to (0 +
        // 2) % 3 = 2.
        return fields[(at + (before ? count - 1 : 1)) % count]->Focus();
    }
}

void InputField::OnKeystroke(const Keystroke& k) {
    if (!_isFocused || !label) return;
    const bool hasSelection = _cursorPlace != _anchorPlace;
    switch (k.key) {
        case Key::Enter: return EndEdit(EndReason::Submitted);
        case Key::Tab: return FocusNeighbour(*this, k.shift);
        case Key::Back:
            // If nothing was edited, the key also leads back from the page.
            if (*text != _textBefore) Input::ConsumeBackKey();
            return EndEdit(EndReason::Cancelled);
        case Key::Left:
            return MoveTo(
                hasSelection && !k.shift ? std::min(_cursorPlace, _anchorPlace) : PreviousPlace(k.control),
                k.shift);
        case Key::Right:
            return MoveTo(
                hasSelection && !k.shift ? std::max(_cursorPlace, _anchorPlace) : NextPlace(k.control),
                k.shift);
        case Key::Home:
        case Key::Up: return MoveTo(0, k.shift);
        case Key::End:
        case Key::Down: return MoveTo(text->Size(), k.shift);
        case Key::SelectAll: _anchorPlace = 0; return MoveTo(text->Size(), true);
        case Key::Backspace:
            // Selects the character or word before the cursor, so that InsertText removes it like
            // any selection. At the start of the text, nothing is selected and nothing goes.
            if (!hasSelection) _anchorPlace = PreviousPlace(k.control);
            return InsertText("");
        case Key::Delete:
            if (!hasSelection) _anchorPlace = NextPlace(k.control);
            return InsertText("");
        case Key::Copy:
        case Key::Cut:
            // A secret text can't be copied or cut, though it can be pasted.
            if (!actionBar || secret || !hasSelection) return;
            System::CopyText(SelectedText());
            if (k.key == Key::Cut) InsertText("");
            return;
        case Key::Paste:
            if (actionBar) InsertText(System::Clipboard());
            return;
        default:
            // Typed text comes with Key::Other. Other keys without a meaning here have no text and
            // do nothing.
            if (!k.text.Empty()) InsertText(k.text);
    }
}

void InputField::Describe(PartFields& f) {
    PART_FIELDS(f, InputField, characterLimit, text, label, placeholder, emojis, actionBar, secret,
        selectionColor, selected, changed, submitted);
    f.Method("Focus", &InputField::Focus);
}

}

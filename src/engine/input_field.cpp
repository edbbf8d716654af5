#include "engine/input_field.h"

#include "base/unicode.h"
#include "engine/app.h"
#include "engine/camera.h"
#include "engine/canvas.h"
#include "engine/device.h"
#include "engine/label.h"

namespace Engine {

// ---- The cursor and the selection, drawn over the label ----

class InputField::Cursor : public Graphic {
public:
    InputField* field = nullptr;
    bool lit = true;

protected:
    void BuildMesh(VertexBuffer& mesh) override {
        const Engine::Rect at = field->Edge(field->_at);
        const Engine::Rect from = field->Edge(field->_from);
        if (field->_at != field->_from) {
            const float left = std::min(at.x, from.x);
            const float right = std::max(at.x, from.x);
            mesh.AddQuad({left, at.y, right - left, at.height}, {0, 0, 1, 1}, field->selectionColor);
        } else if (lit) {
            mesh.AddQuad(at, {0, 0, 1, 1}, *field->label->color);
        }
    }
};

static constexpr std::string_view dot = "•";

Text InputField::Shown(std::string_view part) const {
    if (!secret) return part;
    std::string dots;
    for (; !part.empty(); part.remove_prefix(FirstCharacter(part).size())) dots += dot;
    return dots;
}

Rect InputField::Edge(size_t place) const {
    constexpr float width = 2;
    place = Shown(text->View().substr(0, place)).Size();
    auto& letters = label->Characters();
    for (auto& letter : letters) {
        if (letter.source >= place) {
            return {letter.bottomLeft.x - width / 2, letter.bottomLeft.y, width,
                letter.topRight.y - letter.bottomLeft.y};
        }
    }
    if (!letters.empty()) {
        auto& last = letters.back();
        return {last.topRight.x - width / 2, last.bottomLeft.y, width, last.topRight.y - last.bottomLeft.y};
    }
    auto& area = label->Rect()->LocalRect();
    float height = label->fontSize * 1.2f;
    const float x = area.x + (area.width - width) * float(Column(label->alignment)) / 2;
    const float y = area.Max().y - height - (area.height - height) * float(Row(label->alignment)) / 2;
    return {x, y, width, height};
}

size_t InputField::PlaceAt(Vec2 screen) const {
    auto& letters = label->Characters();
    auto index = size_t(label->CharacterAt(Camera::Of(*node).ScreenToLocal(screen, *label->Place())));
    if (index >= letters.size()) return text->Size();
    if (!secret) return letters[index].source;
    size_t place = 0;
    for (size_t dots = letters[index].source / dot.size(); dots > 0; --dots) {
        place += FirstCharacter(text->View().substr(place)).size();
    }
    return place;
}

void InputField::OnTick() {
    if (!_cursor) return;
    const bool isLit = std::fmod(Frame::RealNow() - _since, 1) < 0.55;
    const bool wasLit = std::exchange(_cursor->lit, isLit);
    if (wasLit != isLit) _cursor->MarkDirty();
}

// ---- The text ----

void InputField::OnPropertyChanged(const void* property) {
    Component::OnPropertyChanged(property);
    if (!node || property == &enabled) return;
    if (*characterLimit > 0) text.Store(Truncate(*text, size_t(*characterLimit)));
    _at = std::min(_at, text->Size());
    _from = std::min(_from, text->Size());
    Show();
    if (property == &text) changed.Raise(*text);
}

void InputField::Show() {
    if (placeholder) placeholder->SetActive(text->Empty());
    if (!label) return;
    label->text = Shown(*text);
    KeepInView();
}

// Moves a text that is longer than its label, so that the cursor stays visible.
void InputField::KeepInView() {
    if (_cursor) {
        _since = Frame::RealNow();
        _cursor->lit = true;
        _cursor->MarkDirty();
    }
    auto& area = label->Rect()->LocalRect();
    float shift = 0;
    if (_focused && label->PreferredSize().x > area.width) {
        auto edge = Edge(_at);
        shift = std::clamp(_shift, area.x - edge.x, area.Max().x - edge.x - edge.width);
    }
    float by = shift - std::exchange(_shift, shift);
    if (by != 0) label->Rect()->anchoredPosition += Vec2{by, 0};
}

static bool IsEmoji(char32_t c) {
    return c >= 0x1F000 || (c >= 0x2600 && c < 0x2800) || c == 0xFE0F || c == 0x20E3 || c == 0x200D;
}

void InputField::Insert(std::string_view more) {
    std::string clean;
    for (char32_t c : CodePoints(more)) {
        if (c == '\n' || c == '\t') c = ' ';
        if (c >= ' ' && c != 0x7F && (emojis || !IsEmoji(c))) AppendCodePoint(clean, c);
    }
    auto [low, high] = std::minmax(_at, _from);
    std::string now = text->Str();
    if (*characterLimit > 0) {  // cuts the new text rather than the old one
        size_t rest = Utf16Length(now) - Utf16Length(std::string_view(now).substr(low, high - low));
        clean = Truncate(clean, size_t(std::max<int64_t>(0, *characterLimit - int64_t(rest))));
    }
    now.replace(low, high - low, clean);
    _at = _from = low + clean.size();
    text = now;
    KeepInView();
}

Text InputField::Selection() const {
    auto [low, high] = std::minmax(_at, _from);
    return text->View().substr(low, high - low);
}

// ---- Moving the cursor ----

void InputField::MoveTo(size_t place, bool select) {
    _at = place;
    if (!select) _from = place;
    KeepInView();
}

size_t InputField::Next(bool word) const {
    auto rest = text->View().substr(_at);
    if (!word) return _at + FirstCharacter(rest).size();
    size_t end = std::min(rest.find(' '), rest.size());
    return _at + std::min(rest.find_first_not_of(' ', end), rest.size());
}

size_t InputField::Before(bool word) const {
    auto all = text->View().substr(0, _at);
    if (word) {
        size_t end = all.find_last_not_of(' ');
        size_t blank = end == all.npos ? all.npos : all.rfind(' ', end);
        return blank == all.npos ? 0 : blank + 1;
    }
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
    if (_focused) MoveTo(text->Size(), false);
}

void InputField::OnPointerDown(PointerEvent& event) {
    if (!CanvasGroup::Interactable(*node)) return;
    EventSystem::Select(this);
    if (label) MoveTo(PlaceAt(event.position), false);
}
void InputField::OnDrag(PointerEvent& event) {
    if (_focused && label) MoveTo(PlaceAt(event.position), true);
}

void InputField::OnSelected(bool now) {
    if (!now) return End(EndReason::FocusLost);
    _focused = true;
    _before = *text;
    cancelled = false;
    if (label && !_cursor) {
        auto& over = Node::New("Cursor", label->node);
        over.Rect()->Fill();
        auto& cursor = over.Add<Cursor>();
        cursor.field = this;
        cursor.raycastTarget = false;
        _cursor = &cursor;
    }
    selected.Raise(*text);
}

void InputField::End(EndReason reason) {
    if (!std::exchange(_focused, false)) return;
    if (_cursor) _cursor->node->Destroy();
    _cursor = nullptr;
    if (reason == EndReason::Cancelled) {
        cancelled = true;
        text = _before;
    }
    if (label) KeepInView();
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
        return fields[(at + (before ? count - 1 : 1)) % count]->Focus();
    }
}

void InputField::OnKeystroke(const Keystroke& k) {
    if (!_focused || !label) return;
    const bool hasSelection = _at != _from;
    switch (k.key) {
        case Key::Enter: return End(EndReason::Submitted);
        case Key::Tab: return FocusNeighbour(*this, k.shift);
        case Key::Back:
            // If nothing was edited, the key also leads back from the page.
            if (*text != _before) Input::TakeBackKey();
            return End(EndReason::Cancelled);
        case Key::Left:
            return MoveTo(hasSelection && !k.shift ? std::min(_at, _from) : Before(k.control), k.shift);
        case Key::Right:
            return MoveTo(hasSelection && !k.shift ? std::max(_at, _from) : Next(k.control), k.shift);
        case Key::Home:
        case Key::Up: return MoveTo(0, k.shift);
        case Key::End:
        case Key::Down: return MoveTo(text->Size(), k.shift);
        case Key::SelectAll: _from = 0; return MoveTo(text->Size(), true);
        case Key::Backspace:
            if (!hasSelection) _from = Before(k.control);
            return Insert("");
        case Key::Delete:
            if (!hasSelection) _from = Next(k.control);
            return Insert("");
        case Key::Copy:
        case Key::Cut:
            if (!actionBar || secret || !hasSelection) return;
            System::Copy(Selection());
            if (k.key == Key::Cut) Insert("");
            return;
        case Key::Paste:
            if (actionBar) Insert(System::Clipboard());
            return;
        default:
            if (!k.text.Empty()) Insert(k.text);
    }
}

void InputField::Describe(PartFields& f) {
    PART_FIELDS(f, InputField, characterLimit, text, label, placeholder, emojis, actionBar, secret,
        selectionColor, selected, changed, submitted);
    f.Method("Focus", &InputField::Focus);
}

}

#include "engine/input.h"

#include <SDL.h>

#include "base/unicode.h"
#include "engine/app.h"
#include "engine/camera.h"
#include "engine/display.h"
#include "engine/input_field.h"
#include "engine/player_attention.h"
#include "engine/painter.h"
#include "engine/pointer.h"

namespace Engine {

namespace {

std::deque<Input::Event> waitingEvents;  // for the next frame
std::vector<Input::Event> frameEvents;
std::vector<Touch> touches;
std::vector<Keystroke> keystrokes;
Vec2 mousePosition, wheelTurn;
bool isMouseHeld = false, wasPrimaryPressed = false, isBackKeyConsumed = false;
double lastInputTime = 0;

Touch* FindTouch(int id) {
    auto found = std::ranges::find(touches, id, &Touch::id);
    return found == touches.end() ? nullptr : &*found;
}

void ApplyEvent(const Input::Event& event) {
    if (event.kind == Input::Event::Type) return keystrokes.push_back(event.keystroke);
    if (event.kind == Input::Event::Wheel) {
        wheelTurn = wheelTurn + event.position;
        return;
    }
    const bool isDown = event.kind == Input::Event::Down;
    const bool isUp = event.kind == Input::Event::Up || event.kind == Input::Event::Cancel;
    if (event.pointer == Input::Mouse) {
        isMouseHeld = (isMouseHeld || isDown) && !isUp;
    } else if (isDown) {
        touches.push_back({event.pointer, TouchPhase::Began, event.position, {}});
    } else if (auto* touch = FindTouch(event.pointer)) {
        touch->delta = touch->delta + event.position - touch->position;
        touch->position = event.position;
        if (isUp) {
            touch->phase = event.kind == Input::Event::Up ? TouchPhase::Ended : TouchPhase::Canceled;
        } else if (touch->phase != TouchPhase::Began) {
            touch->phase = TouchPhase::Moved;
        }
    }
    wasPrimaryPressed |= isDown;
    if (event.pointer == Input::Mouse || touches.empty() || touches[0].id == event.pointer) {
        mousePosition = event.position;
    }
}

bool HasEnded(const Touch& touch) {
    return touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Canceled;
}

bool IsPressOrRelease(const Input::Event& event) {
    using enum Input::Event::Kind;
    return event.kind == Down || event.kind == Up || event.kind == Cancel;
}

// A frame takes only one press or release of each pointer. Code that looks at the input once a frame then
// misses none, and a press can hit what the click before it has opened.
bool MustWait(const Input::Event& event) {
    return IsPressOrRelease(event) && std::ranges::any_of(frameEvents, [&](auto& e) {
        return IsPressOrRelease(e) && e.pointer == event.pointer;
    });
}

// ---- From the window ----

double lastActionTime = 0;  // when the player last clicked, or pressed a key that may open something
double ignoreClicksUntil = 0;  // see IgnoreHastyClicks
bool wasLastPressIgnored = false;
uint32_t focusTime = 0;  // when the window last got the focus, in SDL's milliseconds

// A finger's press that may be the first of a double tap.
struct FirstTap {
    Vec2 point;  // in units of the interface
    uint32_t time;  // in SDL's milliseconds
};
std::optional<FirstTap> firstTap;

constexpr int CommandModifiers = KMOD_CTRL | KMOD_GUI;

// Greek, Cyrillic and other keyboards have no Latin letters. If one is needed, the key's position tells which
// letter is meant.
constexpr int FirstGreek = 0x370;

// The Latin letter on the key at this position, or 0 if it has none.
int LatinLetterAt(SDL_Scancode position) {
    const bool isLetter = position >= SDL_SCANCODE_A && position <= SDL_SCANCODE_Z;
    return isLetter ? 'a' + position - SDL_SCANCODE_A : 0;
}

// Finds the letter of a command such as Ctrl+C.
SDL_Keysym InLatin(SDL_Keysym key) {
    const int letter = LatinLetterAt(key.scancode);
    if ((key.mod & CommandModifiers) && letter && key.sym >= FirstGreek) key.sym = letter;
    if ((key.mod & CommandModifiers) && key.sym == 0x131) key.sym = 'i';  // the Turkish "ı"
    return key;
}

Key KeyOf(const SDL_Keysym& key) {
    if (key.mod & CommandModifiers) {
        switch (key.sym) {
            case SDLK_a: return Key::SelectAll;
            case SDLK_c: return Key::Copy;
            case SDLK_x: return Key::Cut;
            case SDLK_v: return Key::Paste;
        }
    }
    switch (key.sym) {
        case SDLK_ESCAPE:
        case SDLK_AC_BACK: return Key::Back;
        case SDLK_RETURN:
        case SDLK_KP_ENTER: return Key::Enter;
        case SDLK_TAB: return Key::Tab;
        case SDLK_BACKSPACE: return Key::Backspace;
        case SDLK_DELETE: return Key::Delete;
        case SDLK_LEFT: return Key::Left;
        case SDLK_RIGHT: return Key::Right;
        case SDLK_UP: return Key::Up;
        case SDLK_DOWN: return Key::Down;
        case SDLK_HOME: return Key::Home;
        case SDLK_END: return Key::End;
    }
    return Key::Other;
}

void PostPointer(
    Input::Event::Kind kind, int pointer, Vec2 window, bool isArrival = false, bool isSecond = false) {
    if (kind == Input::Event::Down) {
        const bool isIgnored = Frame::RealNow() < ignoreClicksUntil;
        // If nothing got the first press of a double click, the second one counts as the first.
        isSecond = isSecond && !wasLastPressIgnored;
        wasLastPressIgnored = isIgnored;
        if (isIgnored) return;
    }
    if (kind != Input::Event::Move) lastActionTime = Frame::RealNow();
    Input::Post({.kind = kind,
        .pointer = pointer,
        .position = Display::ToScreen(window),
        .isArrival = isArrival,
        .isSecond = isSecond});
}

// Whether the pointer is over the component that has the keyboard focus.
bool IsOverSelected(Vec2 window) {
    const auto* selected = EventSystem::Selected();
    const auto hits = selected ? EventSystem::RaycastAll(Display::ToScreen(window)) : std::vector<Hit>();
    return !hits.empty() && hits[0].component->node->IsBelow(*selected->node);
}

// Whether a press at this time was the one that has activated the window.
bool HasActivatedWindow(uint32_t time) {
    constexpr uint32_t maxMilliseconds = 50;  // between the focus and the press that has caused it
    return time - focusTime < maxMilliseconds;
}

void HandleMouseButton(const SDL_MouseButtonEvent& press) {
    const bool isDown = press.type == SDL_MOUSEBUTTONDOWN;
    // As usual on Linux, the middle button inserts the text that was last selected in any program.
    if (isDown && press.button == SDL_BUTTON_MIDDLE && IsOverSelected({float(press.x), float(press.y)})) {
        std::unique_ptr<char, void (*)(void*)> selection(SDL_GetPrimarySelectionText(), SDL_free);
        Input::Post({.kind = Input::Event::Type, .pointer = 0, .keystroke = {.text = selection.get()}});
    }
    if (press.which == SDL_TOUCH_MOUSEID || press.button != SDL_BUTTON_LEFT) return;
    SDL_CaptureMouse(isDown ? SDL_TRUE : SDL_FALSE);  // a drag may leave the window
    PostPointer(isDown ? Input::Event::Down : Input::Event::Up, Input::Mouse,
        {float(press.x), float(press.y)}, isDown && HasActivatedWindow(press.timestamp),
        /*isSecond=*/press.clicks == 2);
}

// Must be called once for each press of a finger. Returns whether it is the second one of a double tap.
bool IsSecondTap(Vec2 window, uint32_t time) {
    constexpr uint32_t maxMilliseconds = 400;
    constexpr float maxDistance = 48;
    const Vec2 point = Camera::Interface().ScreenToWorld(Display::ToScreen(window)).Flat();
    const bool isSecond = firstTap && time - firstTap->time < maxMilliseconds &&
        (point - firstTap->point).Length() < maxDistance;
    firstTap = isSecond ? std::nullopt : std::optional(FirstTap{point, time});
    return isSecond;
}

void HandleFinger(const SDL_TouchFingerEvent& touch) {
    static std::vector<SDL_FingerID> fingers;  // a finger's index is its number in the game; −1: not in use
    auto at = std::ranges::find(fingers, touch.fingerId);
    if (at == fingers.end() && touch.type != SDL_FINGERDOWN) return;
    if (at == fingers.end()) at = std::ranges::find(fingers, SDL_FingerID(-1));
    if (at == fingers.end()) at = fingers.insert(at, -1);
    *at = touch.type == SDL_FINGERUP ? -1 : touch.fingerId;
    int width = 0, height = 0;
    SDL_GetWindowSize(SDL_GetWindowFromID(touch.windowID), &width, &height);
    const Vec2 window{touch.x * float(width), touch.y * float(height)};
    auto kind = Input::Event::Move;
    bool isArrival = false;
    bool isSecond = false;
    if (touch.type == SDL_FINGERDOWN) {
        kind = Input::Event::Down;
        isArrival = HasActivatedWindow(touch.timestamp);
        isSecond = IsSecondTap(window, touch.timestamp);
    }
    if (touch.type == SDL_FINGERUP) kind = Input::Event::Up;
    PostPointer(kind, int(at - fingers.begin()), window, isArrival, isSecond);
}

// Some screens give the focus to an empty field when they open. That alone isn't writing.
bool IsWriting() {
    const auto* field = dynamic_cast<const InputField*>(EventSystem::Selected());
    return field && !field->text->Empty();
}

// Programs for recordings and calls have hotkeys such as Shift+F12 and Ctrl+Shift+M. Under X11, the game gets
// these keys, too.
bool IsHotkeyOfOthers(const SDL_Keysym& key) {
    const bool isFunctionKey = key.sym >= SDLK_F1 && key.sym <= SDLK_F12;
    const bool isCommand = (key.mod & KMOD_CTRL) && KeyOf(key) == Key::Other;
    // The right Alt key is AltGr, which writes letters.
    return (key.mod & (KMOD_SHIFT | KMOD_LALT | KMOD_GUI)) && (isFunctionKey || isCommand);
}

void HandleKey(const SDL_KeyboardEvent& press) {
    const SDL_Keysym key = InLatin(press.keysym);
    if (IsHotkeyOfOthers(key)) return;
    if (key.sym == SDLK_q && (key.mod & KMOD_CTRL)) {
        // While the player is writing, this is a slip: Ctrl+A lies beside it, and selects the text.
        if (!press.repeat && !IsWriting()) Display::HandleCloseButton();
        return;
    }
    const bool isAnswer =
        KeyOf(key) == Key::Enter || KeyOf(key) == Key::Back || (key.sym >= SDLK_F1 && key.sym <= SDLK_F12);
    // These keys may answer a question, and Tab opens a menu. If one is held down, only its first press
    // counts.
    if (press.repeat && (isAnswer || key.sym == SDLK_TAB)) return;
    if (isAnswer && Frame::RealNow() < ignoreClicksUntil) return;
    if (isAnswer) lastActionTime = Frame::RealNow();  // other keys open nothing
    Input::Post({.kind = Input::Event::Type,
        .pointer = 0,
        .keystroke = {.key = KeyOf(key),
            .shift = (key.mod & KMOD_SHIFT) != 0,
            .control = (key.mod & KMOD_CTRL) != 0,
            .code = key.sym}});
}

// `position` is that of the key that has written the text, if it was a key.
void HandleText(const char* text, SDL_Scancode position) {
    const std::u32string letters = CodePoints(text);
    const bool isForeign = letters.size() == 1 && letters[0] >= FirstGreek && IsLetter(letters[0]);
    const int latin = isForeign ? LatinLetterAt(position) : 0;
    Input::Post({.kind = Input::Event::Type,
        .pointer = 0,
        .keystroke = {.text = text, .latin = latin ? Text(std::string(1, char(latin))) : Text()}});
}

void HandleSystemEvent(const SDL_Event& event) {
    static int modifiers = 0;
    // Of the last key, until its text arrives. A key that is released without text has written none.
    static SDL_Scancode lastPosition = SDL_SCANCODE_UNKNOWN;
    if (event.type == SDL_KEYDOWN || event.type == SDL_KEYUP) modifiers = event.key.keysym.mod;
    if (event.type == SDL_KEYDOWN) lastPosition = event.key.keysym.scancode;
    if (event.type == SDL_KEYUP) lastPosition = SDL_SCANCODE_UNKNOWN;
    switch (event.type) {
        case SDL_MOUSEMOTION:
            if (event.motion.which != SDL_TOUCH_MOUSEID) {
                PostPointer(Input::Event::Move, Input::Mouse, {float(event.motion.x), float(event.motion.y)});
            }
            break;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP: HandleMouseButton(event.button); break;
        case SDL_MOUSEWHEEL:
            Input::Post({Input::Event::Wheel, Input::Mouse, {event.wheel.preciseX, event.wheel.preciseY}});
            break;
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP: HandleFinger(event.tfinger); break;
        case SDL_KEYDOWN: HandleKey(event.key); break;
        case SDL_WINDOWEVENT:
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) focusTime = event.window.timestamp;
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) {
                Input::Post({Input::Event::Cancel, Input::Mouse, mousePosition});
            }
            break;
        case SDL_TEXTINPUT:
            // X11 reports some commands as text, too.
            if (!(modifiers & CommandModifiers)) HandleText(event.text.text, lastPosition);
            lastPosition = SDL_SCANCODE_UNKNOWN;
            break;
    }
}

}

void IgnoreHastyClicks(bool wasSkippable) {
    // If the player did something within the last quarter of a second, that has made the new thing appear.
    constexpr double reactionSeconds = 0.25;
    constexpr double readingSeconds = 0.7;
    if (wasSkippable || Frame::RealNow() - lastActionTime > reactionSeconds) {
        ignoreClicksUntil = Frame::RealNow() + readingSeconds;
    }
}

double SecondsSinceInput() {
    return Frame::RealNow() - lastInputTime;
}

bool IsLookedAt(double since) {
    constexpr double attentionSeconds = 8;
    return std::min(Frame::RealNow() - since, SecondsSinceInput()) < attentionSeconds;
}

void Input::Post(Event event) {
    waitingEvents.push_back(std::move(event));
}

void Input::BeginFrame() {
    static Connection window = Display::Events().Connect(&HandleSystemEvent);
    std::erase_if(touches, HasEnded);
    for (auto& touch : touches) {
        touch.phase = TouchPhase::Stationary;
        touch.delta = {};
    }
    frameEvents.clear();
    keystrokes.clear();
    wheelTurn = {};
    wasPrimaryPressed = isBackKeyConsumed = false;
    while (!waitingEvents.empty() && !MustWait(waitingEvents.front())) {
        auto& next = waitingEvents.front();
        ApplyEvent(next);
        // Of several movements in a row, only the last one counts.
        const bool isMoveAfterMove = !frameEvents.empty() && next.kind == Event::Move &&
            frameEvents.back().kind == Event::Move && frameEvents.back().pointer == next.pointer;
        if (isMoveAfterMove) frameEvents.pop_back();
        frameEvents.push_back(std::move(next));
        waitingEvents.pop_front();
    }
    if (IsPrimaryHeld() || !frameEvents.empty()) lastInputTime = Frame::RealNow();
}

void Input::Reset() {
    waitingEvents.clear();
    frameEvents.clear();
    touches.clear();
    keystrokes.clear();
    isMouseHeld = wasPrimaryPressed = false;
    lastActionTime = ignoreClicksUntil = lastInputTime = 0;
    wasLastPressIgnored = false;
    firstTap.reset();
}

const std::vector<Touch>& Input::Touches() {
    return touches;
}
Vec2 Input::MousePosition() {
    return mousePosition;
}
bool Input::IsPrimaryHeld() {
    return isMouseHeld || !std::ranges::all_of(touches, HasEnded);
}
bool Input::WasPrimaryPressed() {
    return wasPrimaryPressed;
}
Vec2 Input::Wheel() {
    return wheelTurn;
}
bool Input::WasAnythingPressed() {
    const bool isPressed = std::ranges::any_of(
        frameEvents, [](auto& e) { return e.kind == Event::Down && !e.isArrival && !e.isSecond; });
    return isPressed || std::ranges::any_of(keystrokes, [](auto& k) { return k.text.Null(); });
}
void Input::ConsumeBackKey() {
    isBackKeyConsumed = true;
}
bool Input::WasBackKeyPressed() {
    return !isBackKeyConsumed &&
        std::ranges::find(keystrokes, Key::Back, &Keystroke::key) != keystrokes.end();
}
const std::vector<Keystroke>& Input::Keystrokes() {
    return keystrokes;
}
void Input::ConsumeText() {
    std::erase_if(keystrokes, [](auto& k) { return !k.text.Null(); });
}
const std::vector<Input::Event>& Input::Events() {
    return frameEvents;
}

}

#include "engine/input.h"

#include <SDL.h>

#include "engine/app.h"
#include "engine/display.h"
#include "engine/first_look.h"
#include "engine/pointer.h"

namespace Engine {

namespace {

std::deque<Input::Event> waiting;
std::vector<Input::Event> events;
std::vector<Touch> touches;
std::vector<Keystroke> keystrokes;
Vec2 mouse, wheel;
bool button = false, primaryDown = false, backTaken = false;
double lastTouched = 0;

Touch* Finger(int id) {
    auto found = std::ranges::find(touches, id, &Touch::id);
    return found == touches.end() ? nullptr : &*found;
}

void Take(const Input::Event& event) {
    if (event.kind == Input::Event::Type) return keystrokes.push_back(event.keystroke);
    if (event.kind == Input::Event::Wheel) {
        wheel = wheel + event.position;
        return;
    }
    bool down = event.kind == Input::Event::Down,
         up = event.kind == Input::Event::Up || event.kind == Input::Event::Cancel;
    if (event.pointer == Input::Mouse) {
        button = (button || down) && !up;
    } else if (down) {
        touches.push_back({event.pointer, TouchPhase::Began, event.position, {}});
    } else if (auto* touch = Finger(event.pointer)) {
        touch->delta = touch->delta + event.position - touch->position;
        touch->position = event.position;
        if (up) {
            touch->phase = event.kind == Input::Event::Up ? TouchPhase::Ended : TouchPhase::Canceled;
        } else if (touch->phase != TouchPhase::Began) {
            touch->phase = TouchPhase::Moved;
        }
    }
    primaryDown |= down;
    if (event.pointer == Input::Mouse || touches.empty() || touches[0].id == event.pointer) {
        mouse = event.position;
    }
}

bool IsPressOrRelease(const Input::Event& event) {
    using enum Input::Event::Kind;
    return event.kind == Down || event.kind == Up || event.kind == Cancel;
}

// A pointer has one press or release a frame: whoever looks once a frame sees both, and a press meets what the last click has brought.
bool MustWait(const Input::Event& event) {
    return IsPressOrRelease(event) && std::ranges::any_of(events, [&](auto& e) {
        return IsPressOrRelease(e) && e.pointer == event.pointer;
    });
}

// ---- From the window ----

double lastAct = 0, looksUntil = 0;  // his last press, release or key; and until when he only looks
uint32_t focused = 0;  // when the window was, in milliseconds

constexpr int commands = KMOD_CTRL | KMOD_GUI;

// Greek, Cyrillic and other keyboards have no Latin letters: for a command the key's place says which is meant.
SDL_Keysym InLatin(SDL_Keysym key) {
    constexpr int firstGreek = 0x370;
    const bool isLetter = key.scancode >= SDL_SCANCODE_A && key.scancode <= SDL_SCANCODE_Z;
    if ((key.mod & commands) && isLetter && key.sym >= firstGreek) {
        key.sym = 'a' + key.scancode - SDL_SCANCODE_A;
    }
    if ((key.mod & commands) && key.sym == 0x131) key.sym = 'i';  // Turkish: "ı"
    return key;
}

Key KeyOf(const SDL_Keysym& key) {
    if (key.mod & commands) {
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

void Point(Input::Event::Kind kind, int pointer, Vec2 window, bool isArrival = false, bool isSecond = false) {
    if (kind == Input::Event::Down && Frame::RealNow() < looksUntil) return;
    if (kind != Input::Event::Move) lastAct = Frame::RealNow();
    Input::Post({.kind = kind,
        .pointer = pointer,
        .position = Display::ToScreen(window),
        .isArrival = isArrival,
        .isSecond = isSecond});
}

bool IsOverSelected(Vec2 window) {
    const auto* selected = EventSystem::Selected();
    const auto hits = selected ? EventSystem::RaycastAll(Display::ToScreen(window)) : std::vector<Hit>();
    return !hits.empty() && hits[0].component->node->IsBelow(*selected->node);
}

void HearButton(const SDL_MouseButtonEvent& press) {
    const bool isDown = press.type == SDL_MOUSEBUTTONDOWN;
    if (isDown && press.button == SDL_BUTTON_MIDDLE && IsOverSelected({float(press.x), float(press.y)})) {
        std::unique_ptr<char, void (*)(void*)> marked(SDL_GetPrimarySelectionText(), SDL_free);
        Input::Post({Input::Event::Type, 0, {}, {.text = marked.get()}});
    }
    if (press.which == SDL_TOUCH_MOUSEID || press.button != SDL_BUTTON_LEFT) return;
    SDL_CaptureMouse(isDown ? SDL_TRUE : SDL_FALSE);  // a drag may leave the window
    Point(isDown ? Input::Event::Down : Input::Event::Up, Input::Mouse, {float(press.x), float(press.y)},
        isDown && press.timestamp - focused < 50, press.clicks == 2);
}

void HearFinger(const SDL_TouchFingerEvent& touch) {
    static std::vector<SDL_FingerID> fingers;  // our number is the place; free ones hold −1
    auto at = std::ranges::find(fingers, touch.fingerId);
    if (at == fingers.end() && touch.type != SDL_FINGERDOWN) return;
    if (at == fingers.end()) at = std::ranges::find(fingers, SDL_FingerID(-1));
    if (at == fingers.end()) at = fingers.insert(at, -1);
    *at = touch.type == SDL_FINGERUP ? -1 : touch.fingerId;
    int width = 0, height = 0;
    SDL_GetWindowSize(SDL_GetWindowFromID(touch.windowID), &width, &height);
    Point(touch.type == SDL_FINGERDOWN   ? Input::Event::Down
            : touch.type == SDL_FINGERUP ? Input::Event::Up
                                         : Input::Event::Move,
        int(at - fingers.begin()), {touch.x * float(width), touch.y * float(height)});
}

void HearKey(const SDL_KeyboardEvent& press) {
    const SDL_Keysym key = InLatin(press.keysym);
    if (key.sym == SDLK_q && (key.mod & KMOD_CTRL) && !press.repeat) return Display::CloseButton();
    const bool isAnswer =
        KeyOf(key) == Key::Enter || KeyOf(key) == Key::Back || (key.sym >= SDLK_F1 && key.sym <= SDLK_F12);
    // held, it would answer whatever comes next, too
    if (isAnswer && (press.repeat || Frame::RealNow() < looksUntil)) return;
    if (isAnswer) lastAct = Frame::RealNow();  // letters bring no window
    Input::Post({Input::Event::Type, 0, {},
        {KeyOf(key), (key.mod & KMOD_SHIFT) != 0, (key.mod & KMOD_CTRL) != 0, {}, key.sym}});
}

void Hear(const SDL_Event& event) {
    static int modifiers = 0;
    if (event.type == SDL_KEYDOWN || event.type == SDL_KEYUP) modifiers = event.key.keysym.mod;
    switch (event.type) {
        case SDL_MOUSEMOTION:
            if (event.motion.which != SDL_TOUCH_MOUSEID) {
                Point(Input::Event::Move, Input::Mouse, {float(event.motion.x), float(event.motion.y)});
            }
            break;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP: HearButton(event.button); break;
        case SDL_MOUSEWHEEL:
            Input::Post({Input::Event::Wheel, Input::Mouse, {event.wheel.preciseX, event.wheel.preciseY}});
            break;
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP: HearFinger(event.tfinger); break;
        case SDL_KEYDOWN: HearKey(event.key); break;
        case SDL_WINDOWEVENT:
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) focused = event.window.timestamp;
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) {
                Input::Post({Input::Event::Cancel, Input::Mouse, mouse});
            }
            break;
        case SDL_TEXTINPUT:
            // X11 sends some commands as text, too
            if (!(modifiers & commands)) Input::Post({Input::Event::Type, 0, {}, {.text = event.text.text}});
            break;
    }
}

}

void AwaitFirstLook() {
    constexpr double effect = 0.25, look = 0.7;  // seconds
    if (Frame::RealNow() - lastAct > effect) looksUntil = Frame::RealNow() + look;
}

double HandRestsFor() {
    return Frame::RealNow() - lastTouched;
}

bool IsLookedAt(double since) {
    constexpr double look = 8;  // seconds
    return std::min(Frame::RealNow() - since, HandRestsFor()) < look;
}

void Input::Post(Event event) {
    waiting.push_back(std::move(event));
}

void Input::Begin() {
    static Connection window = Display::Events().Connect(&Hear);
    std::erase_if(touches, [](auto& t) { return t.phase >= TouchPhase::Ended; });
    for (auto& touch : touches) touch.phase = TouchPhase::Stationary, touch.delta = {};
    events.clear();
    keystrokes.clear();
    wheel = {};
    primaryDown = backTaken = false;
    while (!waiting.empty() && !MustWait(waiting.front())) {
        auto& next = waiting.front();
        Take(next);
        bool further = !events.empty() && next.kind == Event::Move && events.back().kind == Event::Move &&
            events.back().pointer == next.pointer;
        if (further) events.pop_back();  // one step a frame is enough
        events.push_back(std::move(next));
        waiting.pop_front();
    }
    if (PrimaryHeld() || !events.empty()) lastTouched = Frame::RealNow();
}

void Input::Reset() {
    waiting.clear();
    events.clear();
    touches.clear();
    keystrokes.clear();
    button = primaryDown = false;
    lastAct = looksUntil = lastTouched = 0;
}

const std::vector<Touch>& Input::Touches() {
    return touches;
}
Vec2 Input::MousePosition() {
    return mouse;
}
bool Input::PrimaryHeld() {
    return button || std::ranges::any_of(touches, [](auto& t) { return t.phase < TouchPhase::Ended; });
}
bool Input::PrimaryDown() {
    return primaryDown;
}
Vec2 Input::Wheel() {
    return wheel;
}
bool Input::AnyKeyDown() {
    return std::ranges::any_of(
               events, [](auto& e) { return e.kind == Event::Down && !e.isArrival && !e.isSecond; }) ||
        std::ranges::any_of(keystrokes, [](auto& k) { return k.text.Null(); });
}
void Input::TakeBackKey() {
    backTaken = true;
}
bool Input::BackKeyDown() {
    return !backTaken && std::ranges::find(keystrokes, Key::Back, &Keystroke::key) != keystrokes.end();
}
const std::vector<Keystroke>& Input::Keystrokes() {
    return keystrokes;
}
void Input::TakeText() {
    std::erase_if(keystrokes, [](auto& k) { return !k.text.Null(); });
}
const std::vector<Input::Event>& Input::Events() {
    return events;
}

}

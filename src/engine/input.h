// The player's input in the current frame. Positions are in pixels from the screen's lower left corner.
#pragma once
#include "base/enum_names.h"
#include "base/text.h"
#include "engine/math.h"

namespace Engine {
using namespace Base;

enum class TouchPhase : uint8_t { Began, Moved, Stationary, Ended, Canceled };

struct Touch {
    int id;
    TouchPhase phase;
    Vec2 position, delta;
    float force = 0, maxForce = 0;  // 0: the device can't tell
};

enum class Key : uint8_t {
    Other,
    Back,
    Enter,
    Tab,
    Backspace,
    Delete,
    Left,
    Right,
    Up,
    Down,
    Home,
    End,
    SelectAll,
    Copy,
    Cut,
    Paste
};
ENUM_NAMES(Key, Other, Back, Enter, Tab, Backspace, Delete, Left, Right, Up, Down, Home, End, SelectAll, Copy,
    Cut, Paste)

// A key that was pressed or repeats while it is held, or a piece of text that was typed.
struct Keystroke {
    Key key = Key::Other;
    bool shift = false;
    bool control = false;
    Text text{};
    int code = 0;  // SDL's key code
    // If `text` is a letter of a Greek, Cyrillic or similar keyboard: the Latin one on the same key.
    Text latin{};

    // The typed text for screens that only have Latin letters.
    const Text& LatinText() const { return latin.Empty() ? text : latin; }
};

class Input {
public:
    static const std::vector<Touch>& Touches();  // fingers, without the mouse
    static Vec2 MousePosition();  // the mouse's, or the first finger's
    static bool IsPrimaryHeld();    // whether the first mouse button or a finger is down
    static bool WasPrimaryPressed();    // whether one of them was pressed in this frame
    static Vec2 Wheel();          // in lines, up and right positive
    // Whether a key, the mouse button or a finger was pressed in this frame. The click that activates the
    // window doesn't count, nor does the second one of a double click.
    static bool WasAnythingPressed();
    static bool WasBackKeyPressed();  // false after ConsumeBackKey()
    static void ConsumeBackKey();  // hides this frame's back key from others
    static const std::vector<Keystroke>& Keystrokes();
    static void ConsumeText();  // removes typed text from Keystrokes(), so that it is used only once

    // All input arrives as events, from the window or from tests, and counts from the next frame on. If a
    // pointer is pressed and released within one frame, the release waits for another frame.
    struct Event {
        enum Kind : uint8_t { Move, Down, Up, Cancel, Wheel, Type } kind;
        int pointer = Mouse;
        Vec2 position{};  // for Wheel: how far it was turned
        Keystroke keystroke{};
        // This press has activated the window. The player hasn't read yet what the window shows.
        bool isArrival = false;
        bool isSecond = false;  // the second press of a double click
    };
    static constexpr int Mouse = -1;  // fingers count from 0
    static void Post(Event event);

    static void BeginFrame();  // begins a frame with the events that have arrived; EventSystem::Run calls it
    static const std::vector<Event>& Events();  // of this frame, in order
    static void Reset();
};

}

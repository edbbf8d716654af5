// What hands do, as the frame under way sees it. Places are pixels from the screen's lower left corner.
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

// A key that went down or repeats, or a piece of text that was written.
struct Keystroke {
    Key key = Key::Other;
    bool shift = false;
    bool control = false;
    Text text{};
    int code = 0;  // as SDL counts keys
};

class Input {
public:
    static const std::vector<Touch>& Touches();  // fingers, without the mouse
    static Vec2 MousePosition();                 // or of the first finger
    static bool PrimaryHeld();                   // the mouse's first button, or a finger
    static bool PrimaryDown();                   // since this frame
    static Vec2 Wheel();                         // in lines, up and right positive
    // a key or a button, in this frame, by somebody who was looking
    static bool AnyKeyDown();
    static bool BackKeyDown();                   // unless somebody who writes took it
    static void TakeBackKey();
    static const std::vector<Keystroke>& Keystrokes();
    static void TakeText();  // whoever writes has had this frame's

    // Everything comes in here, from the window and from tests, and counts from the next frame on. A pointer that comes
    // and goes within one frame is still seen in both.
    struct Event {
        enum Kind : uint8_t { Move, Down, Up, Cancel, Wheel, Type } kind;
        int pointer = Mouse;
        Vec2 position{};  // of a wheel: how far it turned
        Keystroke keystroke{};
        // the press by which he comes from another window: what waits there isn't read yet
        bool isArrival = false;
        bool isSecond = false;  // of a double click
    };
    static constexpr int Mouse = -1;  // fingers count from 0
    static void Post(Event event);

    static void Begin();  // takes what came since the last frame; App calls it
    static const std::vector<Event>& Events();  // of this frame, in order
    static void Reset();
};

}

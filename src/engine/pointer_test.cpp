/*
 * Feeds input to a small hidden screen and compares what its components hear with the expected
 * lines, such as "Row down". Input enters through Hand, through Input::Post or as SDL events
 * raised on Display::Events(), and App::Step then hands it to the components. These append to the
 * shared log pointerEvents, which ConsumeLog returns and empties. Input must be posted before the
 * step that should handle it. A press and its release posted together take two frames, so such
 * tests step at least twice before they read the whole click from the log.
 */
#include "engine/pointer.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/app.h"
#include "engine/canvas.h"
#include "engine/display.h"
#include "engine/hand.h"
#include "engine/image.h"
#include "engine/input_field.h"
#include "engine/label.h"
#include "engine/player_attention.h"
#include "engine/scene.h"

using namespace Engine;

namespace {

// Outlives each fixture, so lines that a test leaves here would show up in the first check of the
// next test.
std::vector<std::string> pointerEvents;

// Writes the lines of the log: the node's name, the event and, if `dragging` is set, a third word,
// as in "Row up dragging".
struct Touched : Component {
    void LogEvent(const char* event, const PointerEvent& e) {
        pointerEvents.push_back(Concat(node->name, " ", event, e.dragging ? " dragging" : ""));
    }
};
struct Button : Touched, IPointerDown, IPointerUp, IPointerClick {
    // Does nothing by default, because an empty std::function would throw when called.
    std::function<void()> action = [] {};
    void OnPointerDown(PointerEvent& e) override { LogEvent("down", e); }
    void OnPointerUp(PointerEvent& e) override { LogEvent("up", e); }
    void OnPointerClick(PointerEvent& e) override {
        // Logged before the action runs, since an action may destroy the node whose name is
        // logged.
        LogEvent("click", e);
        action();
    }
};
// Takes drags, but no presses or clicks. With wantsDrag off it refuses the drag, which is then
// offered to the next IDrag above.
struct Sheet : Touched, IDrag {
    bool wantsDrag = true;
    bool WantsDrag(const PointerEvent&) override { return wantsDrag; }
    void OnBeginDrag(PointerEvent& e) override { LogEvent("begin", e); }
    void OnDrag(PointerEvent& e) override { LogEvent("drag", e); }
    void OnEndDrag(PointerEvent& e) override { LogEvent("end", e); }
};
struct HoverWatcher : Touched, IPointerEnter, IPointerExit {
    void OnPointerEnter(PointerEvent& e) override { LogEvent("enter", e); }
    void OnPointerExit(PointerEvent& e) override { LogEvent("exit", e); }
};

// A screen with a button in a list in a sheet. Outer and List can be dragged, Row can be pressed, and Icon is
// the picture that the pointer meets.
struct Pointers : testing::Test {
    // Half of the window's 366 x 650 pixels. In the middle it makes no difference that SDL counts
    // y from the top and PointerEvent from the bottom.
    static constexpr int MiddleX = 183, MiddleY = 325;  // of the window, where the icon lies
    Pointers() {
        Display::OpenHidden(366, 650);
        auto& canvas = Node::New("Canvas");
        canvas.Add<Canvas>();
        auto& outer = Node::New("Outer", &canvas);
        // A pixel is two units, so this covers 300 x 500 pixels and leaves a margin of 33 at the
        // sides and 75 above and below.
        outer.Rect()->SetSize({600, 1000});
        outer.Add<Image>();
        outer.Add<Sheet>();
        auto& list = Node::New("List", &outer);
        list.Rect()->SetSize({500, 800});
        list.Add<Sheet>();
        auto& row = Node::New("Row", &list);
        row.Rect()->SetSize({400, 100});
        row.Add<Button>();
        // Only Outer and Icon have an Image. Presses on Icon reach Row and List because these are
        // its ancestors.
        auto& icon = Node::New("Icon", &row);
        icon.Add<Image>();
        App::Step(0.1);
    }
    ~Pointers() override { App::ShutDown(); }
    using Lines = std::vector<std::string>;
    // Leaves the log empty, so each check sees only what came after the one before.
    Lines ConsumeLog() { return std::exchange(pointerEvents, {}); }
};

// The parameter tells whether a finger clicks, and not the mouse.
struct ClicksAndTaps : Pointers, testing::WithParamInterface<bool> {
    // The clock of the made-up SDL events, in milliseconds. It moves only in Click, regardless of
    // how many frames are stepped.
    uint32_t time = 0;
    SDL_Window* window = nullptr;  // SDL reports a finger's place as a part of the window

    ClicksAndTaps() {
        // The dummy driver needs no real screen. It must be chosen before SDL's video starts.
        setenv("SDL_VIDEODRIVER", "dummy", 1);
        SDL_InitSubSystem(SDL_INIT_VIDEO);
        // As large as the hidden display, 366 x 650, so that a part of this window means the same
        // place there.
        window = SDL_CreateWindow("Test", 0, 0, 2 * MiddleX, 2 * MiddleY, 0);
    }
    ~ClicksAndTaps() override {
        SDL_DestroyWindow(window);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        unsetenv("SDL_VIDEODRIVER");
    }
    // `clicks`: 2 for the second click of a double click, and so on.
    void Click(Uint8 clicks, int y = MiddleY) {
        // A first click comes a second after the last one, a further click only 200 ms after it.
        // SDL's finger events have no click count, so for them the time has to show what is a
        // double tap.
        time += clicks == 1 ? 1000 : 200;
        for (bool isDown : {true, false}) {
            SDL_Event event;
            SDL_zero(event);
            if (GetParam()) {
                event.type = isDown ? SDL_FINGERDOWN : SDL_FINGERUP;
                event.tfinger.windowID = SDL_GetWindowID(window);
                event.tfinger.timestamp = time;
                event.tfinger.x = 0.5f;
                // A part of the window's height, counted from the top: a y of 290 becomes 290 /
                // 650, about 0.45.
                event.tfinger.y = float(y) / (2 * MiddleY);
            } else {
                event.type = isDown ? SDL_MOUSEBUTTONDOWN : SDL_MOUSEBUTTONUP;
                event.button.timestamp = time;
                event.button.button = SDL_BUTTON_LEFT;
                event.button.clicks = clicks;
                event.button.x = MiddleX;
                event.button.y = y;
            }
            Display::Events().Raise(event);
        }
    }
    // Two clicks raised at once need four frames, as each press and each release gets its own. The
    // fifth is to spare.
    Lines ConsumeLogAfterFrames() {
        for (int frame = 0; frame < 5; ++frame) App::Step(0.1);
        return ConsumeLog();
    }
};
// Runs each TEST_P twice: with false for the mouse and with true for a finger.
INSTANTIATE_TEST_SUITE_P(MouseAndFinger, ClicksAndTaps, testing::Bool());

}

TEST_F(Pointers, APressGoesToTheNearestListeningAncestor) {
    Hand::Tap("Icon");
    EXPECT_EQ(ConsumeLog(), (Lines{"Row down", "Row up", "Row click"}));
}

// Row hears "up" before List hears "begin", and it gets no click. The movement of 40 is past the
// dragThreshold of 10, while the 4 of the second drag stays below it and ends as a click. In the
// third, List refuses and Outer is asked.
TEST_F(Pointers, ADragTakesThePointerFromAButton) {
    Hand::Drag("Icon", {0, 40}, 2);
    EXPECT_EQ(ConsumeLog(),
        (Lines{"Row down", "Row up dragging", "List begin dragging", "List drag dragging",
            "List drag dragging", "List end dragging"}));

    Hand::Drag("Icon", {0, 4}, 1);
    EXPECT_EQ(ConsumeLog(), (Lines{"Row down", "Row up", "Row click"}));

    Hand::Find("List").Get<Sheet>()->wantsDrag = false;
    Hand::Drag("Icon", {0, 40}, 1);
    EXPECT_EQ(ConsumeLog(),
        (Lines{"Row down", "Row up dragging", "Outer begin dragging", "Outer drag dragging",
            "Outer end dragging"}));
}

// With no IDrag that wants the drag, the press stays with Row, and more movement is forgiven: 20
// is still a click, although dragThreshold is 10. After 100 Row is released without `dragging`,
// but not clicked.
TEST_F(Pointers, ASmallMovementStillCountsAsAClick) {
    for (auto* name : {"List", "Outer"}) Hand::Find(name).Get<Sheet>()->wantsDrag = false;
    Hand::Drag("Icon", {0, 20}, 2);
    EXPECT_EQ(ConsumeLog(), (Lines{"Row down", "Row up", "Row click"}));

    Hand::Drag("Icon", {0, 100}, 2);
    EXPECT_EQ(ConsumeLog(), (Lines{"Row down", "Row up"}));
}

// Unlike a press, hovering isn't used up by the nearest listener. Row has no watcher, and the
// events still go on to List and Outer, from the inside out.
TEST_F(Pointers, EnterAndExitReachAllAncestors) {
    for (auto* name : {"Icon", "List", "Outer"}) Hand::Find(name).Add<HoverWatcher>();
    Vec2 middle = Screen::Size() / 2;
    auto moveMouse = [&](Vec2 to) {
        Input::Post({Input::Event::Move, Input::Mouse, to});
        App::Step(0.1);
        return ConsumeLog();
    };
    EXPECT_EQ(moveMouse(middle), (Lines{"Icon enter", "List enter", "Outer enter"}));
    // 240 pixels up is outside List, which ends at 200, but inside Outer, which ends at 250. So
    // Outer hears nothing.
    EXPECT_EQ(moveMouse(middle + Vec2{0, 240}), (Lines{"Icon exit", "List exit"}));

    // Added while the pointer is over Outer already. This watcher hears the exit without having
    // heard an enter.
    Hand::Find("Outer").Add<HoverWatcher>();
    EXPECT_EQ(moveMouse({1, 1}), (Lines{"Outer exit", "Outer exit"}));  // from both parts of the node
}

TEST_F(Pointers, HoverEventsReachAllComponentsOfANode) {
    Hand::Find("Icon").Add<HoverWatcher>();
    Hand::Find("Icon").Add<HoverWatcher>();
    Input::Post({Input::Event::Move, Input::Mouse, Screen::Size() / 2});
    App::Step(0.1);
    EXPECT_EQ(ConsumeLog(), (Lines{"Icon enter", "Icon enter"}));
}

// Code that looks at the input once a frame would miss a finger that comes and goes between two
// frames. So the release is held back until the next step, and the touch is gone only in the
// third.
TEST_F(Pointers, ATapWithinOneFrameIsSpreadOverTwo) {
    Input::Post({Input::Event::Down, 0, Screen::Size() / 2});
    Input::Post({Input::Event::Up, 0, Screen::Size() / 2});

    App::Step(0.1);
    EXPECT_EQ(Input::Touches().at(0).phase, TouchPhase::Began);
    EXPECT_TRUE(Input::IsPrimaryHeld());

    App::Step(0.1);
    EXPECT_EQ(Input::Touches().at(0).phase, TouchPhase::Ended);
    EXPECT_FALSE(Input::IsPrimaryHeld());

    App::Step(0.1);
    EXPECT_TRUE(Input::Touches().empty());
    EXPECT_EQ(ConsumeLog(), (Lines{"Row down", "Row up", "Row click"}));
}

// The veil is the canvas's newest child and lies on top. While its Image takes the pointer,
// Hand::Tap throws instead of tapping what the player couldn't reach. With blocksRaycasts off, the
// veil is still there, but the tap passes through it.
TEST_F(Pointers, OnlyACoverThatBlocksPointersHidesANode) {
    auto& veil = Node::New("Veil", &Hand::Find("Canvas"));
    veil.Rect()->FillParent();
    veil.Add<Image>();
    EXPECT_THROW(Hand::Tap("Icon"), InvalidOperation);

    veil.Add<CanvasGroup>().blocksRaycasts = false;
    Hand::Tap("Icon");
    EXPECT_EQ(ConsumeLog().size(), 3u);
}

// One axis of zero is enough to leave no area to hit, even if the other keeps its full size.
TEST_F(Pointers, ANodeScaledToZeroIsNotHit) {
    auto& prize = Node::New("Prize", &Hand::Find("Canvas"));
    prize.Rect()->FillParent();
    prize.Add<Image>();
    for (Vec3 nothing : {Vec3{0, 0, 0}, Vec3{0, 1, 1}, Vec3{1, 0, 1}}) {
        prize.Place().scale = nothing;
        EXPECT_EQ(Hand::Obstacle("Icon"), "");
    }

    // A tenth of the width is still about 37 of 366 pixels and covers the icon's middle.
    prize.Place().scale = Vec3{0.1f, 1, 1};
    EXPECT_NE(Hand::Obstacle("Icon"), "");
}

// The second tap goes to another button than the first. It counts because Next was there before
// the first tap and nothing has opened or closed in between.
TEST_F(Pointers, ADoubleClickMayHitTwoNeighbours) {
    auto& next = Node::New("Next", &Hand::Find("List"));
    next.Rect()->SetSize({400, 100});
    next.Rect()->anchoredPosition = Vec2{0, 100};
    next.Add<Image>();
    next.Add<Button>();
    // Row is 100 units high, so its upper edge is 50 units or 25 pixels above the middle. The taps
    // land at 21 pixels, on Row, and at 29, on Next.
    const Vec2 border = Screen::Size() / 2 + Vec2{0, 25};  // a pixel is two units

    for (bool isSecond : {false, true}) {
        const Vec2 place = border + Vec2{0, isSecond ? 4.f : -4.f};
        Input::Post({.kind = Input::Event::Down, .pointer = 0, .position = place, .isSecond = isSecond});
        Input::Post({.kind = Input::Event::Up, .pointer = 0, .position = place});
        for (int frame = 0; frame < 2; ++frame) App::Step(0.1);
    }

    EXPECT_EQ(ConsumeLog(), (Lines{"Row down", "Row up", "Row click", "Next down", "Next up", "Next click"}));
}

// The fingers go down one per frame and then up one per frame, so that all are down together
// before the first is lifted. Two fingers are tried after three, which also shows that the blocked
// clicks don't outlast the touch.
TEST_F(Pointers, ThreeFingersClickNothing) {
    const auto clicks = [&](int fingers) {
        for (auto kind : {Input::Event::Down, Input::Event::Up}) {
            for (int finger = 0; finger < fingers; ++finger) {
                Input::Post({kind, finger, Screen::Size() / 2});
                App::Step(0.1);
            }
        }
        return std::ranges::count(ConsumeLog(), "Row click");
    };
    EXPECT_EQ(clicks(3), 0);
    EXPECT_EQ(clicks(2), 2);
}

// Programs for recordings and calls have such hotkeys. X11 reports the keys to the game, too.
TEST_F(Pointers, HotkeysOfOtherProgramsAreIgnored) {
    // Stays 0 to the end, since Ctrl+Shift+Q must not count as the game's own Ctrl+Q.
    int closes = 0;
    Display::AskBeforeClosing([&] {
        ++closes;
        return false;
    });
    struct Case {
        SDL_Keycode key;
        int modifiers;
        bool isForGame;
    };
    // Shift, the left Alt and the GUI key each take a function key away from the game, but the
    // lock keys and AltGr don't. Ctrl+Shift takes away a letter, except V. Shift with Tab stays
    // with the game.
    const Case cases[] = {
        {SDLK_F12, KMOD_NUM | KMOD_CAPS, true},
        {SDLK_F12, KMOD_RALT, true},  // AltGr
        {SDLK_F12, KMOD_LSHIFT, false},
        {SDLK_F5, KMOD_LALT, false},
        {SDLK_F5, KMOD_LGUI, false},
        {SDLK_m, KMOD_LCTRL, true},
        {SDLK_m, KMOD_LCTRL | KMOD_LSHIFT, false},
        {SDLK_q, KMOD_LCTRL | KMOD_LSHIFT, false},
        {SDLK_v, KMOD_LCTRL | KMOD_LSHIFT, true},
        {SDLK_TAB, KMOD_LSHIFT, true},
    };
    for (auto& [key, modifiers, isForGame] : cases) {
        SDL_Event event;
        SDL_zero(event);
        event.type = SDL_KEYDOWN;
        event.key.keysym.sym = key;
        event.key.keysym.mod = Uint16(modifiers);
        Display::Events().Raise(event);
        App::Step(0.1);
        // The list holds the keystrokes of the last frame only, so a case isn't disturbed by those
        // before it.
        EXPECT_EQ(Input::Keystrokes().size(), size_t(isForGame)) << SDL_GetKeyName(key) << ' ' << modifiers;
    }
    EXPECT_EQ(closes, 0);
    // The callback refers to the local `closes` and must be gone before the test returns.
    Display::AskBeforeClosing(nullptr);
}

// SDL sends further SDL_KEYDOWN events with `repeat` set while a key is held. For Tab and Return
// these are dropped, or a held key would press button after button. Backspace keeps them, so that
// holding it deletes on: three events give three keystrokes.
TEST_F(Pointers, HeldKeysThatPressButtonsCountOnce) {
    const std::pair<SDL_Keycode, size_t> cases[] = {{SDLK_TAB, 1}, {SDLK_RETURN, 1}, {SDLK_BACKSPACE, 3}};
    for (auto& [key, count] : cases) {
        SDL_Event event;
        SDL_zero(event);
        event.type = SDL_KEYDOWN;
        event.key.keysym.sym = key;
        for (int i = 0; i < 3; ++i) {
            event.key.repeat = i > 0;
            Display::Events().Raise(event);
        }
        App::Step(0.1);
        EXPECT_EQ(Input::Keystrokes().size(), count) << SDL_GetKeyName(key);
    }
}

// Sends one stream of SDL events through mouse, hotkeys and typed text, and checks what Input
// makes of it. The parts build on each other: each sends the release of Ctrl before text that
// should count.
TEST_F(Pointers, WindowEventsBecomePointerAndKeyInput) {
    auto send = [](uint32_t type, auto set) {
        SDL_Event event;
        SDL_zero(event);
        event.type = type;
        set(event);
        Display::Events().Raise(event);
    };
    auto clickTheRow = [](SDL_Event& e) {
        e.button.button = SDL_BUTTON_LEFT;
        e.button.x = MiddleX;
        e.button.y = MiddleY;
    };
    send(SDL_MOUSEMOTION, [](SDL_Event& e) {
        e.motion.x = MiddleX;
        e.motion.y = MiddleY;
    });
    send(SDL_MOUSEBUTTONDOWN, clickTheRow);
    send(SDL_MOUSEBUTTONUP, clickTheRow);
    // The fields are the key's place, its own letter, the modifiers and an unused one.
    send(SDL_KEYDOWN, [](SDL_Event& e) { e.key.keysym = {SDL_SCANCODE_V, SDLK_v, KMOD_LCTRL, 0}; });
    send(SDL_KEYUP, [](SDL_Event& e) { e.key.keysym = {SDL_SCANCODE_LCTRL, SDLK_LCTRL, 0, 0}; });
    send(SDL_TEXTINPUT, [](SDL_Event& e) { std::strcpy(e.text.text, "ß"); });

    App::Step(0.1);
    EXPECT_EQ(Input::MousePosition(), (Vec2{MiddleX, MiddleY}));
    EXPECT_TRUE(Input::IsPrimaryHeld());
    // The release waits for this second frame, and the keys sent after it wait too, which keeps
    // the order. So the keystrokes are checked only now.
    App::Step(0.1);
    EXPECT_EQ(ConsumeLog(), (Lines{"Row down", "Row up", "Row click"}));
    ASSERT_EQ(Input::Keystrokes().size(), 2u);
    EXPECT_EQ(Input::Keystrokes()[0].key, Key::Paste);
    EXPECT_EQ(Input::Keystrokes()[1].text, "ß");

    // Greek and Cyrillic keyboards have no Latin letters, so the key's place tells which command is meant.
    // X11 also sends the key's own letter as text, which doesn't count.
    send(SDL_KEYDOWN, [](SDL_Event& e) { e.key.keysym = {SDL_SCANCODE_C, 0x441, KMOD_LCTRL, 0}; });
    send(SDL_TEXTINPUT, [](SDL_Event& e) { std::strcpy(e.text.text, "с"); });
    send(SDL_KEYUP, [](SDL_Event& e) { e.key.keysym = {SDL_SCANCODE_LCTRL, SDLK_LCTRL, 0, 0}; });
    App::Step(0.1);
    ASSERT_EQ(Input::Keystrokes().size(), 1u);
    EXPECT_EQ(Input::Keystrokes()[0].key, Key::Copy);
    EXPECT_EQ(Input::Keystrokes()[0].code, 'c');

    // A text field gets what was typed. The board needs the Latin letter on the same key.
    auto& field = Node::New("Field", &Hand::Find("Canvas")).Add<InputField>();
    // The label must not take the pointer from the field.
    field.label = &Node::New("Text", field.node).Add<Label>();
    field.label->raycastTarget = false;
    field.Focus();
    const auto writeTau = [&] { send(SDL_TEXTINPUT, [](SDL_Event& e) { std::strcpy(e.text.text, "τ"); }); };
    send(SDL_KEYDOWN, [](SDL_Event& e) { e.key.keysym = {SDL_SCANCODE_T, 0x3C4, 0, 0}; });
    writeTau();
    writeTau();
    send(SDL_KEYDOWN, [](SDL_Event& e) { e.key.keysym = {SDL_SCANCODE_B, 0x3B2, KMOD_LCTRL, 0}; });
    send(SDL_KEYUP, [](SDL_Event& e) { e.key.keysym = {SDL_SCANCODE_LCTRL, SDLK_LCTRL, 0, 0}; });
    writeTau();
    App::Step(0.1);
    EXPECT_EQ(*field.text, "τττ");
    // In order: the T key, its τ, a τ without a key, Ctrl+B and a last τ. The release of Ctrl adds
    // none.
    ASSERT_EQ(Input::Keystrokes().size(), 5u);
    EXPECT_EQ(Input::Keystrokes()[1].LatinText(), "t");
    // The τ at 2 follows another text, and the one at 4 follows a hotkey. Neither may borrow the
    // Latin letter of an earlier key.
    for (size_t at : {2, 4}) {
        EXPECT_EQ(Input::Keystrokes()[at].LatinText(), "τ") << "No key has written this letter";
    }

    int closes = 0;
    Display::AskBeforeClosing([&] {
        ++closes;
        return false;
    });
    // Returns the count without a step, because the question is asked as soon as the event is
    // raised. The key is known by its place, as its own letter isn't Latin.
    const auto pressCtrlQ = [&] {
        send(SDL_KEYDOWN, [](SDL_Event& e) { e.key.keysym = {SDL_SCANCODE_Q, 0x439, KMOD_LCTRL, 0}; });
        return closes;
    };
    EXPECT_EQ(pressCtrlQ(), 0) << "The player is writing";
    field.Blur();
    EXPECT_EQ(pressCtrlQ(), 1);
    // Ctrl+Q is held back only while the focused field contains text, so an empty one lets it
    // through.
    field.text = "";
    field.Focus();
    EXPECT_EQ(pressCtrlQ(), 2) << "Nothing is written yet";
    Display::AskBeforeClosing(nullptr);
    field.node->Destroy();
}

// The click that activates the window works as usual. But WasAnythingPressed leaves it out, because the
// player hasn't read yet what the window shows.
TEST_P(ClicksAndTaps, MayActivateTheWindow) {
    SDL_Event focus;
    SDL_zero(focus);
    focus.type = SDL_WINDOWEVENT;
    focus.window.event = SDL_WINDOWEVENT_FOCUS_GAINED;
    // `time` is 0 here and Click adds 1000, so the window gets the focus at 999 and the click
    // comes at 1000. The loop's second click, at 2000, is an ordinary one.
    focus.window.timestamp = time + 999;  // a millisecond before the first click
    Display::Events().Raise(focus);

    for (bool activatesWindow : {true, false}) {
        Click(1);
        App::Step(0.1);
        EXPECT_EQ(Input::WasAnythingPressed(), !activatesWindow);
        App::Step(0.1);
        EXPECT_EQ(ConsumeLog(), (Lines{"Row down", "Row up", "Row click"}));
    }
}

// A double click may be meant for one thing only. If the first click opens or closes something,
// the second would hit what the player hasn't aimed at, so it is dropped. Two clicks on an
// unchanged screen both count.
TEST_P(ClicksAndTaps, OnlyReachTheirFirstTargetIfTheyAreDouble) {
    const Lines rowEvents{"Row down", "Row up", "Row click"};
    const Lines popupEvents{"Popup down", "Popup up", "Popup click"};

    Click(1);
    Click(2);
    std::string heldInFrames;
    for (int frame = 0; frame < 4; ++frame) {
        App::Step(0.1);
        heldInFrames += Input::IsPrimaryHeld() ? '1' : '0';
    }
    EXPECT_EQ(heldInFrames, "1010") << "Both presses are seen, although a touchpad reports them at once";
    EXPECT_EQ(ConsumeLogAfterFrames(),
        (Lines{"Row down", "Row up", "Row click", "Row down", "Row up", "Row click"}));

    // Lies over the icon. Row's action opens it and its own action closes it, so each click
    // changes what the next one would meet.
    auto& popup = Node::New("Popup", &Hand::Find("Canvas"));
    popup.Add<Image>();
    popup.Add<Button>().action = [&] { popup.SetActive(false); };
    popup.SetActive(false);
    Hand::Find("Row").Get<Button>()->action = [&] { popup.SetActive(true); };

    Click(1);
    Click(2);
    EXPECT_EQ(ConsumeLogAfterFrames(), rowEvents)
        << "The second click doesn't reach the popup that the first one has opened";
    Click(1);
    Click(2);
    EXPECT_EQ(ConsumeLogAfterFrames(), popupEvents)
        << "The second click doesn't reach the row that the first one has uncovered";
    // Comes 200 ms after the dropped click, but as the third in a row it counts. It opens the
    // popup again, which is why this is closed below.
    Click(3);
    EXPECT_EQ(ConsumeLogAfterFrames(), rowEvents) << "The player goes on clicking";

    popup.SetActive(false);
    // A disabled button hears nothing, so this first click has no target and can't have changed
    // anything.
    Hand::Find("Row").Get<Button>()->enabled = false;
    Click(1);
    EXPECT_EQ(ConsumeLogAfterFrames(), Lines());
    Hand::Find("Row").Get<Button>()->enabled = true;
    Click(2);
    EXPECT_EQ(ConsumeLogAfterFrames(), rowEvents)
        << "The first click was too early, so the second one counts";
}

TEST_P(ClicksAndTaps, DoNotReachWhatLiesBelowAClosedPopup) {
    struct {
        float height;  // at 160, the second click lies just below the popup
        bool isFading;
    } cases[] = {{0, false}, {160, false}, {160, true}};
    // The popup is 100 pixels high. At a height of 160 units it reaches from 30 to 130 pixels
    // above the middle: the first click, at 35, hits it, and the second, at 20, would hit the
    // icon. At 0 both places lie on the popup.
    for (auto [height, isFading] : cases) {
        auto& popup = Node::New("Popup", &Hand::Find("Canvas"));
        popup.Add<Image>();
        popup.Rect()->SetSize({200, 200});
        popup.Rect()->anchoredPosition = Vec2{0, height};
        popup.Add<Button>().action = [&] {
            // A closing popup is either gone at once or stays and lets the pointer through. The
            // second click must be dropped in both cases.
            if (!isFading) return popup.Destroy();
            popup.Add<CanvasGroup>().blocksRaycasts = false;
        };

        Click(1, MiddleY - 35);  // above the row's icon, where nothing else can be clicked
        Click(2, MiddleY - 20);
        EXPECT_EQ(ConsumeLogAfterFrames(), (Lines{"Popup down", "Popup up", "Popup click"}));
    }
}

TEST_P(ClicksAndTaps, CountAgainWhereTheFirstOneHasOpenedNothing) {
    const Lines rowEvents{"Row down", "Row up", "Row click"};

    // The first click lies just above the row's icon.
    Hand::Find("Outer").Add<Button>();
    // 35 pixels above the middle misses the icon and meets Outer, which has a button in this test
    // only. The second click, at 20, is on the icon.
    Click(1, MiddleY - 35);
    EXPECT_EQ(ConsumeLogAfterFrames().front(), "Outer down");
    Click(2, MiddleY - 20);
    EXPECT_EQ(ConsumeLogAfterFrames(), rowEvents) << "The player has missed it at first";

    auto& row = Hand::Find("Row");
    auto& next = Node::New("Next", row.Parent());
    next.Add<Image>();
    next.Add<Button>();
    next.Rect()->anchoredPosition = {0, 300};
    // Row and Next change places, 300 units or 150 pixels apart. Both were on the screen before,
    // so this isn't taken for something that has opened.
    row.Get<Button>()->action = [&] {
        row.Rect()->anchoredPosition = {0, 300};
        next.Rect()->anchoredPosition = {0, 0};
    };
    Click(1);
    Click(2);
    EXPECT_EQ(ConsumeLogAfterFrames(),
        (Lines{"Row down", "Row up", "Row click", "Next down", "Next up", "Next click"}))
        << "The next one has moved into the row's place";
}

// A click that was ignored for coming too soon must not make the next one void as the second of a
// double click.
TEST_P(ClicksAndTaps, CountAfterOneThatCameTooEarly) {
    Click(1);
    ConsumeLogAfterFrames();
    auto& popup = Node::New("Popup", &Hand::Find("Canvas"));
    popup.Add<Image>();
    popup.Add<Button>();
    IgnoreHastyClicks();

    Click(1);
    EXPECT_EQ(ConsumeLogAfterFrames(), Lines());
    // Lets five more frames pass, which makes ten since the ignored click.
    ConsumeLogAfterFrames();
    Click(2);
    EXPECT_EQ(ConsumeLogAfterFrames(), (Lines{"Popup down", "Popup up", "Popup click"}));

    Click(1);  // skips something
    // Called while the click above still waits for its frame. Five frames later, another click is
    // still ignored.
    IgnoreHastyClicks(/*wasSkippable=*/true);
    ConsumeLogAfterFrames();
    Click(1);
    EXPECT_EQ(ConsumeLogAfterFrames(), Lines());
}

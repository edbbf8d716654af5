// Pointers (the mouse, each finger) and what they do to nodes. A component that implements one of the interfaces below
// hears of pointers on its own node and on everything below it that does not listen itself.
#pragma once
#include "engine/input.h"
#include "engine/node.h"

namespace Engine {

class Camera;
struct Hit;

struct PointerEvent {
    int pointer = Input::Mouse;
    Vec2 position;  // on the screen, as all that follow
    Vec2 pressPosition;
    Vec2 delta;  // since the last event
    Vec2 wheel;
    // it has moved farther than the threshold since it was pressed, and somebody follows
    bool dragging = false;
    Weak<Node> over;  // what lies on top under it
    Weak<Engine::Camera> camera;  // that sees it
};

struct IPointerDown {
    virtual void OnPointerDown(PointerEvent& event) = 0;
};
// to whom the press went, wherever it ends
struct IPointerUp {
    virtual void OnPointerUp(PointerEvent& event) = 0;
};
// pressed and released there, no drag between
struct IPointerClick {
    virtual void OnPointerClick(PointerEvent& event) = 0;
};
struct IPointerEnter {
    virtual void OnPointerEnter(PointerEvent& event) = 0;
};  // also all nodes above
struct IPointerExit {
    virtual void OnPointerExit(PointerEvent& event) = 0;
};
struct IWheel {
    // or else the next one above is asked
    virtual bool WantsWheel(const PointerEvent& event) { return (void)event, true; }
    virtual void OnWheel(PointerEvent& event) = 0;
};

// When a drag begins on another node than the press went to, that one gets its OnPointerUp (dragging) and no more.
struct IDrag {
    virtual void OnDragPossible(PointerEvent& event) { (void)event; }  // pressed, not moved yet
    // the innermost one's: a drag begins at so many thresholds
    virtual float Slack(const PointerEvent& event) { return (void)event, 1.f; }
    // or else the next one above is asked
    virtual bool WantsDrag(const PointerEvent& event) { return (void)event, true; }
    virtual void OnBeginDrag(PointerEvent& event) { (void)event; }
    virtual void OnDrag(PointerEvent& event) { (void)event; }  // whenever it moves
    virtual void OnEndDrag(PointerEvent& event) { (void)event; }
};

// Hears the keyboard while it has the focus. A press elsewhere takes that away.
struct IKeyboard {
    virtual void OnSelected(bool selected) = 0;
    virtual void OnKeystroke(const Keystroke& keystroke) = 0;
};

class EventSystem {
public:
    static inline float dragThreshold = 10;

    static std::vector<Hit> RaycastAll(Vec2 screen);  // topmost first

    static void Select(Component* keyboard);  // one that is an IKeyboard, or none
    static Component* Selected();

    static void Run();  // a frame's input; App calls it
    static void Reset();
};

}

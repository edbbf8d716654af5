// Pointers, which are the mouse and each finger, and how components hear of them. A component implements
// some of the interfaces below. It then gets the events of its own node and of the nodes below it, unless
// one of these has a component that implements the same interface.
#pragma once
#include "engine/input.h"
#include "engine/node.h"

namespace Engine {

class Camera;
struct Hit;

// What a component is told. Positions are in pixels from the screen's lower left corner.
struct PointerEvent {
    int pointer = Input::Mouse;
    Vec2 position;
    Vec2 pressPosition;
    Vec2 delta;                   // since the last event
    Vec2 wheel;                   // how far the wheel was turned, in lines
    bool dragging = false;        // this press is no click, but a drag or something else
    Weak<Node> over;              // the topmost node under the pointer
    Weak<Engine::Camera> camera;  // the camera that shows `over`
};

struct IPointerDown {
    virtual void OnPointerDown(PointerEvent& event) = 0;
};
// Called when the pointer is released, wherever it is by then, on the component that got the press.
struct IPointerUp {
    virtual void OnPointerUp(PointerEvent& event) = 0;
};
// Called after a press and a release on the same component, unless the pointer was dragged in between.
struct IPointerClick {
    virtual void OnPointerClick(PointerEvent& event) = 0;
};
// Called when the pointer comes over the component's node or a node below it.
struct IPointerEnter {
    virtual void OnPointerEnter(PointerEvent& event) = 0;
};
struct IPointerExit {
    virtual void OnPointerExit(PointerEvent& event) = 0;
};
struct IWheel {
    // If this returns false, the next IWheel above the node is asked. If none wants the event, the
    // first one gets it.
    virtual bool WantsWheel(const PointerEvent&) { return true; }
    virtual void OnWheel(PointerEvent& event) = 0;
};

// The press and the drag can go to components of different nodes. When the drag begins, the one that got the
// press is then told by OnPointerUp, with `dragging` set, and hears nothing after that.
struct IDrag {
    // Called at each press on the node or below it. If the press has an effect already, such as stopping
    // a moving list, this sets `dragging`. Then nothing is clicked, but a drag can still begin.
    virtual void OnDragPossible(PointerEvent&) {}
    // How far the pointer must move before the drag begins, as a multiple of EventSystem::dragThreshold.
    // Only the IDrag nearest to the node under the pointer is asked.
    virtual float DragSlack(const PointerEvent&) { return 1.f; }
    // If this returns false, the next IDrag above the node is asked.
    virtual bool WantsDrag(const PointerEvent&) { return true; }
    virtual void OnBeginDrag(PointerEvent&) {}
    virtual void OnDrag(PointerEvent&) {}  // called whenever the pointer moves
    virtual void OnEndDrag(PointerEvent&) {}
};

// Gets the keyboard's input while it has the focus; see EventSystem::Select. It loses the focus when
// the player presses elsewhere.
struct IKeyboard {
    virtual void OnSelected(bool selected) = 0;
    virtual void OnKeystroke(const Keystroke& keystroke) = 0;
};

class EventSystem {
public:
    static inline float dragThreshold = 10;

    static std::vector<Hit> RaycastAll(Vec2 screen);  // topmost first

    static void Select(Component* keyboard);  // gives the focus to an IKeyboard; null takes it away
    static Component* Selected();

    static void Run();  // handles the input of a frame; App::Step calls it
    static void Reset();
};

}

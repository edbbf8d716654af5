#include "engine/pointer.h"

#include "engine/camera.h"
#include "engine/canvas.h"
#include "engine/painter.h"

namespace Engine {

namespace {

struct Pointer {
    PointerEvent event;
    std::vector<Weak<Node>> enteredNodes;  // the node under the pointer and all nodes above it
    Weak<Component> pressTarget;  // gets OnPointerUp; empty once that was called
    Weak<Component> clickTarget;  // gets OnPointerClick if this becomes a click
    Weak<Component> dragTarget;    // handles the drag, or is the first to be asked for it
    bool isDown = false;
    bool isDragDecided = false;
};

std::map<int, Pointer> pointers;

// What the last press went to. It isn't kept in the Pointer, which a finger loses between two taps.
struct PressedThing {
    Weak<Component> listener;  // may have been destroyed since
    Rect area;  // where it was on the screen
    Vec2 position;  // of the pointer
};
std::optional<PressedThing> lastPressed;  // empty if no component listened

Weak<Component> focusedKeyboard;

template <class F>
void CallGuarded(Component& component, F call) {
    try {
        call();
    } catch (...) {
        MainThread::Report(Concat(component.node->Path(), ": pointer event"));
    }
}

// Asks a component something about the pointer. If the component throws, the answer is `otherwise`.
template <class Handler, class Answer, class F>
Answer Ask(Component& component, Answer otherwise, F ask) {
    Answer answer = otherwise;
    CallGuarded(component, [&] { answer = ask(dynamic_cast<Handler&>(component)); });
    return answer;
}

// Calls all components of the node that implement the interface. So a button and a tip on the same node both
// learn that the mouse is over them.
template <class Handler, class F>
void NotifyAll(Node& node, F call) {
    std::vector<Weak<Component>> listeners;
    for (auto* handler : node.GetAll<Handler>()) listeners.push_back(dynamic_cast<Component*>(handler));
    for (auto& listener : listeners) {
        if (listener && listener->IsActiveAndEnabled()) {
            CallGuarded(*listener, [&] { call(dynamic_cast<Handler&>(*listener)); });
        }
    }
}

// Returns the component that gets an event: one of the node, or else of the nearest node above that has one.
template <class Handler>
Component* FindListener(Node* node) {
    for (; node; node = node->Parent()) {
        for (auto* handler : node->GetAll<Handler>()) {
            auto& component = dynamic_cast<Component&>(*handler);
            if (component.IsActiveAndEnabled()) return &component;
        }
    }
    return nullptr;
}

// Returns the component that a press goes to, even if it only wants to hear of the release or of a click.
Component* FindPressListener(Node* node) {
    if (auto* down = FindListener<IPointerDown>(node)) return down;
    if (auto* up = FindListener<IPointerUp>(node)) return up;
    return FindListener<IPointerClick>(node);
}

template <class Handler, class F>
void Notify(const Weak<Component>& component, F call) {
    if (!component) return;
    if (auto* handler = dynamic_cast<Handler*>(component.Get())) {
        CallGuarded(*component, [&] { call(*handler); });
    }
}

// ---- What lies under the pointer ----

void UpdateNodeUnder(PointerEvent& event) {
    auto hits = EventSystem::RaycastAll(event.position);
    event.over = hits.empty() ? nullptr : hits[0].component->node;
    event.camera = hits.empty() ? nullptr : hits[0].camera;
}

void NotifyEnterAndExit(Pointer& p, Node* over) {
    std::vector<Weak<Node>> now;
    for (Node* node = over; node; node = node->Parent()) now.push_back(node);
    auto before = std::exchange(p.enteredNodes, now);
    for (auto& node : before) {
        if (node && std::ranges::find(now, node) == now.end()) {
            NotifyAll<IPointerExit>(*node, [&](auto& h) { h.OnPointerExit(p.event); });
        }
    }
    for (auto& node : now) {
        if (node && std::ranges::find(before, node) == before.end()) {
            NotifyAll<IPointerEnter>(*node, [&](auto& h) { h.OnPointerEnter(p.event); });
        }
    }
}

// ---- Press, drag, release ----

Rect AreaOnScreen(Node& node) {
    if (!node.Rect()) return {0, 0, Screen::Size().x, Screen::Size().y};
    const Rect area = node.Rect()->WorldRect();
    auto& camera = Camera::Of(node);
    return Rect::Between(camera.WorldToScreen(area.Min()).Flat(), camera.WorldToScreen(area.Max()).Flat());
}

// Three fingers make a gesture for the desktop, such as a swipe to another workspace. They click nothing.
void PreventClicksOfThreeFingers() {
    std::vector<Pointer*> fingers;
    for (auto& [id, pointer] : pointers) {
        if (id != Input::Mouse && pointer.isDown) fingers.push_back(&pointer);
    }
    if (fingers.size() < 3) return;
    for (auto* finger : fingers) finger->event.dragging = true;
}

// Whether the second press of a double click meets something that the first one has opened or uncovered. The
// player didn't mean what is there now.
bool IsUnmeant(const PressedThing& first, const Weak<Component>& listener, Vec2 position) {
    // A popup that is closing is still visible, but lets pointers through.
    const bool isStillThere = first.listener && first.listener->IsActiveAndEnabled() &&
        CanvasGroup::IsTouchable(*first.listener->node);
    const bool isForNeighbor = isStillThere && !first.area.Contains(position);
    if (first.listener == listener || isForNeighbor) return false;
    // The first press may have missed a small thing on a large one, such as a tile on the board.
    const auto hits = EventSystem::RaycastAll(first.position);
    const Weak<Component> nowAtFirst = hits.empty() ? nullptr : FindPressListener(hits[0].component->node);
    if (first.listener && first.listener == nowAtFirst) return false;
    // In a row of tiles, the next one moves into the place of the one that was pressed.
    const bool hasMovedAside = isStillThere && listener &&
        first.listener->node->Parent() == listener->node->Parent() &&
        !AreaOnScreen(*first.listener->node).Contains(position);
    return !hasMovedAside;
}

void BeginPress(Pointer& p, bool isSecond) {
    auto& e = p.event;
    e.pressPosition = e.position;
    e.dragging = false;
    p.isDown = true;
    p.isDragDecided = false;
    p.clickTarget = nullptr;
    p.dragTarget = FindListener<IDrag>(e.over.Get());

    const Weak<Component> listener = FindPressListener(e.over.Get());
    std::optional<PressedThing> pressed;
    if (listener) pressed = {listener, AreaOnScreen(*listener->node), e.position};
    const auto before = std::exchange(lastPressed, pressed);
    const bool isUnmeant = isSecond && before && IsUnmeant(*before, listener, e.position);

    NotifyEnterAndExit(p, e.over.Get());
    for (Node* node = e.over.Get(); node; node = node->Parent()) {
        NotifyAll<IDrag>(*node, [&](auto& h) { h.OnDragPossible(e); });
    }
    PreventClicksOfThreeFingers();
    if (isUnmeant || e.dragging) return;  // this press can only become a drag

    Component* keyboard = FindListener<IKeyboard>(e.over.Get());
    if (focusedKeyboard && keyboard != focusedKeyboard.Get()) EventSystem::Select(nullptr);
    p.clickTarget = FindListener<IPointerClick>(e.over.Get());
    p.pressTarget = listener;
    Notify<IPointerDown>(p.pressTarget, [&](auto& h) { h.OnPointerDown(e); });
}

// Ends the press without a click, because another component takes over the pointer.
void EndPressWithoutClick(Pointer& p) {
    Notify<IPointerUp>(std::exchange(p.pressTarget, nullptr), [&](auto& h) { h.OnPointerUp(p.event); });
    p.clickTarget = nullptr;
}

void BeginDrag(Pointer& p) {
    p.isDragDecided = true;
    while (auto* candidate = p.dragTarget.Get()) {
        if (Ask<IDrag>(*candidate, /*otherwise=*/false, [&](auto& h) { return h.WantsDrag(p.event); })) break;
        p.dragTarget = FindListener<IDrag>(candidate->node->Parent());
    }
    if (!p.dragTarget) return;
    p.event.dragging = true;
    if (p.pressTarget && p.pressTarget->node != p.dragTarget->node) EndPressWithoutClick(p);
    Notify<IDrag>(p.dragTarget, [&](auto& h) { h.OnBeginDrag(p.event); });
}

// How far the pointer must move from the place of the press before a drag begins.
float DragThreshold(Pointer& p) {
    if (!p.dragTarget) return EventSystem::dragThreshold;
    return EventSystem::dragThreshold *
        Ask<IDrag>(*p.dragTarget, /*otherwise=*/1.f, [&](auto& h) { return h.DragSlack(p.event); });
}

void MovePointer(Pointer& p) {
    auto& e = p.event;
    if (!p.isDown) return NotifyEnterAndExit(p, e.over.Get());
    if (!p.isDragDecided && (e.position - e.pressPosition).Length() > DragThreshold(p)) BeginDrag(p);
    NotifyEnterAndExit(p, e.over.Get());
    if (p.isDragDecided) Notify<IDrag>(p.dragTarget, [&](auto& h) { h.OnDrag(e); });
}

void EndPress(Pointer& p, bool canceled) {
    auto& e = p.event;
    p.isDown = false;
    if (canceled) e.dragging = true;  // prevents a click
    auto clicked = p.clickTarget;
    Notify<IPointerUp>(std::exchange(p.pressTarget, nullptr), [&](auto& h) { h.OnPointerUp(e); });
    if (clicked && !e.dragging && FindListener<IPointerClick>(e.over.Get()) == clicked.Get()) {
        Notify<IPointerClick>(clicked, [&](auto& h) { h.OnPointerClick(e); });
    }
    if (p.isDragDecided) {
        Notify<IDrag>(std::exchange(p.dragTarget, nullptr), [&](auto& h) { h.OnEndDrag(e); });
    }
    e.dragging = false;
    if (e.pointer != Input::Mouse) NotifyEnterAndExit(p, nullptr);  // a lifted finger is over no node
}

void HandleInputEvent(const Input::Event& event) {
    if (event.kind == Input::Event::Type) {
        Weak<Component> keyboard = focusedKeyboard;
        return Notify<IKeyboard>(keyboard, [&](auto& h) { h.OnKeystroke(event.keystroke); });
    }
    auto& p = pointers[event.pointer];
    auto& e = p.event;
    e.pointer = event.pointer;
    if (event.kind == Input::Event::Wheel) {
        e.wheel = event.position;
        UpdateNodeUnder(e);
        Component* first = FindListener<IWheel>(e.over.Get());
        Component* listener = first;
        auto wantsWheel = [&](auto& h) { return h.WantsWheel(e); };
        while (listener && !Ask<IWheel>(*listener, /*otherwise=*/false, wantsWheel)) {
            listener = FindListener<IWheel>(listener->node->Parent());
        }
        return Notify<IWheel>(listener ? listener : first, [&](auto& h) { h.OnWheel(e); });
    }
    const bool isRelease = event.kind == Input::Event::Up || event.kind == Input::Event::Cancel;
    if (isRelease && !p.isDown) return;
    e.delta = event.position - e.position;
    e.position = event.position;
    UpdateNodeUnder(e);
    switch (event.kind) {
        case Input::Event::Down: BeginPress(p, event.isSecond); break;
        case Input::Event::Move: MovePointer(p); break;
        default: EndPress(p, event.kind == Input::Event::Cancel); break;
    }
    if (!p.isDown && event.pointer != Input::Mouse) pointers.erase(event.pointer);
}

}

// Whether a node is scaled down to a point or a line, so that nobody can see it.
static bool IsTooSmallToSee(const Transform& place) {
    const Matrix& world = place.World();
    return std::abs(world.right.x * world.up.y - world.right.y * world.up.x) < 1e-6f;
}

std::vector<Hit> EventSystem::RaycastAll(Vec2 screen) {
    auto hits = Painter::HitsAt(screen);
    std::erase_if(hits, [](const Hit& hit) { return IsTooSmallToSee(*hit.component->Place()); });
    return hits;
}

void EventSystem::Select(Component* keyboard) {
    if (focusedKeyboard.Get() == keyboard) return;
    Notify<IKeyboard>(std::exchange(focusedKeyboard, keyboard), [](auto& h) { h.OnSelected(false); });
    Notify<IKeyboard>(focusedKeyboard, [](auto& h) { h.OnSelected(true); });
}
Component* EventSystem::Selected() {
    return focusedKeyboard.Get();
}

void EventSystem::Run() {
    Input::BeginFrame();
    for (auto& event : Input::Events()) HandleInputEvent(event);
}

void EventSystem::Reset() {
    pointers.clear();
    lastPressed.reset();
    focusedKeyboard = nullptr;
    Input::Reset();
}

}

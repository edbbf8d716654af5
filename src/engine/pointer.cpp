#include "engine/pointer.h"

#include "engine/painter.h"

namespace Engine {

namespace {

struct Pointer {
    PointerEvent event;
    std::vector<Weak<Node>> entered;  // the node under the pointer and all nodes above it
    // The component that the last press went to, if any. It may have been destroyed since.
    std::optional<Weak<Component>> met;
    Weak<Component> pressed;  // gets OnPointerUp; empty once that was called
    Weak<Component> clicked;  // gets OnPointerClick if this becomes a click
    Weak<Component> drags;    // handles the drag, or is the first to be asked for it
    bool down = false;
    bool asked = false;
};

std::map<int, Pointer> pointers;
Weak<Component> selected;

template <class F>
void Guard(Component& component, F call) {
    try {
        call();
    } catch (...) {
        MainThread::Report(Concat(component.node->Path(), ": pointer event"));
    }
}

// Calls all components of the node that implement the interface. So a button and a tip on the same node both
// learn that the mouse is over them.
template <class Handler, class F>
void TellAll(Node& node, F call) {
    std::vector<Weak<Component>> listeners;
    for (auto* handler : node.GetAll<Handler>()) listeners.push_back(dynamic_cast<Component*>(handler));
    for (auto& listener : listeners) {
        if (listener && listener->IsActiveAndEnabled()) {
            Guard(*listener, [&] { call(dynamic_cast<Handler&>(*listener)); });
        }
    }
}

// Returns the component that gets an event: one of the node, or else of the nearest node above that has one.
template <class Handler>
Component* Listener(Node* node) {
    for (; node; node = node->Parent()) {
        for (auto* handler : node->GetAll<Handler>()) {
            auto& component = dynamic_cast<Component&>(*handler);
            if (component.IsActiveAndEnabled()) return &component;
        }
    }
    return nullptr;
}

// Returns the component that a press goes to, even if it only wants to hear of the release or of a click.
Component* PressListener(Node* node) {
    if (auto* down = Listener<IPointerDown>(node)) return down;
    if (auto* up = Listener<IPointerUp>(node)) return up;
    return Listener<IPointerClick>(node);
}

template <class Handler, class F>
void Tell(const Weak<Component>& component, F call) {
    if (!component) return;
    if (auto* handler = dynamic_cast<Handler*>(component.Get())) Guard(*component, [&] { call(*handler); });
}

// ---- What lies under the pointer ----

void LookUnder(PointerEvent& event) {
    auto hits = EventSystem::RaycastAll(event.position);
    event.over = hits.empty() ? nullptr : hits[0].component->node;
    event.camera = hits.empty() ? nullptr : hits[0].camera;
}

void EnterAndExit(Pointer& p, Node* over) {
    std::vector<Weak<Node>> now;
    for (Node* node = over; node; node = node->Parent()) now.push_back(node);
    auto before = std::exchange(p.entered, now);
    for (auto& node : before) {
        if (node && std::ranges::find(now, node) == now.end()) {
            TellAll<IPointerExit>(*node, [&](auto& h) { h.OnPointerExit(p.event); });
        }
    }
    for (auto& node : now) {
        if (node && std::ranges::find(before, node) == before.end()) {
            TellAll<IPointerEnter>(*node, [&](auto& h) { h.OnPointerEnter(p.event); });
        }
    }
}

// ---- Press, drag, release ----

void Press(Pointer& p, bool isSecond) {
    auto& e = p.event;
    // The first press of a double click may have opened or removed something. The player didn't mean
    // what is there now, so the second press counts only if it goes to the same component as the first.
    const Weak<Component> listener = PressListener(e.over.Get());
    const auto before = std::exchange(p.met, listener ? std::optional(listener) : std::nullopt);
    if (isSecond && before && *before != listener) return;
    e.pressPosition = e.position;
    e.dragging = false;
    p.down = true;
    p.asked = false;
    EnterAndExit(p, e.over.Get());
    Component* keyboard = Listener<IKeyboard>(e.over.Get());
    if (selected && keyboard != selected.Get()) EventSystem::Select(nullptr);

    p.clicked = Listener<IPointerClick>(e.over.Get());
    p.drags = Listener<IDrag>(e.over.Get());
    p.pressed = listener;
    Tell<IDrag>(p.drags, [&](auto& h) { h.OnDragPossible(e); });
    Tell<IPointerDown>(p.pressed, [&](auto& h) { h.OnPointerDown(e); });
}

// Ends the press without a click, because another component takes over the pointer.
void Lose(Pointer& p) {
    Tell<IPointerUp>(std::exchange(p.pressed, nullptr), [&](auto& h) { h.OnPointerUp(p.event); });
    p.clicked = nullptr;
}

void BeginDrag(Pointer& p) {
    p.asked = true;
    while (auto* candidate = p.drags.Get()) {
        if (dynamic_cast<IDrag&>(*candidate).WantsDrag(p.event)) break;
        p.drags = Listener<IDrag>(candidate->node->Parent());
    }
    if (!p.drags) return;
    p.event.dragging = true;
    if (p.pressed && p.pressed->node != p.drags->node) Lose(p);
    Tell<IDrag>(p.drags, [&](auto& h) { h.OnBeginDrag(p.event); });
}

// How far the pointer must move from the place of the press before a drag begins.
float WayToDrag(Pointer& p) {
    return EventSystem::dragThreshold * (p.drags ? dynamic_cast<IDrag&>(*p.drags).Slack(p.event) : 1);
}

void Move(Pointer& p) {
    auto& e = p.event;
    if (!p.down) return EnterAndExit(p, e.over.Get());
    if (!p.asked && (e.position - e.pressPosition).Length() > WayToDrag(p)) BeginDrag(p);
    EnterAndExit(p, e.over.Get());
    if (p.asked) Tell<IDrag>(p.drags, [&](auto& h) { h.OnDrag(e); });
}

void Release(Pointer& p, bool canceled) {
    auto& e = p.event;
    p.down = false;
    if (canceled) e.dragging = true;  // prevents a click
    auto clicked = p.clicked;
    Tell<IPointerUp>(std::exchange(p.pressed, nullptr), [&](auto& h) { h.OnPointerUp(e); });
    if (clicked && !e.dragging && Listener<IPointerClick>(e.over.Get()) == clicked.Get()) {
        Tell<IPointerClick>(clicked, [&](auto& h) { h.OnPointerClick(e); });
    }
    if (p.asked) Tell<IDrag>(std::exchange(p.drags, nullptr), [&](auto& h) { h.OnEndDrag(e); });
    e.dragging = false;
    if (e.pointer != Input::Mouse) EnterAndExit(p, nullptr);  // a lifted finger is over no node
}

void Handle(const Input::Event& event) {
    if (event.kind == Input::Event::Type) {
        Weak<Component> keyboard = selected;
        return Tell<IKeyboard>(keyboard, [&](auto& h) { h.OnKeystroke(event.keystroke); });
    }
    auto& p = pointers[event.pointer];
    auto& e = p.event;
    e.pointer = event.pointer;
    if (event.kind == Input::Event::Wheel) {
        e.wheel = event.position;
        LookUnder(e);
        Component* first = Listener<IWheel>(e.over.Get());
        Component* wants = first;
        while (wants && !dynamic_cast<IWheel&>(*wants).WantsWheel(e)) {
            wants = Listener<IWheel>(wants->node->Parent());
        }
        return Tell<IWheel>(wants ? wants : first, [&](auto& h) { h.OnWheel(e); });
    }
    const bool isRelease = event.kind == Input::Event::Up || event.kind == Input::Event::Cancel;
    if (isRelease && !p.down) return;
    e.delta = event.position - e.position;
    e.position = event.position;
    LookUnder(e);
    switch (event.kind) {
        case Input::Event::Down: Press(p, event.isSecond); break;
        case Input::Event::Move: Move(p); break;
        default: Release(p, event.kind == Input::Event::Cancel); break;
    }
    if (!p.down && event.pointer != Input::Mouse) pointers.erase(event.pointer);
}

}

// Whether a node is scaled down to a point or a line, so that nobody can see it.
static bool IsNothing(const Transform& place) {
    const Matrix& world = place.World();
    return std::abs(world.right.x * world.up.y - world.right.y * world.up.x) < 1e-6f;
}

std::vector<Hit> EventSystem::RaycastAll(Vec2 screen) {
    auto hits = Painter::At(screen);
    std::erase_if(hits, [](const Hit& hit) { return IsNothing(*hit.component->Place()); });
    return hits;
}

void EventSystem::Select(Component* keyboard) {
    if (selected.Get() == keyboard) return;
    Tell<IKeyboard>(std::exchange(selected, keyboard), [](auto& h) { h.OnSelected(false); });
    Tell<IKeyboard>(selected, [](auto& h) { h.OnSelected(true); });
}
Component* EventSystem::Selected() {
    return selected.Get();
}

void EventSystem::Run() {
    Input::Begin();
    for (auto& event : Input::Events()) Handle(event);
}

void EventSystem::Reset() {
    pointers.clear();
    selected = nullptr;
    Input::Reset();
}

}

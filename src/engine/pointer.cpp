#include "engine/pointer.h"

#include "engine/painter.h"

namespace Engine {

namespace {

struct Pointer {
    PointerEvent event;
    std::vector<Weak<Node>> entered;  // the node under it and all above
    std::optional<Weak<Component>> met;  // by the last press, if there was anybody
    Weak<Component> pressed;          // heard the press, and will hear of its end
    Weak<Component> clicked;          // would hear a click
    Weak<Component> drags;
    bool down = false, asked = false; // asked: whoever wants the drag has been found, or nobody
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

// Calls all components on a node that implement the interface: a button and the tip on it both hear of the mouse.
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
    // Who double-clicks means what his first press met, not what that has brought up there or uncovered.
    const Weak<Component> hears = PressListener(e.over.Get());
    const auto before = std::exchange(p.met, hears ? std::optional(hears) : std::nullopt);
    if (isSecond && before && *before != hears) return;
    e.pressPosition = e.position;
    e.dragging = false;
    p.down = true, p.asked = false;
    EnterAndExit(p, e.over.Get());
    Component* keyboard = Listener<IKeyboard>(e.over.Get());
    if (selected && keyboard != selected.Get()) EventSystem::Select(nullptr);

    p.clicked = Listener<IPointerClick>(e.over.Get());
    p.drags = Listener<IDrag>(e.over.Get());
    p.pressed = hears;
    Tell<IDrag>(p.drags, [&](auto& h) { h.OnDragPossible(e); });
    Tell<IPointerDown>(p.pressed, [&](auto& h) { h.OnPointerDown(e); });
}

// The press counts no longer: something else takes the pointer over.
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
    if (canceled) e.dragging = true;  // so that nobody takes it for a click
    auto clicked = p.clicked;
    Tell<IPointerUp>(std::exchange(p.pressed, nullptr), [&](auto& h) { h.OnPointerUp(e); });
    if (clicked && !e.dragging && Listener<IPointerClick>(e.over.Get()) == clicked.Get()) {
        Tell<IPointerClick>(clicked, [&](auto& h) { h.OnPointerClick(e); });
    }
    if (p.asked) Tell<IDrag>(std::exchange(p.drags, nullptr), [&](auto& h) { h.OnEndDrag(e); });
    e.dragging = false;
    if (e.pointer != Input::Mouse) EnterAndExit(p, nullptr);  // a finger is nowhere now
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
        Component *first = Listener<IWheel>(e.over.Get()), *wants = first;
        while (wants && !dynamic_cast<IWheel&>(*wants).WantsWheel(e)) {
            wants = Listener<IWheel>(wants->node->Parent());
        }
        return Tell<IWheel>(wants ? wants : first, [&](auto& h) { h.OnWheel(e); });
    }
    if ((event.kind == Input::Event::Up || event.kind == Input::Event::Cancel) && !p.down) return;
    e.delta = event.position - std::exchange(e.position, event.position);
    LookUnder(e);
    switch (event.kind) {
        case Input::Event::Down: Press(p, event.isSecond); break;
        case Input::Event::Move: Move(p); break;
        default: Release(p, event.kind == Input::Event::Cancel); break;
    }
    if (!p.down && event.pointer != Input::Mouse) pointers.erase(event.pointer);
}

}

// Shrunk to a point or a line: nobody sees it.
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

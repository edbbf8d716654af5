#include "engine/lifecycle.h"

#include "engine/app.h"
#include "engine/graphic.h"
#include "engine/scene.h"

namespace Engine {

// Running components, in the order in which they were enabled. A component that stops running keeps its
// place until RemoveGaps is called, but is skipped. So hiding a whole screen needs no searching.
struct Lifecycle::Queue {
    struct Place {
        Weak<Component> component;
        int run;  // the component's _runCount when it was added

        Component* Get() const {
            auto* c = component.Get();
            return c && c->_running && c->_runs == run ? c : nullptr;
        }
    };
    std::vector<Place> all;
    bool gaps = false;  // some components no longer run

    void Add(Component& component) { all.push_back({&component, component._runs}); }
    // Components that are added meanwhile have to wait for the next call.
    template <class F>
    void Run(F call) {
        const size_t count = all.size();
        for (size_t i = 0; i < count; ++i) {
            if (auto* component = all[i].Get()) call(*component);
        }
    }
    void Sweep() {
        if (std::exchange(gaps, false)) std::erase_if(all, [](auto& place) { return !place.Get(); });
    }
};

Lifecycle::Queue Lifecycle::running, Lifecycle::starting, Lifecycle::ticking, Lifecycle::lateTicking;

namespace {
std::vector<Weak<Node>> doomed;
std::vector<Weak<Component>> doomedParts;
}

template <class F>
void Lifecycle::Guard(Component& component, const char* hook, F call) {
    try {
        call();
    } catch (...) {
        MainThread::Report(Concat(component.node ? component.node->Path() : "?", ": ", hook));
    }
}

void Lifecycle::Enable(Component& c) {
    Weak<Component> alive(&c);
    if (c._phase == Component::Phase::Built) {
        c._phase = Component::Phase::Created;
        Guard(c, "OnCreated", [&] { c.OnCreated(); });
    }
    // OnCreated may have destroyed, disabled or deactivated the component.
    if (!alive || c._running || !*c.enabled || !c.node->_active || c._phase == Component::Phase::Gone) return;
    c._running = true;
    App::PictureChanged();
    ++c._runs;
    running.Add(c);
    if (c._phase != Component::Phase::Started) starting.Add(c);
    if (c._ticks & Component::TickHook) ticking.Add(c);
    if (c._ticks & Component::LateTickHook) lateTicking.Add(c);
    Guard(c, "OnEnabled", [&] { c.OnEnabled(); });
}

void Lifecycle::Disable(Component& c) {
    if (!c._running) return;
    c._running = false;
    App::PictureChanged();
    running.gaps = ticking.gaps = lateTicking.gaps = true;
    c._routines.StopAll();
    Guard(c, "OnDisabled", [&] { c.OnDisabled(); });
}

// Calls OnDestroyed only if OnCreated was called.
void Lifecycle::Gone(Component& c) {
    if (c._phase == Component::Phase::Gone) return;
    Disable(c);
    const auto phaseBefore = std::exchange(c._phase, Component::Phase::Gone);
    c._routines.StopAll();
    if (phaseBefore != Component::Phase::Built) Guard(c, "OnDestroyed", [&] { c.OnDestroyed(); });
    c.Lose();
}

void Lifecycle::RunStarts() {
    // The queue may grow meanwhile: what an OnStarted enables is started in the same frame.
    for (size_t i = 0; i < starting.all.size(); ++i) {
        auto* c = starting.all[i].Get();
        if (!c || c->_phase != Component::Phase::Created) continue;
        c->_phase = Component::Phase::Started;
        Guard(*c, "OnStarted", [&] { c->OnStarted(); });
    }
    starting.all.clear();
}

void Lifecycle::RunTicks() {
    ticking.Run([](Component& c) { Guard(c, "OnTick", [&] { c.OnTick(); }); });
    ticking.Sweep();
}
void Lifecycle::RunLateTicks() {
    lateTicking.Run([](Component& c) { Guard(c, "OnLateTick", [&] { c.OnLateTick(); }); });
    lateTicking.Sweep();
    running.Sweep();
}
void Lifecycle::Each(const Function<void(Component&)>& call) {
    running.Run([&](Component& c) { Guard(c, "Life cycle event", [&] { call(c); }); });
}

void Lifecycle::RunDestroys() {
    while (!doomed.empty() || !doomedParts.empty()) {
        for (auto& part : std::exchange(doomedParts, {})) {
            if (part) {
                Node& node = *part->node;
                auto owner = std::find_if(node._components.begin(), node._components.end(),
                    [&](auto& c) { return part == c.get(); });
                Gone(**owner);
                std::erase_if(node._components, [](auto& c) { return c->_phase == Component::Phase::Gone; });
            }
        }
        for (auto& node : std::exchange(doomed, {})) {
            if (node) node->DestroyNow();
        }
    }
}

// ---- Building ----

Lifecycle::Building::Building(Node& root) : _root(root) {
    root._built = root._active = false;
}

Lifecycle::Building::~Building() noexcept(false) {
    _root._built = true;
    if (std::uncaught_exceptions() > _failures) {
        _root.DestroyNow();
        return;
    }
    _root.Walk([](Node& node) {
        for (size_t i = 0; i < node._components.size(); ++i) {
            auto& c = *node._components[i];
            Guard(c, "OnLoaded", [&] { c.OnLoaded(); });
        }
        return true;
    });
    _root.ActiveChanged();
}

// ---- The life of nodes and components ----

void Component::Destroy() {
    doomedParts.push_back(this);
}

void Node::Destroy() {
    if (std::exchange(_destroying, true)) return;
    doomed.push_back(this);
}

void Node::DestroyNow() {
    Weak<Node> alive(this);
    _destroying = true;
    SetActive(false);
    if (!alive) return;
    // Children come before their parents, whose OnDestroyed then no longer finds the children's components.
    std::vector<Node*> nodes;
    Walk([&](Node& node) {
        nodes.push_back(&node);
        return true;
    });
    for (auto* node : nodes | std::views::reverse) {
        for (size_t i = 0; i < node->_components.size(); ++i) Lifecycle::Gone(*node->_components[i]);
    }
    for (auto* node : nodes) node->Lose();
    std::unique_ptr<Node> self;
    if (_parent) {
        self = _parent->Take(*this);
    } else if (scene) {
        self = scene->Take(*this);
    }
    App::PictureChanged();
}

void Node::ActiveChanged() {
    for (Node* node = this; node; node = node->_parent) {
        if (!node->_built) return;  // its file is still being loaded
    }
    bool now = _activeSelf && (_parent ? _parent->_active : scene != nullptr);
    if (now == _active) return;
    Weak<Node> alive(this);
    _active = now;
    App::PictureChanged();
    for (size_t i = 0; alive && i < _components.size() && _active == now; ++i) {
        auto& c = *_components[i];
        if (now && *c.enabled) Lifecycle::Enable(c);
        if (!now) Lifecycle::Disable(c);
    }
    for (size_t i = 0; alive && i < _children.size() && _active == now; ++i) _children[i]->ActiveChanged();
}

void Node::Adopt(std::unique_ptr<Component> component, uint8_t ticks) {
    auto& c = *component;
    c.node = this;
    c._ticks = ticks;
    _components.push_back(std::move(component));
    bool built = true;
    for (Node* node = this; node; node = node->_parent) built = built && node->_built;
    if (!built) return;
    Lifecycle::Guard(c, "OnLoaded", [&] { c.OnLoaded(); });
    if (_active && *c.enabled) Lifecycle::Enable(c);
}

void Node::RectChanged() {
    for (size_t i = 0; i < _components.size(); ++i) {
        auto& c = *_components[i];
        // A hidden graphic keeps its mesh, so it has to hear of this, too.
        if (c._running || (c._phase != Component::Phase::Gone && dynamic_cast<Graphic*>(&c))) {
            Lifecycle::Guard(c, "OnRectChanged", [&] { c.OnRectChanged(); });
        }
    }
}

void Node::ChildrenChanged() {
    App::PictureChanged();
    for (size_t i = 0; i < _components.size(); ++i) {
        auto& c = *_components[i];
        if (c._running) Lifecycle::Guard(c, "OnChildrenChanged", [&] { c.OnChildrenChanged(); });
    }
}

}

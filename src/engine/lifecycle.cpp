/*
 * Carries components from creation to destruction and calls their hooks on the way. Changes of
 * activity run down the tree through UpdateActive to Enable and Disable, which fill the shared
 * queues or mark gaps in them; the Run methods then work through these queues. Destroy only notes
 * its target, and RunDestroys does the work later. Hooks may change the tree or the queues while
 * these are being walked, so loops go by index, state is set before a hook is called, and weak
 * references tell whether an object still exists.
 */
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
            // The run number tells apart two places of one component. If it was disabled and
            // enabled again before the gaps were removed, the places hold runs 1 and 2, and only
            // the second matches, so it is called once per pass.
            return c && c->_isRunning && c->_runCount == run ? c : nullptr;
        }
    };
    std::vector<Place> places;
    bool hasGaps = false;  // some components no longer run

    void Add(Component& component) { places.push_back({&component, component._runCount}); }
    // Components that are added meanwhile have to wait for the next call.
    template <class F>
    void ForEach(F call) {
        const size_t count = places.size();
        for (size_t i = 0; i < count; ++i) {
            // The place is looked up by index and not used after the call, because a call that
            // adds components may move the vector's storage.
            if (auto* component = places[i].Get()) call(*component);
        }
    }
    void RemoveGaps() {
        // Erasing shifts the later places, so this must not happen during a ForEach over the same
        // queue.
        if (std::exchange(hasGaps, false)) std::erase_if(places, [](auto& place) { return !place.Get(); });
    }
};

Lifecycle::Queue Lifecycle::running, Lifecycle::starting, Lifecycle::ticking, Lifecycle::lateTicking;

namespace {
// Weak, because an entry may be destroyed in another way before RunDestroys reaches it.
std::vector<Weak<Node>> doomedNodes;
std::vector<Weak<Component>> doomedComponents;
}

template <class F>
void Lifecycle::CallHook(Component& component, const char* hook, F call) {
    // An exception ends only the hook that threw it. It is reported with the node's path, and the
    // caller goes on with the next component.
    try {
        call();
    } catch (...) {
        MainThread::Report(Concat(component.node ? component.node->Path() : "?", ": ", hook));
    }
}

void Lifecycle::Enable(Component& c) {
    Weak<Component> alive(&c);
    if (c._phase == Component::Phase::Built) {
        // Set before the hook, so that an Enable from within OnCreated doesn't call OnCreated
        // again.
        c._phase = Component::Phase::Created;
        CallHook(c, "OnCreated", [&] { c.OnCreated(); });
    }
    // OnCreated may have destroyed, disabled or deactivated the component.
    if (!alive || c._isRunning || !*c.enabled || !c.node->_isActive || c._phase == Component::Phase::Gone) {
        return;
    }
    c._isRunning = true;
    App::RequestRedraw();
    // Counted before the queues are filled, because each place records this number.
    ++c._runCount;
    running.Add(c);
    // A component that was disabled before its OnStarted gets a new place here, since its old one
    // no longer matches.
    if (c._phase != Component::Phase::Started) starting.Add(c);
    if (c._ticks & Component::TickHook) ticking.Add(c);
    if (c._ticks & Component::LateTickHook) lateTicking.Add(c);
    CallHook(c, "OnEnabled", [&] { c.OnEnabled(); });
}

void Lifecycle::Disable(Component& c) {
    if (!c._isRunning) return;
    c._isRunning = false;
    App::RequestRedraw();
    // The starting queue needs no mark, as RunStarts empties it as a whole.
    running.hasGaps = ticking.hasGaps = lateTicking.hasGaps = true;
    c._routines.StopAll();
    CallHook(c, "OnDisabled", [&] { c.OnDisabled(); });
}

// Calls OnDestroyed only if OnCreated was called.
void Lifecycle::EndLife(Component& c) {
    if (c._phase == Component::Phase::Gone) return;
    Disable(c);
    // From here on Enable refuses the component, so OnDestroyed can't bring it back to life.
    const auto phaseBefore = std::exchange(c._phase, Component::Phase::Gone);
    // Needed although Disable stops routines: Disable does so before OnDisabled, which may start
    // new ones, and it returns early for a component that isn't running.
    c._routines.StopAll();
    if (phaseBefore != Component::Phase::Built) CallHook(c, "OnDestroyed", [&] { c.OnDestroyed(); });
    c.MarkAsDestroyed();
}

void Lifecycle::RunStarts() {
    // The queue may grow meanwhile: what an OnStarted enables is started in the same frame.
    for (size_t i = 0; i < starting.places.size(); ++i) {
        auto* c = starting.places[i].Get();
        if (!c || c->_phase != Component::Phase::Created) continue;
        // Set before the hook: if OnStarted disables and enables its own component, Enable doesn't
        // queue it for another start.
        c->_phase = Component::Phase::Started;
        CallHook(*c, "OnStarted", [&] { c->OnStarted(); });
    }
    starting.places.clear();
}

void Lifecycle::RunTicks() {
    ticking.ForEach([](Component& c) { CallHook(c, "OnTick", [&] { c.OnTick(); }); });
    ticking.RemoveGaps();
}
void Lifecycle::RunLateTicks() {
    lateTicking.ForEach([](Component& c) { CallHook(c, "OnLateTick", [&] { c.OnLateTick(); }); });
    lateTicking.RemoveGaps();
    // The queue of running components has no pass of its own in a frame, so its gaps are removed
    // here.
    running.RemoveGaps();
}
void Lifecycle::ForEach(const Function<void(Component&)>& call) {
    running.ForEach([&](Component& c) { CallHook(c, "Life cycle event", [&] { call(c); }); });
}

void Lifecycle::RunDestroys() {
    // Hooks may call Destroy again. Those entries go into the fresh lists left by the exchange,
    // and the loop repeats until both stay empty.
    while (!doomedNodes.empty() || !doomedComponents.empty()) {
        for (auto& part : std::exchange(doomedComponents, {})) {
            // A component for which Destroy was called twice is listed twice; the second entry is
            // empty by then.
            if (part) {
                Node& node = *part->node;
                auto owner = std::find_if(node._components.begin(), node._components.end(),
                    [&](auto& c) { return part == c.get(); });
                EndLife(**owner);
                // Searches anew instead of erasing at owner, because the hooks in EndLife may have
                // changed the vector.
                std::erase_if(node._components, [](auto& c) { return c->_phase == Component::Phase::Gone; });
            }
        }
        for (auto& node : std::exchange(doomedNodes, {})) {
            if (node) node->DestroyNow();
        }
    }
}

// ---- Building ----

Lifecycle::Building::Building(Node& root) : _root(root) {
    // UpdateActive gives up below a node that isn't built, so nothing in the new tree is enabled
    // yet.
    root._isBuilt = root._isActive = false;
}

Lifecycle::Building::~Building() noexcept(false) {
    _root._isBuilt = true;
    // Comparing counts instead of testing for any exception lets a tree be built while an earlier
    // exception is unwinding. After Discard the comparison is 0 > -1, which holds without an
    // exception.
    if (std::uncaught_exceptions() > _exceptionsBefore) {
        _root.DestroyNow();
        return;
    }
    _root.Walk([](Node& node) {
        for (size_t i = 0; i < node._components.size(); ++i) {
            auto& c = *node._components[i];
            CallHook(c, "OnLoaded", [&] { c.OnLoaded(); });
        }
        return true;
    });
    _root.UpdateActive();
}

// ---- The life of nodes and components ----

void Component::Destroy() {
    doomedComponents.push_back(this);
}

void Node::Destroy() {
    if (std::exchange(_isDestroying, true)) return;
    doomedNodes.push_back(this);
}

void Node::DestroyNow() {
    Weak<Node> alive(this);
    _isDestroying = true;
    // Disables the whole subtree before the first OnDestroyed. These hooks may destroy the node
    // themselves, hence the check that follows.
    SetActive(false);
    if (!alive) return;
    // Children come before their parents, whose OnDestroyed then no longer finds the children's components.
    std::vector<Node*> nodes;
    Walk([&](Node& node) {
        nodes.push_back(&node);
        return true;
    });
    for (auto* node : nodes | std::views::reverse) {
        for (size_t i = 0; i < node->_components.size(); ++i) Lifecycle::EndLife(*node->_components[i]);
    }
    for (auto* node : nodes) node->MarkAsDestroyed();
    // Takes over ownership, so the subtree is freed only when this function returns.
    std::unique_ptr<Node> self;
    if (_parent) {
        self = _parent->DetachChild(*this);
    } else if (scene) {
        self = scene->DetachRoot(*this);
    }
    App::RequestRedraw();
}

void Node::UpdateActive() {
    for (Node* node = this; node; node = node->_parent) {
        if (!node->_isBuilt) return;  // its file is still being loaded
    }
    // A root is active only while it belongs to a scene; other nodes need an active parent.
    bool now = _activeSelf && (_parent ? _parent->_isActive : scene != nullptr);
    if (now == _isActive) return;
    Weak<Node> alive(this);
    _isActive = now;
    App::RequestRedraw();
    // Stops when a hook has destroyed the node or switched it back, because the nested
    // UpdateActive has then dealt with the rest.
    for (size_t i = 0; alive && i < _components.size() && _isActive == now; ++i) {
        auto& c = *_components[i];
        if (now && *c.enabled) Lifecycle::Enable(c);
        if (!now) Lifecycle::Disable(c);
    }
    for (size_t i = 0; alive && i < _children.size() && _isActive == now; ++i) _children[i]->UpdateActive();
}

void Node::AddComponent(std::unique_ptr<Component> component, uint8_t ticks) {
    auto& c = *component;
    c.node = this;
    c._ticks = ticks;
    _components.push_back(std::move(component));
    bool built = true;
    // While any ancestor is being built, the hooks are left to the destructor of Building.
    for (Node* node = this; node; node = node->_parent) built = built && node->_isBuilt;
    if (!built) return;
    Lifecycle::CallHook(c, "OnLoaded", [&] { c.OnLoaded(); });
    if (_isActive && *c.enabled) Lifecycle::Enable(c);
}

void Node::NotifyRectChanged() {
    for (size_t i = 0; i < _components.size(); ++i) {
        auto& c = *_components[i];
        // A hidden graphic keeps its mesh, so it has to hear of this, too.
        if (c._isRunning || (c._phase != Component::Phase::Gone && dynamic_cast<Graphic*>(&c))) {
            Lifecycle::CallHook(c, "OnRectChanged", [&] { c.OnRectChanged(); });
        }
    }
}

void Node::NotifyChildrenChanged() {
    App::RequestRedraw();
    for (size_t i = 0; i < _components.size(); ++i) {
        auto& c = *_components[i];
        if (c._isRunning) Lifecycle::CallHook(c, "OnChildrenChanged", [&] { c.OnChildrenChanged(); });
    }
}

}

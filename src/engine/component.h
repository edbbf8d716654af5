// The base class of components, which make up what a node shows and does. Derive from it and override its
// hooks. An exception in a hook is logged, and the component goes on.
//
// The hooks are called in this order:
//   OnLoaded      when the whole file has been built and all fields are set
//   OnCreated     when the component runs for the first time: it is enabled, and its node is active
//   OnEnabled     each time that it begins to run
//   OnStarted     once, before the first OnTick
//   OnTick        in each frame; then routines run, then OnLateTick
//   OnDisabled    each time that it stops running
//   OnDestroyed   at the end, if OnCreated was called
#pragma once
#include "base/function.h"
#include "base/object.h"
#include "base/routine.h"
#include "base/signal.h"
#include "base/text.h"
#include "engine/transform.h"

namespace Engine {
using namespace Base;

class Painter;
class PartFields;

class Component : public Object, public Tracked, public PropertyOwner {
public:
    Component() = default;
    Component(const Component&) = delete;

    Engine::Node* node = nullptr;  // set before any hook is called
    Property<bool> enabled{this, true};

    bool IsActiveAndEnabled() const { return _isRunning; }
    int InstanceId() const { return _id; }  // never 0
    RectTransform* Rect() const;  // the node's rectangle; throws if it has none
    Transform* Place() const;

    // Starts a routine, which ends at the latest when the component stops running. Does nothing while the
    // node is inactive.
    RoutineHandle Start(Routine routine);
    void StopAll() { _routines.StopAll(); }
    // Runs `call` once, after that many seconds, if the component hasn't stopped running by then. Stop the
    // handle to cancel it.
    RoutineHandle After(double seconds, Function<void()> call);

    void Destroy();  // destroys only this component, at the end of the frame

    // Lists the fields and methods that content files may use; see parts.h. `enabled` is always among them.
    static void Describe(PartFields&) {}

    // ---- Hooks ----
    virtual void OnLoaded() {}
    virtual void OnCreated() {}
    virtual void OnEnabled() {}
    virtual void OnStarted() {}
    virtual void OnTick() {}
    virtual void OnLateTick() {}
    virtual void OnDisabled() {}
    virtual void OnDestroyed() {}
    virtual void OnRectChanged() {}  // the node's rectangle has another size
    virtual void OnChildrenChanged() {}  // the node has gained, lost or reordered children
    virtual void OnFocus(bool focused) { (void)focused; }
    virtual void OnPause(bool paused) { (void)paused; }
    virtual void OnQuit() {}
    // Tells the painter what the component shows, before the nodes below do so.
    virtual void OnDraw(Painter& painter) { (void)painter; }

    // Has the picture drawn again, and handles changes of `enabled`. Overrides must call it.
    void OnPropertyChanged(const void* property) override;

protected:
    // Set by classes that change how the node's other components are drawn. Their OnDraw comes first.
    bool _drawsFirst = false;

private:
    friend Painter;
    friend class Node;
    friend class Lifecycle;
    enum class Phase : uint8_t { Built, Created, Started, Gone };
    Phase _phase = Phase::Built;
    bool _isRunning = false;  // active and enabled: between OnEnabled and OnDisabled
    // Counts how often the component has begun to run. Its places in the queues of Lifecycle carry this
    // number, so that those of earlier runs no longer count.
    int _runCount = 0;
    uint8_t _ticks = 0;  // which of these hooks the class overrides: a sum of TickHook and LateTickHook
    static constexpr uint8_t TickHook = 1, LateTickHook = 2;
    int _id = NextId();
    Routines _routines;
    static int NextId();
};

}

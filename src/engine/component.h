// What a node can do. Derive, override hooks; a hook that throws is logged and the component goes on living.
//
// Life: the whole file is built and its fields are set → OnLoaded → at the first activation OnCreated → OnEnabled →
// OnStarted (once, before the first tick) → each frame OnTick, routines, OnLateTick → OnDisabled → OnDestroyed.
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

    Engine::Node* node = nullptr;  // set before any hook
    Property<bool> enabled{this, true};

    bool IsActiveAndEnabled() const { return _running; }
    int InstanceId() const { return _id; }  // never 0
    RectTransform* Rect() const;  // the node's; throws when it has none
    Transform* Place() const;

    // Routines end when the component is disabled, deactivated or destroyed.
    RoutineHandle Start(Routine routine);
    void StopAll() { _routines.StopAll(); }
    // Runs the call once after so many seconds, if the component still runs then; stop the handle to cancel.
    RoutineHandle After(double seconds, Function<void()> call);

    void Destroy();  // this component alone, at the end of the frame

    // What files may set and call, see parts.h. `enabled` needs no mention.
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
    virtual void OnChildrenChanged() {}  // the node got, lost or reordered children
    virtual void OnFocus(bool focused) { (void)focused; }
    virtual void OnPause(bool paused) { (void)paused; }
    virtual void OnQuit() {}
    virtual void OnDraw(Painter& painter) { (void)painter; }  // says what it shows, before the nodes below do

    void OnPropertyChanged(const void* property) override;  // overrides call it: the picture is drawn anew

protected:
    // its OnDraw comes before that of the node's other components: it acts on them, too
    bool _drawsFirst = false;

private:
    friend Painter;
    friend class Node;
    friend class Lifecycle;
    enum class Phase : uint8_t { Built, Created, Started, Gone };
    Phase _phase = Phase::Built;
    bool _running = false;  // active and enabled: between OnEnabled and OnDisabled
    // how often it began to: its places in queues of earlier runs no longer count
    int _runs = 0;
    uint8_t _ticks = 0;  // which of OnTick (1) and OnLateTick (2) the class overrides
    int _id = NextId();
    Routines _routines;
    static int NextId();
};

}

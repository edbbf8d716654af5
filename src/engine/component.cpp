/*
 * Links a component to its node, its routines and the Lifecycle: routines start only on an active
 * node, and a change of `enabled` goes on to Lifecycle.
 */
#include "engine/component.h"

#include "engine/app.h"
#include "engine/lifecycle.h"

namespace Engine {

int Component::NextId() {
    static int last = 0;
    return ++last;
}

RectTransform* Component::Rect() const {
    if (auto* rect = node->Rect()) return rect;
    throw InvalidOperation(Concat("Node ", node->Path(), " has no rectangle"));
}

Transform* Component::Place() const {
    return &node->Place();
}

RoutineHandle Component::Start(Routine routine) {
    // Routines don't run on inactive nodes.
    if (_phase == Phase::Gone || !node || !node->ActiveInHierarchy()) return {};
    return _routines.Start(std::move(routine));
}

// The coroutine's frame holds `call`, so it outlives After.
static Routine CallLater(double seconds, Function<void()> call) {
    co_await Seconds(seconds);
    call();
}
RoutineHandle Component::After(double seconds, Function<void()> call) {
    return Start(CallLater(seconds, std::move(call)));
}

void Component::OnPropertyChanged(const void* property) {
    App::RequestRedraw();
    // On an inactive node, a change of `enabled` only changes the value and starts or ends
    // nothing.
    if (property != &enabled || !node || !node->ActiveInHierarchy() || _phase == Phase::Gone) return;
    if (*enabled) {
        Lifecycle::Enable(*this);
    } else {
        Lifecycle::Disable(*this);
    }
}

}

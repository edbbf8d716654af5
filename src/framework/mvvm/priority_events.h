// Events that handlers receive one after the other, until one of them stops the event. The back button
// raises such an event, for example.
//
//   _back = PriorityEvents<BackButtonEvent>::RegisterHighestPriority([this](BackButtonEvent& e) {
//       e.stopPropagation = true;
//       Close();
//   });
#pragma once
#include "base/signal.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

struct PriorityEvent {
    bool stopPropagation = false;
};
struct BackButtonEvent : PriorityEvent {};

template <std::derived_from<PriorityEvent> T>
class PriorityEvents {
public:
    // Handlers with a higher priority are called first, and
    // earlier ones before later ones of the same priority.
    static Connection Register(Function<void(T&)> handler, int priority = 0) {
        return AllHandlers().Add(std::move(handler), priority);
    }
    static Connection RegisterHighestPriority(Function<void(T&)> handler) {
        return AllHandlers().AddFirst(std::move(handler));
    }
    static Connection RegisterLowestPriority(Function<void(T&)> handler) {
        return AllHandlers().AddLast(std::move(handler));
    }

    static void Raise(T& event) {
        // A snapshot of the handlers: a handler may remove itself, or add others.
        Listeners::Pass pass(AllHandlers());
        while (auto* handler = pass.Next()) {
            Function<void(T&)>::RunAny(*handler, event);
            if (event.stopPropagation) return;
        }
    }

private:
    static Listeners& AllHandlers() {
        static auto& all = *new Listeners;
        return all;
    }
};

}

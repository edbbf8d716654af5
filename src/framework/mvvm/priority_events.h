// Events that are offered to one handler after the other until one takes them: the back key, above all.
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
    // The higher priority hears first; among equals, who came first.
    static Connection Register(Function<void(T&)> handler, int priority = 0) {
        return All().Add(std::move(handler), priority);
    }
    static Connection RegisterHighestPriority(Function<void(T&)> handler) {
        return All().AddFirst(std::move(handler));
    }
    static Connection RegisterLowestPriority(Function<void(T&)> handler) {
        return All().AddLast(std::move(handler));
    }

    static void Raise(T& event) {
        Listeners::Pass pass(All());  // who hears may close itself and open others
        while (auto* handler = pass.Next()) {
            Function<void(T&)>::RunAny(*handler, event);
            if (event.stopPropagation) return;
        }
    }

private:
    static Listeners& All() {
        static auto& all = *new Listeners;
        return all;
    }
};

}

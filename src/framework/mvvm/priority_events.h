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
        auto added = std::make_shared<Handler>();
        added->call = std::move(handler);
        All().emplace(priority, added);
        return Connection(added);
    }
    static Connection RegisterHighestPriority(Function<void(T&)> handler) {
        return Register(std::move(handler), All().empty() ? 0 : All().begin()->first + 1);
    }
    static Connection RegisterLowestPriority(Function<void(T&)> handler) {
        return Register(std::move(handler), All().empty() ? 0 : All().rbegin()->first - 1);
    }

    static void Raise(T& event) {
        for (auto& [priority, handler] : Handlers(All())) {  // who hears may close itself and open others
            if (!handler->silent) handler->call(event);
            if (event.stopPropagation) return;
        }
    }

private:
    struct Handler final : Connection::Link {
        Function<void(T&)> call;
        void End() override {
            this->silent = true;
            std::erase_if(All(), [this](auto& entry) { return entry.second.get() == this; });
        }
    };
    using Handlers = std::multimap<int, std::shared_ptr<Handler>, std::greater<>>;
    static Handlers& All() {
        static auto& all = *new Handlers;
        return all;
    }
};

}

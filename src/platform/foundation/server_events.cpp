#include "platform/foundation/server_events.h"

namespace Kindrel {

namespace {
std::unordered_map<std::string_view, ServerEvents::Event>& EventsByName() {
    static auto& events = *new std::unordered_map<std::string_view, ServerEvents::Event>;
    return events;
}
}

void ServerEvents::Register(Event event) {
    EventsByName().emplace(event.type->Name(), event);
}

const ServerEvents::Event* ServerEvents::Find(std::string_view name) {
    auto found = EventsByName().find(name);
    return found == EventsByName().end() ? nullptr : &found->second;
}

void ServerEvents::Reset() {
    EventsByName().clear();
}

}

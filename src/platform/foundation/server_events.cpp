#include "platform/foundation/server_events.h"

namespace Kindrel {

namespace {
std::unordered_map<std::string_view, ServerEvents::Event>& ByName() {
    static auto& events = *new std::unordered_map<std::string_view, ServerEvents::Event>;
    return events;
}
}

void ServerEvents::Register(Event event) {
    ByName().emplace(event.type->Name(), event);
}

const ServerEvents::Event* ServerEvents::Find(std::string_view name) {
    auto found = ByName().find(name);
    return found == ByName().end() ? nullptr : &found->second;
}

void ServerEvents::Reset() {
    ByName().clear();
}

}

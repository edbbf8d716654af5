// Knows the types of the events that the server can push, by the names under which it sends them.
#pragma once
#include "base/record.h"
#include "platform/foundation/event_channel.h"

namespace Kindrel {

// Marks a record that the server pushes. The record declares `using ServerEventData = LevelUpEvent;` with its
// own name. Records that derive from it aren't marked.
template <class T>
concept ServerEventData = std::same_as<typename T::ServerEventData, T>;

class ServerEvents {
public:
    struct Event {
        const RecordType* type;  // the type of the payload
        void (*raise)(const Record& event);  // raises the payload as a domain event
    };

    // Registers the type under its record's name. If the name is taken, the first type keeps it.
    template <class T>
    static void RegisterServerEvent() {
        Register({&T::record,
            [](const Record& event) { EventChannel::Of<T>().Raise(&static_cast<const T&>(event)); }});
    }
    static const Event* Find(std::string_view name);  // null if no type is registered under this name
    static void Reset();

private:
    static void Register(Event event);
};

}

// The events that the server may push, by the name under which it sends them.
#pragma once
#include "base/record.h"
#include "platform/foundation/event_channel.h"

namespace Kindrel {

// Marks a record that the server pushes: `using ServerEventData = LevelUpEvent;` inside it. Not inherited.
template <class T>
concept ServerEventData = std::same_as<typename T::ServerEventData, T>;

class ServerEvents {
public:
    struct Event {
        const RecordType* type;              // what its payload is read as
        void (*raise)(const Record& event);  // on the bus
    };

    // Known from now on under the record's name. The first type of a name keeps it.
    template <class T>
    static void RegisterServerEvent() {
        Register({&T::record,
            [](const Record& event) { EventChannel::Of<T>().Raise(&static_cast<const T&>(event)); }});
    }
    static const Event* Find(std::string_view name);  // null for a name that nobody registered
    static void Reset();

private:
    static void Register(Event event);
};

}

// Analytics events on their way to the collector, up to thirty at a time.
#pragma once
#include "base/value.h"
#include "sdk/analytics/api/event_priority.h"

namespace Corvane {

enum class EventType : int32_t {
    Game = 0,
    DeviceProperty = 1,
    UnregisterDeviceProperty = 2,
    ClearDeviceProperties = 3,
    ABTest = 4,
    Business = 5,
    Advertisement = 6,
    Error = 7,
    Custom = 8,
    Performance = 9,
};

struct Event {
    int64_t Time = 0;  // milliseconds since 1970
    EventPriority Priority{};
    ::Corvane::EventType EventType{};
    Text Name;            // absent for one that repeats an earlier event of its batch,
    int DupeIndex = 0;    // which stands here; its parameters are then only those that differ
    Value::Map Parameters;
};

struct EventBatch {
    Text Session;      // one run of the program
    int Sequence = 0;  // within it
    int BuildType = 0;
    std::vector<Event> Events;
    Text Tenant;   // the player's id
    Text Install;  // this installation's

    // Without the device's token, which may be known only later.
    Bytes Serialize() const;
    static Bytes WithToken(ByteView serialized, const Text& deviceToken);  // empty for what is no such batch

    void ReduceParamsOnDuplicateEvents();
};

}

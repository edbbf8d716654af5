// A batch of analytics events, as it is stored and sent to the collector.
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

// If an event has the same name and parameter names as an earlier event of its batch, only the
// differences are sent: Name is absent, DupeIndex is the index of the earlier event, and Parameters has
// only those whose values differ.
struct Event {
    int64_t Time = 0;  // milliseconds since 1970
    EventPriority Priority{};
    ::Corvane::EventType EventType{};
    Text Name;
    int DupeIndex = 0;
    Value::Map Parameters;
};

struct EventBatch {
    Text Session;      // identifies a run of the program
    int Sequence = 0;  // the number of the batch within the session
    int BuildType = 0;
    std::vector<Event> Events;
    Text Tenant;   // the player's id
    Text Install;  // the installation's id

    // The result lacks the device token, which may not be known yet. WithToken() inserts it, and
    // returns an empty result if `serialized` isn't a batch without a token.
    Bytes Serialize() const;
    static Bytes WithToken(ByteView serialized, const Text& deviceToken);

    void ReduceParamsOnDuplicateEvents();
};

}

// The base of all analytics events, and an event that the server pushes.
#pragma once
#include "base/value.h"
#include "platform/foundation/api/data_event.h"

namespace Harbix {

// Tells analytics what has happened. Such events are published through IDataEventService.
struct AnalyticsEvent : UserDataEvent {
    static constexpr int PRIORITY_LOW = 0, PRIORITY_MEDIUM = 1, PRIORITY_HIGH = 2;

    DateTime Timestamp;
    // IEventDataService keeps the latest GetDefaultValue() of each event, or their sum if this is true.
    bool IncrementValue = false;

    virtual Text GetAnalyticsEventName() const = 0;
    virtual int GetPriority() const { return PRIORITY_LOW; }
    virtual Value::Map ToEventSpec() const { return {}; }  // the parameters that the collector receives
    virtual bool TrackMarketing() const { return false; }
    // The event is counted under every prefix of this list, see IEventDataService.
    virtual std::vector<Text> GetEventIndices() const { return {GetAnalyticsEventName()}; }
    virtual Value GetDefaultValue() const { return {}; }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Pushed to all clients of a player when one of them has started. If QuellonToken names another device
// than the client's own, the client asks the player where to go on.
struct MultipleDevicesDetectedEvent : Record {
    Text QuellonToken;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}

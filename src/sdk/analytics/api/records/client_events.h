#pragma once
#include "base/value.h"
#include "platform/foundation/api/data_event.h"

namespace Harbix {

// Published through IDataEventService. Who forwards it fills in the player and the time where they are missing.
struct AnalyticsEvent : UserDataEvent {
    static constexpr int PRIORITY_LOW = 0, PRIORITY_MEDIUM = 1, PRIORITY_HIGH = 2;

    DateTime Timestamp;
    bool IncrementValue = false;  // the store adds its values up, instead of keeping the last

    virtual Text GetAnalyticsEventName() const = 0;
    virtual int GetPriority() const { return PRIORITY_LOW; }
    virtual Value::Map ToEventSpec() const { return {}; }  // its parameters, under their keys
    virtual bool TrackMarketing() const { return false; }
    // it is counted under every prefix
    virtual std::vector<Text> GetEventIndices() const { return {GetAnalyticsEventName()}; }
    // what the store keeps of it
    virtual Value GetDefaultValue() const { return {}; }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct MultipleDevicesDetectedEvent : Record {
    Text QuellonToken;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}

#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Harbix {

struct UserDataEvent : Record {
    int UserId = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AnalyticsEvent : UserDataEvent {
    DateTime Timestamp;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct MultipleDevicesDetectedEvent : Record {
    Text QuellonToken;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
